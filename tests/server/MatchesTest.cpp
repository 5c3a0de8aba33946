/*
 * Plays matches against bots with the commands of a client and checks pay, bans, restores and the
 * order of the steps. After start_match, each time goes through start_pvp_time,
 * ready_to_view_pvp_time and end_view_pvp_time, and finish_pvp_match ends the match. The fixture
 * keeps the last profile and the last order, from which the helpers fill their records. LogIn
 * renews the profile but leaves the order, so a match can go on after a restart.
 */
#include "server/matches/Matches.h"
#include "tests/server/Player.h"

#include <tournament.pb.h>

using namespace vamra;

namespace {
class MatchesTest : public GameTest {
protected:
    // The login is saved before the player goes, and the player goes before the game is restarted.
    // On the first call there is no player, and the empty login founds a new club.
    void LogIn() {
        const std::string login = player ? player->login : "";
        player.reset();
        Restart();
        player = std::make_unique<Player>(*game, login);
        profile = player->Profile();
    }
    void SetUp() override { LogIn(); }

    const DetailedProfile& Details() const { return profile.detailed_profile(); }
    // Gives the footballer's id at that place in the first lineup, as of the last profile read.
    int Starter(int index) const { return Details().club_info().formations(0).players_on_field(index).key(); }
    server::Int64Value Id() const {
        server::Int64Value id;
        id.set_value(order.match_id());
        return id;
    }

    void Order(MatchType type, int64_t opponent) {
        StartMatchRequest wish;
        wish.set_match_type(type);
        wish.mutable_opponent_id()->set_value(opponent);
        order = player->Ask<PvPTimeOrder>("start_match", wish);
    }
    // Takes the second bot of the answer, so at least two must be offered.
    void OrderBot() { Order(PVP_LEAGUE, player->Ask<PvpBotsResponse>("pvp_league_find_bot").bots(1).id()); }

    // Each gives the code of the answer.
    int Start(PvPState time) {
        // The lineup comes from the kept profile, so a test changes it by editing that profile.
        PvPTimeInfo lineups;
        lineups.set_match_id(order.match_id());
        lineups.set_state(time);
        *lineups.mutable_formation() = Details().club_info().formations(0);
        player->Ask("start_pvp_time", lineups);
        return player->code;
    }
    // The scores are totals since the kick-off and not the goals of one time. The club itself is
    // always the first team.
    PvPTimeView View(PvPState time, int goals, int against, bool last) const {
        PvPTimeView view;
        view.set_match_id(order.match_id());
        view.set_state(time);
        view.set_final_time(last);
        PvPTimeResult& result = *view.mutable_last_time_result();
        result.mutable_first_team_score()->set_profile_id(Details().profile_id());
        result.mutable_first_team_score()->set_score(goals);
        result.mutable_second_team_score()->set_profile_id(order.second().profile_id());
        result.mutable_second_team_score()->set_score(against);
        return view;
    }
    int Send(const char* command, const server::Record& record) {
        player->Ask(command, record);
        return player->code;
    }
    void Play(const PvPTimeView& view) {
        ASSERT_EQ(Start(view.state()), 0);
        ASSERT_EQ(Send("ready_to_view_pvp_time", view), 0);
        // After the last time only the finish is left, so this step is expected to be refused
        // there.
        ASSERT_EQ(Send("end_view_pvp_time", view), view.final_time() ? WRONG_STAGE : 0);
    }
    // All goals fall in the second time: PlayBot(2, 1) reports 0:0 and then 2:1. A failed step
    // ends Play but not this method, which still asks for the finish.
    MatchFinish PlayBot(int goals, int against) {
        OrderBot();
        Play(View(FIRST_TIME, 0, 0, false));
        Play(View(SECOND_TIME, goals, against, true));
        return player->Ask<MatchFinish>("finish_pvp_match", Id());
    }

    // Gives the first update of that type, negative for a loss, or 0 if there is none.
    static int64_t Gain(const MatchFinish& finish, ResourceType type) {
        for (const ResourceUpdate& update : finish.resource_updates().resource_updates())
            if (update.type() == type) return update.delta();
        return 0;
    }

    std::unique_ptr<Player> player;
    Profile profile;
    PvPTimeOrder order;
};
}  // namespace

