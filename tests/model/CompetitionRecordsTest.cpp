// The competitions' state as the client keeps it, from records that the local server would not send.
#include "app/EventManager.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "rig/LocalGame.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

namespace client {
namespace {

using testing::ElementsAre;
using Status = TournamentPlayerStatus;

// Records are written as protobuf text and fed either straight to a bare bracket or, through
// ServerEventSystem, to the managers of the running game.
class CompetitionRecords : public testing::Test {
protected:
    // "ME" stands for the user's id.
    template <class T>
    static std::shared_ptr<T> Read(std::string text) {
        // Each search begins again at the start of the text. It ends because a number never
        // contains "ME", but every "ME" is replaced, so a record must not use a name that has
        // these two capitals inside it.
        for (size_t at; (at = text.find("ME")) != std::string::npos;)
            text.replace(at, 2, std::to_string(UserProfileId()));
        // EXPECT is used because gtest's ASSERT macros return without a value and so can't stand
        // in a function that returns one. After a failed parse the test goes on with whatever was
        // read.
        auto record = std::make_shared<T>();
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, record.get())) << text;
        return record;
    }
    // Four participants make two stages. The given text fills the final, so its first_prev and
    // second_prev are the semi-finals.
    static std::shared_ptr<vamra::TournamentSchedule> Four(const std::string& playoff) {
        return Read<vamra::TournamentSchedule>(
            "participants: [{profile_id: ME}, {profile_id: -2}, {profile_id: -3}, {profile_id: -4}] playoff {" +
            playoff + "}");
    }

    struct Counter : Target {
        // The listener is bound to this object's address, so a Counter has to stay where it was
        // constructed.
        explicit Counter(InGameEvent event) { EventManager::AddEventListener(event, this, &Counter::Count); }
        void Count() { ++times; }
        int times = 0;
    };

    LocalGame game;
    ClientPvPTournamentSchedule bracket;
};

// Ids follow the tree depth first: the final is 0, its first semi-final 1 with quarter-finals 2
// and 3, its second semi-final 4 with quarter-finals 5 and 6.
TEST_F(CompetitionRecords, PairsAreNumberedFromTheFinalDownwards) {
    bracket.CreatePlayoffIfNeeded(3);
    std::vector<int> quarters;
    for (const auto* pair : bracket.GetStagePairs(2)) quarters.push_back(pair->Id);
    EXPECT_THAT(quarters, ElementsAre(2, 3, 5, 6));
    EXPECT_EQ(bracket.GetPair(0)->Second->Id, 4);
    // Three stages have 4 + 2 + 1 = 7 pairs, so 6 is the last id and 7 gives null.
    EXPECT_EQ(bracket.GetPair(7), nullptr);

    // An empty schedule drops the whole tree, and a weak pointer held from before must notice that
    // instead of dangling.
    const Weak<TournamentParticipantPair> kept = bracket.GetPair(1);
    bracket.UpdateTournamentSchedule(nullptr);
    EXPECT_FALSE(kept);
}

TEST_F(CompetitionRecords, TheUsersFinishedMatchDecidesHisStatus) {
    struct Case {
        const char *own, *other, *shown;
        Status inSemiFinal, inFinal;
    };
    // The cases are a win by goals, a loss on penalties at 1:1 and a finished match without a
    // score. A won semi-final leaves the user InGame, since the final is still ahead, while the
    // same result in the final is a Win.
    for (const Case& c : {Case{"score: 2 penalty: -1", "score: 1 penalty: -1", "2", Status::InGame, Status::Win},
                          Case{"score: 1 penalty: 4", "score: 1 penalty: 5", "1(4)", Status::Lose, Status::Lose},
                          Case{"score: -1 penalty: -1", "score: -1 penalty: -1", "-", Status::Lose, Status::Lose}}) {
        // The user is team2 here, so his own score is argument {0} although it is written last.
        const std::string match =
            Format("state: FINISHED team1 <profile_id: -2 {1}> team2 <profile_id: ME {0}>", c.own, c.other);
        // Without the reset the final of the previous case would still be in the bracket when the
        // next semi-final is read.
        bracket.Reset();
        bracket.UpdateTournamentSchedule(Four("first_prev {} second_prev {" + match + "}"));
        EXPECT_EQ(bracket.CurrentPlayerStatus(), c.inSemiFinal) << match;
        EXPECT_EQ(bracket.PlayerPair()->Opponent2.GetScoreString(), c.shown);
        // The other semi-final is an empty record, so stage 1 as a whole is still going on after
        // the user's match has finished.
        EXPECT_EQ(bracket.GetStageStatus(1), vamra::STARTED);
        bracket.UpdateTournamentSchedule(Four(match));
        EXPECT_EQ(bracket.CurrentPlayerStatus(), c.inFinal) << match;
        // Stages are counted back from the final, which is stage 0.
        EXPECT_EQ(bracket.PlayerLastStage(), 0);
    }
}

