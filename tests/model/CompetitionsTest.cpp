// Championship, champions league, league seasons and marathons.
#include "model/competitions/LeagueManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/TransferManager.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/World.h"
#include "rig/AutoMatch.h"
#include "server/competitions/League.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "tests/app/TestWindows.h"
#include "tests/model/Competitions.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = TournamentPlayerStatus;

TEST_F(Competitions, TheChampionshipsBestRiseAndItsLastFall) {
    ASSERT_EQ(Championship().DivisionNumberString(), "III");
    // The balance and the reward row are read before the season, because the division has changed
    // by the time the reward is paid.
    const int64_t boosters = Own(vamra::BOOSTERS);
    const auto* base = Championship().Params()->GetBaseRewards(1)->GetResourcesByType(vamra::BOOSTERS);
    PlayChampionship(2, 0);
    EXPECT_EQ(Own(vamra::BOOSTERS), boosters + static_cast<int64_t>(base->Amount));
    EXPECT_THAT(Championship().Participants(), IsEmpty());
    EXPECT_FALSE(game.Ask(ServerCmd::ChampionshipReward)) << "paid twice";

    std::vector<int> divisions{Championship().DivisionNumber()};
    // From division 2, reached above, the defeats lead to 3 and again 3, as there is nothing
    // lower, and the wins lead to 2 and 1.
    for (const bool wins : {false, false, true, true}) {
        PlayChampionship(wins ? 2 : 0, 1);
        divisions.push_back(Championship().DivisionNumber());
    }
    EXPECT_THAT(divisions, ElementsAre(2, 3, 3, 2, 1));
    // Arriving in division 1 is not enough. Only a season won there, which can't raise the
    // division any further, opens the champions league.
    EXPECT_FALSE(ChampionsLeague().ChampionsLeagueUnlocked());
    PlayChampionship(2, 0);
    EXPECT_EQ(Championship().DivisionNumber(), 1);
    EXPECT_TRUE(ChampionsLeague().ChampionsLeagueUnlocked());
}

TEST_F(Competitions, AChampionshipMatchKeepsToItsHours) {
    State().ChampionshipManager().SavePreSeasonFormation(Lineup());
    game.Settle();
    EXPECT_FALSE(Championship().IsInDivision()) << "no hour was chosen";
    RegisterForChampionship();
    WaitFor(Championship());
    ASSERT_TRUE(Championship().IsMatchPrepareState());
    // The time id 2 chosen at registration puts the match at 12 o'clock UTC.
    EXPECT_EQ(UtcDate(Championship().Time()).hour, 12);
    const int64_t opponent = *Championship().OpponentProfileId();
    EXPECT_EQ(State().ChampionshipManager().Opponent()->opponent_info().team_name(), Championship().Opponent()->Name());
    // During the preparation an order is already given, but the first half can't be started yet.
    EXPECT_FALSE(StartTime(Order(vamra::CHAMPIONSHIP, opponent)->match_id(), vamra::FIRST_TIME));

    WaitFor(Championship());
    EXPECT_TRUE(Championship().IsMatchStartingState());
    // Any opponent but the one in the schedule is refused, even at the right hour.
    EXPECT_FALSE(Order(vamra::CHAMPIONSHIP, opponent + 1));
    const int64_t missed = Championship().MatchId();
    // Three hours without a move let the match pass, so the next tour is current. Asking to watch
    // the old match is still answered, with false.
    game.Advance(3 * LocalGame::HOUR);
    EXPECT_EQ(Championship().DailyGameIndex(), 1);
    EXPECT_FALSE(game.Ask<google::protobuf::BoolValue>(ServerCmd::ChampionshipWatch, protocol::Int64(missed))->value());
}