TEST_F(MatchesTest, AWinPaysMostAndOnlyOnce) {
    const int64_t money = Details().club_info().money();
    const MatchFinish win = PlayBot(2, 1);
    // A second finish must be refused. The login that follows shows that the money was added once
    // and that no match is left open.
    EXPECT_NE(Send("finish_pvp_match", Id()), 0);
    LogIn();
    EXPECT_EQ(Details().club_info().money(), money + Gain(win, MONEY));
    EXPECT_EQ(profile.login_notifications().matches_to_restore_size(), 0);

    const MatchFinish draw = PlayBot(1, 1), defeat = PlayBot(0, 1);
    EXPECT_GT(Gain(win, MONEY), Gain(draw, MONEY));
    EXPECT_GT(Gain(draw, MONEY), Gain(defeat, MONEY));
    EXPECT_GT(Gain(win, ELO), 0);
    EXPECT_TRUE(win.has_sponsor_packs());
    EXPECT_FALSE(draw.has_sponsor_packs());
}

TEST_F(MatchesTest, PayIsLimitedForTheRestOfTheDay) {
    // Moves to the start of the next day, so that midnight cannot fall among the matches and reset
    // the count. At 23:00 this is one hour.
    game->Advance(server::DAY_MS - game->Now() % server::DAY_MS);
    for (int i = 0; i < Tables().ServerRules.Match.FullPayMatches; ++i)
        ASSERT_FALSE(PlayBot(0, 0).resource_limited().value());
    // The first match beyond the limit, with the same score as those before.
    const MatchFinish limited = PlayBot(0, 0);
    EXPECT_TRUE(limited.resource_limited().value());
    game->Advance(server::DAY_MS);
    EXPECT_GT(Gain(PlayBot(0, 0), MONEY), Gain(limited, MONEY));
}

TEST_F(MatchesTest, RefusesStepsOutOfTurnAndImpossibleResults) {
    Order(PVP_LEAGUE, -12345);
    EXPECT_EQ(player->code, BOT_NOT_FOUND);
    OrderBot();
    // The second time cannot begin before the first has been played.
    EXPECT_EQ(Start(SECOND_TIME), WRONG_STAGE);
    // No lineup has been accepted yet, so there is nothing to view.
    EXPECT_EQ(Send("ready_to_view_pvp_time", View(FIRST_TIME, 1, 0, false)), WRONG_STAGE);
    Play(View(FIRST_TIME, 0, 2, false));
    EXPECT_EQ(Send("finish_pvp_match", Id()), WRONG_STAGE);

    EXPECT_EQ(Send("pvp_league_leave_bot_match", server::Empty()), 0);  // Too late to run away.
    ASSERT_EQ(Start(SECOND_TIME), 0);
    // After 0:2, a result of 3:1 would take back a goal, 1000:2 has too many, and 2:2 is not
    // marked as the end although the second time is the last.
    for (const PvPTimeView& view :
         {View(SECOND_TIME, 3, 1, true), View(SECOND_TIME, 1000, 2, true), View(SECOND_TIME, 2, 2, false)})
        EXPECT_EQ(Send("ready_to_view_pvp_time", view), NOT_SYNC_MATCH_RESULT);

    // The first report stands.
    EXPECT_EQ(Send("ready_to_view_pvp_time", View(SECOND_TIME, 0, 2, true)), 0);
    // The other score is answered with 0 but changes nothing: the Elo falls as for 0:2, whereas
    // 5:2 would have been a win.
    EXPECT_EQ(Send("ready_to_view_pvp_time", View(SECOND_TIME, 5, 2, true)), 0);
    EXPECT_LT(Gain(player->Ask<MatchFinish>("finish_pvp_match", Id()), ELO), 0);
}