TEST_F(CompetitionRecords, ATreeOfAnotherShapeShiftsNothing) {
    // Four participants allow only the ids 0, 1 and 2, but this record has a further pair below
    // the second semi-final. The user must stay in pair 2, and -2 from the surplus pair must not
    // become his next opponent.
    bracket.UpdateTournamentSchedule(Four("second_prev {team1 {profile_id: ME} first_prev {team1 {profile_id: -2}}}"));
    EXPECT_EQ(bracket.PlayerPair()->Id, 2);
    EXPECT_FALSE(bracket.NextOpponentId());

    bracket.Reset();
    // Three participants can't fill a bracket, so no pair is made at all.
    bracket.UpdateTournamentSchedule(Read<vamra::TournamentSchedule>("participants: [{}, {}, {}] playoff {}"));
    EXPECT_EQ(bracket.GetPair(0), nullptr);
}

TEST_F(CompetitionRecords, TheNextMatchHasTheTimeOfTheUsersOwnPair) {
    const auto schedule = Four(
        "first_prev {team1 {profile_id: ME} team2 {profile_id: -2} start_time: 1000}"
        "second_prev {team1 {profile_id: -3} team2 {profile_id: -4} start_time: 9000}");
    bracket.UpdateTournamentSchedule(schedule);
    EXPECT_EQ(bracket.TimeToStartMatch, 1000);
    // The flag is read and cleared in one step, so that the second update with the same schedule
    // can show that it isn't raised again.
    EXPECT_TRUE(std::exchange(bracket.IsNewTime, false));
    bracket.UpdateTournamentSchedule(schedule);
    EXPECT_FALSE(bracket.IsNewTime);
}

TEST_F(CompetitionRecords, AChampionshipRecordAppliedTwiceCountsOnce) {
    // The last game has no tour_number, so protobuf reads it as 0 and it becomes the first tour.
    // Its result lists the teams in the opposite order to the game, so scores have to be matched
    // by profile id: the user is Team1 with 1 goal, not 3.
    const auto record = Read<vamra::Championship>(R"(division_id: 77 state: DIVISION_PLAY
        members: [{player_id: ME place: 2}, {player_id: -2 place: 1}]
        schedule: [{player_1_id: -2 player_2_id: ME tour_number: 2}, {player_1_id: -2 player_2_id: -9 tour_number: 1},
                   {player_1_id: ME player_2_id: -2 match_result {team_1_score {profile_id: -2 score: 3}
                                                                 team_2_score {profile_id: ME score: 1}}}])");
    ChampionshipDivision division;
    division.Update(record);
    division.Update(record);

    const auto own = division.FindParticipant(UserProfileId());
    // A second update that added to the first would give 2 matches, 2 defeats and a goal count of
    // 2:6.
    EXPECT_EQ(std::tuple(own->TotalMatch, own->LoseMatch, own->GoalScored, own->GoalMissed), std::tuple(1, 1, 1, 3));
    ASSERT_EQ(division.DailyGames().size(), 3u);
    EXPECT_EQ(division.DailyGames()[0].Games.at(0).Team1.Score, 1);
    EXPECT_EQ(division.DailyGameIndex(), 2) << "a tour without him is passed over";
    EXPECT_EQ(division.OpponentProfileIdString(), "-2");
    EXPECT_EQ(division.DivisionNumberString(), "") << "the tables don't know it";
}

TEST_F(CompetitionRecords, ADeadlineIsAnnouncedOnceWhenItPassesOrMoves) {
    const Counter ended(InGameEvent::ChampionsLeagueTimeEnd);
    // Raises the server's event with a deadline that many seconds from the game's present time.
    const auto news = [&](int seconds) {
        Game::ServerEventSystem().Raise(
            ServerCmd::ChampionsLeagueUpdatedEvent,
            Read<vamra::ChampionsLeague>(Format("general_info <state_update_time: {0}>", game.Now() + 1000 * seconds)));
    };
    // The first deadline and its repetition are silent. Moving it from 3 to 5 seconds makes the
    // first announcement, and its passing during the run makes the second.
    news(3);
    news(3);
    EXPECT_EQ(ended.times, 0);
    news(5);
    EXPECT_EQ(ended.times, 1);
    game.Run(12, 0.5);
    EXPECT_EQ(ended.times, 2);
}