TEST_F(Competitions, AMatchThatBeganWithoutThePlayerCanBeWatchedThoughAFootballerHasLeft) {
    RegisterForChampionship();
    const int sold = Lineup().PlayersOnField().Get(5).key();
    // Changing the id on the server takes the footballer out of the squad while the saved lineup
    // still names him.
    game.Change([sold](server::Request& request) { request.Footballer(sold).set_id(9999); });
    while (!Championship().IsMatchFinishState()) WaitFor(Championship());

    const auto match = protocol::Int64(Championship().MatchId());
    // The request is made while the match is in its finishing state; the later login then offers
    // that match for restoring.
    game.Ask(ServerCmd::ChampionshipWatch, match);
    game.Advance(LocalGame::HOUR);
    game.LogIn();
    EXPECT_EQ(Game::LoginNotifications().matches_to_restore().at(0).match_id(), match.value());
    const auto restore = game.Ask<vamra::MatchRestore>(ServerCmd::RestorePvpMatch, match);
    // The last time state is the latest one. It must still field eleven, so the footballer who
    // left has been replaced and not merely removed.
    const auto& field = restore->time_states().rbegin()->first_formation().players_on_field();
    EXPECT_EQ(field.size(), 11);
    EXPECT_FALSE(protocol::Find(field, sold));

    State().ChampionshipManager().RenewPlayerList();
    EXPECT_EQ(Game::Match().RestoreMatch(restore), "Viewer 3D");
    EXPECT_EQ(PlayMatch(game).Type, MatchType::PvEChampionship);
    // The match was begun by the server and ended by the client, and must not be counted by both.
    EXPECT_EQ(Championship().FindParticipant(UserProfileId())->TotalMatch, 1);
}

TEST_F(Competitions, AMissedSeasonIsPlayedByTheSavedLineup) {
    RegisterForChampionship();
    // All who are outside the saved lineup are raised to level 100. A server that picked the
    // strongest would now win with them, so the last place of eight shows that it kept to the
    // lineup.
    game.Change([](server::Request& request) {
        const auto& field = request.club.competitions().championship().lineup().players_on_field();
        for (vamra::Kicker& kicker : *request.details.mutable_kickers())
            if (!protocol::Find(field, kicker.id())) kicker.set_level(100);
    });
    game.Advance(9 * LocalGame::DAY);
    EXPECT_EQ(Championship().FindParticipant(UserProfileId())->Place(), 8) << "the strong ones sat on the bench";
}

TEST_F(Competitions, AfterAMonthAwayEverythingHasRunToItsEnd) {
    RegisterForChampionship();
    EnterChampionsLeague();
    JoinTournament(1);
    // The month passes while the user is logged out, and the server is restarted before he
    // returns, so all that was due has to be caught up from its saved state.
    game.LogOut();
    game.Advance(31 * LocalGame::DAY);
    game.RestartServer();
    game.LogIn();

    EXPECT_EQ(Championship().State(), vamra::DIVISION_REWARD);
    EXPECT_EQ(ChampionsLeague().State(), vamra::DIVISION_REWARD);
    EXPECT_NE(ChampionsLeague().CurrentPlayerStatus(), Status::InGame);
    // The id -1 means that he is in no tournament any more.
    EXPECT_EQ(Game::DetailedProfile()->pvp_tournaments().tournament_id(), -1);
    EXPECT_GT(State().LeagueManager().SeasonTimeLeft(), 0);
    EXPECT_FALSE(State().LeagueManager().SeasonRewardWaiting()) << "he played no league match";
    for (const auto& marathon : State().MarathonsManager().Marathons()) EXPECT_GT(marathon->FinishTimeLeft(), 0);

    // The smaller id goes first in each pair, so a match counts as the same whichever club is
    // named first.
    std::set<std::pair<int64_t, int64_t>> met;
    for (const auto& tour : Championship().DailyGames())
        for (const auto& match : tour.Games) met.insert(std::minmax(match.Team1.ProfileId, match.Team2.ProfileId));
    // Eight clubs make 8 * 7 / 2 = 28 different pairs, played in seven tours of four matches.
    EXPECT_EQ(met.size(), 28u) << "each of the eight meets each once";
    // Points start at 21, the most that seven wins can bring. Each club is then compared with the
    // one before it, so the list must run by place with no score rising.
    for (int place = 0, points = 21; const auto& club : Championship().Participants()) {
        EXPECT_EQ(std::tuple(club->Place(), club->TotalMatch), std::tuple(++place, 7));
        EXPECT_EQ(club->Score(), 3 * club->VictoryMatch + club->DrawMatch);
        EXPECT_LE(club->Score(), std::exchange(points, club->Score()));
    }
}