TEST_F(MatchesTest, InjuriesAndRedCardsCountFromTheFinishAndABanLastsOneMatch) {
    OrderBot();
    PvPTimeView first = View(FIRST_TIME, 0, 0, false);
    // This reference stays valid when the next footballer is added, because protobuf keeps the
    // records of a list by pointer.
    UpdatedKicker& sentOff = *first.add_kickers();
    sentOff.set_kicker_id(Starter(3));
    sentOff.set_disqual(PVP_LEAGUE);
    UpdatedKicker& hurt = *first.add_kickers();
    hurt.set_kicker_id(Starter(4));
    hurt.set_injury(HEAVY);
    Play(first);
    LogIn();  // A restore needs the squad as it was.
    for (const Kicker& kicker : Details().kickers()) EXPECT_TRUE(kicker.injury() == NONE && kicker.disqual() == 0);
    Play(View(SECOND_TIME, 0, 0, true));
    const auto finish = player->Ask<MatchFinish>("finish_pvp_match", Id());
    ASSERT_EQ(finish.kickers_injuries_size(), 2);
    for (int i = 0; i < 2; ++i) {
        // Which of the two comes first is left open, but injuries and cards must list them in the
        // same order. Only the hurt man has a date ahead, and only the other one a ban.
        const bool isHurt = finish.kickers_injuries(i).kicker_id() == hurt.kicker_id();
        EXPECT_EQ(finish.kickers_injuries(i).injury_update_time() > game->Now(), isHurt);
        EXPECT_EQ(finish.kickers_cards(i).disqual(), isHurt ? 0 : PVP_LEAGUE);
    }

    OrderBot();
    // Both men are still in the lineup of the kept profile, so it is refused.
    EXPECT_EQ(Start(FIRST_TIME), BAD_REQUEST);
    Formation& lineup = *profile.mutable_detailed_profile()->mutable_club_info()->mutable_formations(0);
    // The men at places 3 and 4 give way to reserves 3 and 4. This changes only the profile kept
    // here, from which Start takes the lineup.
    for (const int place : {3, 4}) lineup.mutable_players_on_field(place)->set_key(lineup.players_in_reserve(place));
    const MatchFinish next = PlayBot(0, 0);
    // The one card reported is the lifting of the ban, after a single match without him.
    ASSERT_EQ(next.kickers_cards_size(), 1);
    EXPECT_EQ(next.kickers_cards(0).kicker_id(), sentOff.kicker_id());
    EXPECT_EQ(next.kickers_cards(0).disqual(), 0);
}

TEST_F(MatchesTest, AClientThatNeverGetsFurtherIsLetOutOfItsMatch) {
    OrderBot();
    Play(View(FIRST_TIME, 1, 0, false));
    // The profile was read before the match, so these are the values from before it.
    const int64_t money = Details().club_info().money(), elo = Details().pvp_league().elo();
    int restores = 0;
    // Restores the match after each restart and goes no further, as a client that breaks down
    // would. The limit of 20 ends the loop if the match is never given up.
    for (LogIn(); profile.login_notifications().matches_to_restore_size() > 0 && restores < 20; LogIn(), ++restores)
        EXPECT_EQ(player->Ask<MatchRestore>("restore_pvp_match", Id()).time_states_size(), 2);
    EXPECT_GT(restores, 3);
    EXPECT_LT(restores, 20);
    // The match given up costs Elo in spite of the 1:0 lead, and brings no money.
    EXPECT_EQ(Details().club_info().money(), money);
    EXPECT_LT(Details().pvp_league().elo(), elo);
}

TEST_F(MatchesTest, AfterAnUpdateTheRunningTimeBeginsAnewAndTheResultBeforeItStands) {
    OrderBot();
    Play(View(FIRST_TIME, 2, 0, false));
    ASSERT_EQ(Start(SECOND_TIME), 0);
    ASSERT_EQ(Send("ready_to_view_pvp_time", View(SECOND_TIME, 2, 3, true)), 0);
    // Marks the stored times as made by another engine, which is how a match looks after an
    // update.
    game->Change(*player, [](server::Request& request) {
        for (auto& time : *request.club.mutable_matches()->mutable_running()->mutable_times())
            time.set_engine("former");
    });
    for (int restart = 0; restart < 2; ++restart) {
        LogIn();
        const auto restore = player->Ask<MatchRestore>("restore_pvp_match", Id());
        ASSERT_EQ(restore.time_states_size(), 2);
        EXPECT_EQ(restore.time_states(0).result().first_team_score().score(), 2);
        EXPECT_FALSE(restore.time_states(1).has_result());
        // Only the first restore asks for the view again. The 2:3 is dropped along with the old
        // time, and 4:1 is reported in its place.
        EXPECT_EQ(restore.time_states(1).need_send_view_request(), restart == 0);
        EXPECT_EQ(Send("ready_to_view_pvp_time", View(SECOND_TIME, 4, 1, true)), 0);
    }
    // A gain shows that 4:1 was counted, since 2:3 would have been a defeat.
    EXPECT_GT(Gain(player->Ask<MatchFinish>("finish_pvp_match", Id()), ELO), 0);
}