TEST_F(CompetitionRecords, TheWorldTourKeepsItsCountryUntilTheNextIsJoined) {
    WorldTournamentManager& tour = Game::State().WorldTournamentManager();
    const auto& countries = game.Tables().WorldTourParameters.Countries();
    game.Ask(ServerCmd::WorldTournamentSchedule);
    const auto next = Read<vamra::WorldTournament>(Format(
        "country_id: {0} max_stage_reached <value: 1> available_since_time: {1}", countries[3].CountryID, game.Now()));
    // The change event already names the country at index 3, yet the tour stays in the one at
    // index 0. Only the join below moves it.
    Game::ServerEventSystem().Raise(ServerCmd::WorldTourChangeEvent, next);
    EXPECT_EQ(tour.CurrentCountryParam()->id, countries[0].CountryID);
    EXPECT_EQ(std::tuple(tour.GetStageRewarded(0), tour.GetStageRewarded(1)), std::tuple(false, true));
    EXPECT_EQ(tour.CooldownTime(), 1);

    Game::ServerEventSystem().Raise(ServerCmd::WorldTournamentJoin, next);
    EXPECT_EQ(tour.GetShopPackRewardParams()->Id, countries[3].PackId);
    // A country that the tables lack leaves the tour with neither parameters nor a bracket, and
    // both getters must answer null.
    Game::ServerEventSystem().Raise(ServerCmd::WorldTournamentJoin, Read<vamra::WorldTournament>("country_id: 9999"));
    EXPECT_EQ(tour.CurrentTournamentParam(), nullptr);
    EXPECT_EQ(tour.GetPair(0), nullptr);
}