TEST_F(Competitions, TheChampionsLeaguePaysForRoundsWonAndKeepsOnlyItsWinner) {
    EXPECT_FALSE(game.Ask(ServerCmd::ChampionsLeagueRegister, vamra::ChampionsLeagueRegister())) << "not qualified";
    EnterChampionsLeague();
    // Sixteen clubs need four rounds, so the fourth win is the final.
    for (int round = 0; round < 4; ++round) PlayChampionsLeagueRound(1, 0);
    EXPECT_EQ(GetTournamentPlayerStatus(MatchType::PvEChampionsLeague), Status::Win);
    // The prize holds a pack of footballers, so the squad must grow by exactly the number in that
    // pack.
    const int squad = State().Team().PlayersCount();
    const auto first = game.Ask<vamra::ChampionsLeagueReward>(ServerCmd::ChampionsLeagueReward);
    EXPECT_EQ(State().Team().PlayersCount(), squad + first->packs().at(0).kickers_size());
    EXPECT_EQ(ChampionsLeague().DivisionNumber(), 2);
    // Sixteen clubs make 8 + 4 + 2 + 1 = 15 pairs, so 14 is the last id. It exists although the
    // new season has no clubs in it yet.
    EXPECT_TRUE(ChampionsLeague().IsInProcess() && ChampionsLeague().GetPair(14)) << "an empty bracket";

    EnterChampionsLeague();
    // Stages count back from the final at 0. The win is therefore in stage 3 and the defeat in
    // stage 2, and only the former is rewarded.
    PlayChampionsLeagueRound(1, 0);
    PlayChampionsLeagueRound(0, 1);
    EXPECT_EQ(ChampionsLeague().State(), vamra::DIVISION_WAIT_FINISH);
    EXPECT_EQ(std::tuple(ChampionsLeague().GetStageRewarded(3), ChampionsLeague().GetStageRewarded(2)),
              std::tuple(true, false));
    // The user is out, but the others still play. The reward is refused until the season is over
    // and the final has its winner.
    EXPECT_FALSE(game.Ask(ServerCmd::ChampionsLeagueReward));
    WaitFor(ChampionsLeague());
    EXPECT_TRUE(ChampionsLeague().GetPair(0)->GetWinnerParticipant());
    // The sum is taken before collecting, from the prize of stage 3, the only round he won.
    const int64_t expected = Own(vamra::BOOSTERS) + ChampionsLeague().Params()->PrizeByRound(3)->Rewards.at(0).Amount;
    State().ChampionsLeagueManager().SendGetReward();
    game.Settle();
    EXPECT_EQ(Own(vamra::BOOSTERS), expected);
    EXPECT_FALSE(ChampionsLeague().ChampionsLeagueUnlocked());
}

TEST_F(Competitions, AQualificationEarnedDuringTheChampionsLeagueCountsForTheNextOneOnly) {
    // The order of the passes matters. The first qualifies once to enter and once more during the
    // season, and the second enters on that spare qualification. Nothing new is earned there, so
    // the league is closed afterwards.
    for (const bool again : {true, false}) {
        if (again) game.Change(server::QualifyForChampionsLeague);
        State().ChampionsLeagueManager().SavePreSeasonFormation(Lineup());
        game.Settle();
        WaitFor(ChampionsLeague());
        PlayChampionsLeagueRound(0, 1);
        if (again) game.Change(server::QualifyForChampionsLeague);
        WaitFor(ChampionsLeague());
        ASSERT_TRUE(game.Ask(ServerCmd::ChampionsLeagueReward));
        EXPECT_EQ(ChampionsLeague().ChampionsLeagueUnlocked(), again);
    }
}

TEST_F(Competitions, AMatchIsGivenUpForItsSilenceAndAStepThatCrossesTheNewsIsLetPass) {
    const auto order = Order(vamra::PVP_TOURNAMENT, JoinTournament(1).PlayerOpponent()->ProfileID());
    ASSERT_TRUE(StartTime(order->match_id(), vamra::FIRST_TIME));
    // An hour without a message after the start of the first half costs the user the match.
    game.Advance(LocalGame::HOUR);
    EXPECT_EQ(State().PvPTournamentManager().CurrentPlayerStatus(), Status::Lose);
    // The client may send the second half before it has heard of the defeat, so the server accepts
    // the step but does not bring the match back to life.
    EXPECT_TRUE(StartTime(order->match_id(), vamra::SECOND_TIME));
    EXPECT_FALSE(game.Club().matches().has_running());
}