TEST(HappyTime, HasNeitherOfItsEnds) {
    // The clock starts exactly at 10:00, the opening moment of the first interval. The intervals
    // are listed out of order, so the next start can't be taken from their position.
    LocalGame game(
        {.start = FromUtc({2026, 3, 2, 10}), .tables = {{"pvp_tournaments", R"({"Options": {"HappyTimeCoef": 2,
        "HappyTime": [{"HappyTimeStart": "10:00", "HappyTimeEnd": "12:00"}, {"HappyTimeStart": "08:00", "HappyTimeEnd": "09:00"}]}})"}}});
    EXPECT_FALSE(PvPTournamentManager::IsHappyTime());
    game.Advance(0.5);
    EXPECT_EQ(PvPTournamentManager::HappyTimeMultiplier(), 2);
    // Two hours are 7200 seconds. Half a second has gone, and the remaining 7199.5 is cut to 7199.
    EXPECT_EQ(PvPTournamentManager::GetCurrentHappyTimeEnd(), 7199);
    // The next start is 08:00 tomorrow, 22 hours after 10:00, and not the 10:00 that comes two
    // hours later.
    EXPECT_EQ(PvPTournamentManager::GetNextHappyTimeStart(), 22 * 3600 - 1);
}

TEST_F(CompetitionRecords, TheUserFindsHisPlaceOnABoardThatLacksHim) {
    struct Case {
        int rows, firstElo, ownElo, size, place;
    };
    // Rows fall by one Elo each from firstElo. With rows 2000, 1999 and 1998 a user at 1000 is
    // appended as the fourth. A full board of 100 stays at 100 and only gives him a place beyond
    // it, here 1601, or UNKNOWN_PLACE when his Elo is 0.
    for (const Case& c : {Case{0, 0, 1000, 1, 1}, Case{3, 2000, 1000, 4, 4}, Case{3, 1001, 1001, 3, 1},
                          Case{100, 2099, 1000, 100, 101 + 1500}, Case{100, 2099, 0, 100, UNKNOWN_PLACE}}) {
        vamra::PlayerLeaderboard board;
        board.set_all_members_count(1100);
        for (int i = 0; i < c.rows; ++i) board.add_rows_by_elo()->set_elo(c.firstElo - i);
        Game::State().LeagueManager().SetCurrentElo(c.ownElo);
        Top100Players players(Top100PlayerRatingType::Elo);
        players.Update(board, 1);
        EXPECT_EQ(std::ssize(players.Items()), c.size) << c.rows;
        EXPECT_EQ(players.GetSelfPlace(), c.place) << c.rows;
        // An unknown place has nothing to count from and is passed on as it is. Place 4, for
        // example, gives 5.
        EXPECT_EQ(players.PrevPlayerPlace(), c.place == UNKNOWN_PLACE ? c.place : c.place + 1);
    }
}

TEST_F(CompetitionRecords, AnOldRankingIsNotAskedForAgainAtOnce) {
    Top100Manager& boards = Game::State().Top100Manager();
    EXPECT_LE(boards.GetGlobalByElo().TimeToUpdate(), 0);
    EXPECT_EQ(boards.GetGlobalByElo().GetSelfPlace(), UNKNOWN_PLACE);
    // The timestamp of 5 is far in the past. Were the next update reckoned from it, the board
    // would be due again at once.
    Game::ServerEventSystem().Raise(ServerCmd::PlayerLeaderboard,
                                    Read<vamra::PlayerLeaderboards>(R"(global {timestamp: 5
        rows_by_elo: [{player_id: -2 elo: 1010 prev_place: 1}, {player_id: ME elo: 7 prev_place: 2}]})"));
    EXPECT_GE(boards.GetGlobalByElo().TimeToUpdate(), game.Tables().GlobalParams.Top100.UpdateTime);

    // The new Elo of 1030 passes the 1010 of the other row, so the match reorders the board
    // without a new one being sent. The user goes from 2 to 1 and the other from 1 to 2.
    Game::State().LeagueManager().SetCurrentElo(1030);
    boards.OnLeagueMatchPlayed(PlayerMatchResult::Victory);
    EXPECT_EQ(Game::State().LeagueManager().RatingPositionInSeason(), 1);
    EXPECT_EQ(boards.GetGlobalByElo().Items()[0].RatingChange, Top100RatingChange::Up);
    EXPECT_EQ(boards.GetGlobalByElo().Items()[1].RatingChange, Top100RatingChange::Down);
}

TEST_F(CompetitionRecords, TheBannerShowsTheMarathonThatEndsFirst) {
    // Both times are given in seconds relative to the game's present time.
    const auto run = [&](int event, int kind, int from, int to) {
        return Format("marathons <event_id: {0} marathon_id: {1} start_time: {2} stop_time: {3}>", event, kind,
                      game.Now() + 1000 * from, game.Now() + 1000 * to);
    };
    MarathonsManager& marathons = Game::State().MarathonsManager();
    Game::Settings().ShownMarathons() = {1, 2, 77};
    // Event 4 would end first, but its marathon 999 is not in the tables and it must never reach
    // the banner. The shown entry 77 matches nothing in the record and is dropped.
    marathons.InitFromProfile(
        Read<vamra::MarathonsInfo>(run(1, 1, -5, 100) + run(2, 2, -5, 10) + run(3, 1, 20, 50) + run(4, 999, -5, 5)));
    EXPECT_THAT(Game::Settings().ShownMarathons(), ElementsAre(1, 2));
    EXPECT_FALSE(marathons.BannerMarathon()) << "locked";

    const Counter changes(InGameEvent::CurrentMarathonChange);
    // The level is written directly into the club's data, so the event that makes the manager look
    // at it again is raised by hand.
    Game::ClubInfo().set_manager_level(game.Tables().ManagerProgress.MarathonUnlock);
    EventManager::CallEvent(InGameEvent::ManagerLevelChange);
    // Of the two that are running, event 2 stops after 10 seconds and event 1 after 100.
    EXPECT_EQ(marathons.BannerMarathon()->EventID(), 2);
    // At 15 seconds event 2 is over and event 3 has not begun, which leaves event 1. At 25 seconds
    // event 3 is running and stops at 50, before event 1. With the unlocking that makes three
    // changes.
    game.Advance(15);
    EXPECT_EQ(marathons.BannerMarathon()->EventID(), 1);
    EXPECT_THAT(Game::Settings().ShownMarathons(), ElementsAre(1));
    game.Advance(10);
    EXPECT_EQ(marathons.BannerMarathon()->EventID(), 3);
    EXPECT_EQ(changes.times, 3);
}

}  // namespace
}  // namespace client