TEST_F(Competitions, ADaysMatchesAtFullPayDoNotComeBackWithTheClock) {
    game.Change([](server::Request& request) {
        // The day is kept as a whole number of days, and the count of matches at full pay belongs
        // to it. Here today's are already used up.
        request.club.mutable_bot_matches()->set_day(request.now / server::DAY_MS);
        request.club.mutable_bot_matches()->set_played_today(request.tables.ServerRules.Match.FullPayMatches);
    });
    // Setting the clock back a day must not open a new allowance, so the pay stays limited. Moving
    // it on to a later day does.
    for (const auto& [days, limited] : {std::pair{-1, true}, {1, false}}) {
        game.ShiftClock(days * LocalGame::DAY);
        game.RestartServer();
        game.LogIn();
        const int64_t bot = game.Ask<vamra::PvpBotsResponse>(ServerCmd::PvpLeagueFindBot)->bots(0).id();
        EXPECT_EQ(Play(vamra::PVP_LEAGUE, bot, 1, 0)->resource_limited().value(), limited);
    }
}

TEST_F(Competitions, QuestsFollowWhatIsPlayedLearnedAndBought) {
    // Dailies are drawn by chance: all of them are set here.
    game.Change([](server::Request& request) {
        // With every daily quest present, each action below finds a quest that follows it.
        request.club.mutable_quests()->clear_dailies();
        for (const tables::QuestParam& row : request.tables.QuestsParams.Quests)
            if (row.QuestType == tables::QuestPanelType::Daily)
                request.club.mutable_quests()->add_dailies()->set_id(row.Id);
        for (const auto& row : request.tables.BuildingsParameters.Buildings) SetBuildingLevel(request, row.Id, 1);
    });
    // Checks that the quests of these actions stand at 0, does the deed and expects them at 1
    // after the messages have settled.
    const auto expectProgress = [&](std::vector<tables::Action> actions, const std::function<void()>& deed) {
        const auto progress = [&](tables::Action action) {
            // The least progress is taken, so one quest that lags behind fails the check. An
            // action without an active quest leaves INT64_MAX and fails as well.
            int64_t least = INT64_MAX;
            for (const auto& quest : State().Quests().ActiveQuests())
                if (game.Tables().QuestsParams.GetParamById(quest->Id())->Action == action)
                    least = std::min(least, quest->CurrentProgress());
            return least;
        };
        for (const auto action : actions) EXPECT_EQ(progress(action), 0) << ToText(action);
        deed();
        game.Settle();
        for (const auto action : actions) EXPECT_EQ(progress(action), 1) << ToText(action);
    };
    using enum tables::Action;
    game.Give(vamra::PRO_POINTS, 100'000);
    game.Give(vamra::MONEY, 1'000'000);
    expectProgress({FootballerBought}, [&] { State().Transfer().BuyPlayer(*State().Transfer().Players().at(0)); });
    expectProgress({MasterClass}, [&] {
        vamra::MasterClassStartRequest start;
        start.set_type(vamra::TALENT_TRAINING);
        start.set_kicker_id(State().Team().OwnList().at(5)->PlayerId());
        EXPECT_TRUE(game.Ask(ServerCmd::McStart, start)) << game.refusal.Message;
    });
    expectProgress({WorldTourMatchWon, WorldTourCountries}, [&] {
        // The schedule is asked for first, since PlayOnTour takes the opponent from the tour's
        // bracket.
        game.Ask(ServerCmd::WorldTournamentSchedule);
        for (int round = 0; round < 3; ++round) PlayOnTour(1, 0);
    });
    expectProgress({TournamentPlayed, TournamentWon}, [&] {
        // Joining happens once, in the loop's first part. The matches then go on until the user is
        // no longer in the game, which, as he wins each one, means the whole cup is won.
        for (PvPTournamentManager& cup = JoinTournament(1); cup.CurrentPlayerStatus() == Status::InGame;)
            Play(vamra::PVP_TOURNAMENT, cup.PlayerOpponent()->ProfileID(), 1, 0);
    });
    // The user loses on purpose: the quest counts a season that was played, not one that was won.
    expectProgress({ChampionshipPlayed}, [&] { PlayChampionship(0, 1); });
}

TEST_F(Competitions, ASeasonPaysThePlaceThatTheBoardShowed) {
    LeagueManager& league = State().LeagueManager();
    // The rating is changed on the server, and the new login brings it to the client. The manager
    // is looked up afresh afterwards for the same reason.
    const auto rate = [&](int delta) {
        game.Change([delta](server::Request& request) {
            vamra::MatchFinish finish;
            server::RateLeagueMatch(request, delta, delta > 0, finish);
        });
        game.LogIn();
        return State().LeagueManager().CurrentLeague();
    };
    EXPECT_FALSE(league.IsInActiveSeason());
    EXPECT_EQ(rate(-50), 1) << "nobody falls back into the tutorial";
    EXPECT_EQ(rate(2250), 6);

    // Taken again after the two logins instead of going on with the earlier reference.
    LeagueManager& ranked = State().LeagueManager();
    EXPECT_TRUE(ranked.IsInActiveSeason());
    // Stops a minute before the season ends, so that the place read from the board is practically
    // the final one.
    game.Advance(static_cast<double>(ranked.SeasonTimeLeft() - 60));
    State().Top100Manager().UpdateLeaderBoards();
    game.Settle();
    const int64_t shown = ranked.RatingPositionInSeason();
    const int age = State().Team().OwnList().at(0)->Kicker().age();
    // Forty days lead well past the end of the season, which closes it and makes the reward ready.
    game.Advance(40 * LocalGame::DAY);
    ASSERT_TRUE(ranked.SeasonRewardWaiting());
    // Others may still move in the last minute, so a difference of one place is allowed.
    EXPECT_NEAR(static_cast<double>(ranked.RatingPositionInSeason()), static_cast<double>(shown), 1);
    EXPECT_EQ(ranked.CurrentElo(), 2800 + 240);
    EXPECT_EQ(State().Team().OwnList().at(0)->Kicker().age(), age + 1);

    // The reward is looked up by the place that was shown before the season ended, which ties the
    // payment to what the user saw.
    const int64_t expected =
        Own(vamra::BOOSTERS) + game.Tables().SeasonsParams.Prize.GetRewardsByPlace(shown)->at(0).Amount;
    ranked.OnCollectSeasonReward();
    game.Settle();
    EXPECT_EQ(Own(vamra::BOOSTERS), expected);
    EXPECT_FALSE(ranked.SeasonRewardWaiting() || ranked.IsInActiveSeason());
    EXPECT_FALSE(game.Ask(ServerCmd::CollectSeasonReward));
}

TEST_F(Competitions, TheLocalBoardHoldsTheUsersCountrymen) {
    const auto boards = game.Ask<vamra::PlayerLeaderboards>(ServerCmd::PlayerLeaderboard);
    EXPECT_EQ(boards->global().rows_by_elo_size(), 100);
    EXPECT_GT(boards->local().rows_by_top_size(), 50);
    // The global board may hold any country, but a single foreign row here would fail.
    for (const auto& row : boards->local().rows_by_top()) EXPECT_EQ(row.country(), Game::ClubInfo().country_id());
}

TEST_F(Competitions, AMarathonPaysEachStepOnce) {
    MarathonsManager& marathons = State().MarathonsManager();
    // Marathon 1 is the one that follows scored goals. It has to be in the list, as the search
    // result is dereferenced unchecked.
    const auto goals = *std::ranges::find(marathons.Marathons(), 1, &Marathon::ID);
    const auto score = [&](int times) {
        // The goals are counted on the server as if they had been scored in matches, and Settle
        // brings the new score to the client.
        game.Change([times](server::Request& request) { server::Count(request, tables::Action::GoalScored, times); });
        game.Settle();
    };
    ASSERT_GT(goals->StartTimeLeft(), 0);
    // These five goals come before the start. If they counted, the score below would be five too
    // high.
    score(5);
    game.Advance(static_cast<double>(goals->StartTimeLeft()));
    // The score lands exactly on the second threshold, so two steps are reached and the third is
    // not.
    score(goals->Params().Thresholds[1].Score);
    EXPECT_EQ(goals->Score(), goals->Params().Thresholds[1].Score) << "nothing counts before the start";

    // Each collection takes one step only, so the count goes to 1 and then to 2 while the score
    // stays the same.
    for (const int claimed : {1, 2}) {
        EXPECT_TRUE(goals->HasReward());
        marathons.CollectReward(goals);
        game.Settle();
        EXPECT_EQ(goals->ClaimedRewardCount(), claimed);
    }
    EXPECT_FALSE(goals->HasReward());
    // The server keeps its own count and refuses a third claim even when the client's check is
    // passed by.
    EXPECT_FALSE(game.Ask(ServerCmd::MarathonReward, protocol::Int32(goals->EventID())));
}

}  // namespace
}  // namespace client
