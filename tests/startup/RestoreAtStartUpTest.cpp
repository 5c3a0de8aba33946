/*
 * Checks that a competition or match begun in a LocalGame goes on after its files are copied to a
 * real server and a headless client. Each test first plays through the Game globals of the
 * LocalGame and then calls StartForReal, directly or through RestartInFirstHalf; from there on the
 * same globals speak for the new client. Matches are compared by the digest that AutoMatch makes
 * of what it saw.
 */
#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Scenes.h"
#include "rig/AutoMatch.h"
#include "rig/HeadlessClient.h"
#include "rig/LocalGame.h"
#include "rig/ServerProcess.h"
#include "server/competitions/Division.h"

#include <gmock/gmock.h>

using testing::IsEmpty;

// A club is brought into a competition on the quick clock; then the real programs take over its files.
namespace client {
namespace {

class RestoreAtStartUp : public testing::Test {
protected:
    RestoreAtStartUp() {
        constexpr Moment WEEK = 7 * 86'400'000;
        const Moment saturday = FromUtc({2026, 2, 28, 7});  // A tournament is on every weekend.
        // Whole weeks are added to a known Saturday to get the next one. Ten days after it, 10 / 7
        // + 1 = 2 weeks lead to day 14. The start thus lies ahead of the present, and StartForReal
        // needs to move the server's clock only forward.
        game.emplace(LocalGame::Options{.start = saturday + ((Now() - saturday) / WEEK + 1) * WEEK});
        game->Change([](server::Request& request) { request.info.set_manager_level(12); });
        game->LogIn();
    }

    void StartForReal() {
        // The time and the files are taken while the LocalGame still exists. It must be gone
        // before the client comes, because both are reached through the same Game globals.
        const Moment now = game->Now();
        std::filesystem::copy(game->Folder(), folder.Path(), std::filesystem::copy_options::recursive);
        game.reset();
        server.emplace(folder.Path() / "server");
        // The division drops the rest of a second, and the one added makes up for it: 90'500 ms
        // ahead become 91 seconds. So the server does not start earlier than the LocalGame had
        // got.
        server->Advance(static_cast<int>((now - Now()) / 1000) + 1);
        client.emplace(folder.Path());
    }

    void JoinTournament() {
        // Throws if no event is visible, which is why the clock starts on a weekend.
        const auto& event = *game->Tables().TouramentEventsParam.VisibleEvents(game->Now()).at(0);
        PvPTournamentManager& cup = Game::State().PvPTournamentManager();
        cup.PrepareTournament(event.EventId, event.TournamentId, 1);
        cup.JoinPreparedTournament();
        game->Settle();
    }

    void AwaitFirstMatch(DivisionManager& manager) {
        manager.SavePreSeasonFormation(*Game::State().Team().BeforeMatchFormation());
        game->Settle();
        // Jumps from the end of one state to the end of the next. It also stops when the club is
        // no longer in a division, since no match would come then.
        while (manager.Division().IsInDivision() && !manager.Division().IsMatchStartingState())
            game->Advance(static_cast<double>(manager.Division().GetEndTime()));
    }

    // The match that was asked for is broken off in its first half, and must go on as the same one.
    void RestartInFirstHalf(MatchType type) {
        AutoMatch before, after;
        PlayMatch(*game, before, [] { return Game::Match().Phase() == MatchPhase::Playing; });
        const std::string firstHalf = before.Digest();

        StartForReal();
        ASSERT_TRUE(client->RunUntilScene("Viewer 3D"));
        // Stops at the first entry in `times`, or at the end of the match if there is none. The
        // digest is then taken before anything of the second half can get into it.
        ASSERT_TRUE(client->RunUntil([&] { return after.Step() || !after.times.empty(); }));
        EXPECT_EQ(after.Digest(), firstHalf);
        ASSERT_TRUE(client->RunUntil([&] { return after.Step(); })) << client->log.back();
        // At least one more entry must follow the restored one, which shows that the match was
        // played on and not just shown again.
        EXPECT_GE(after.times.size(), 2u);
        EXPECT_EQ(Game::Match().LastMatchInfo()->Type, type);
        EXPECT_THAT(client->problems, IsEmpty());
    }

    // A win leads to the next stage, a defeat out of the bracket.
    void ExpectBracketFollows(MatchType type, int firstStage) {
        const LastMatchInfo& match = *Game::Match().LastMatchInfo();
        EXPECT_EQ(match.MatchStateStage, firstStage);
        // The result is not fixed beforehand, so it decides what to wait for: the reward of this
        // stage after a victory, otherwise the status of a loser.
        EXPECT_TRUE(client->RunUntil([&] {
            return match.Result == PlayerMatchResult::Victory
                       ? GetTournamentStageRewarded(firstStage, type)
                       : GetTournamentPlayerStatus(type) == TournamentPlayerStatus::Lose;
        }));
    }

    // Destroyed from the bottom up: the client before its server, and the folder that both use
    // last.
    TemporaryFolder folder;
    std::optional<LocalGame> game;
    std::optional<ServerProcess> server;
    std::optional<HeadlessClient> client;
};

TEST_F(RestoreAtStartUp, ATournamentGoesOn) {
    JoinTournament();
    StartForReal();
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_TRUE(Game::State().PvPTournamentManager().IsTournamentStarted());
    EXPECT_THAT(client->problems, IsEmpty());
}

TEST_F(RestoreAtStartUp, AChampionshipMatchIsPlayedToItsEnd) {
    ChampionshipManager& championship = Game::State().ChampionshipManager();
    championship.SetChampionshipTimeId(2);
    AwaitFirstMatch(championship);
    championship.StartChampionshipMatch();
    // A failed ASSERT in the helper only returns from the helper. Without this wrapper the test
    // would go on with a client that may never have reached the match.
    ASSERT_NO_FATAL_FAILURE(RestartInFirstHalf(MatchType::PvEChampionship));
    // Whoever won, the day's index must have moved on to 1 once the match has been counted.
    EXPECT_TRUE(client->RunUntil([] { return Game::State().ChampionshipManager().Division().DailyGameIndex() == 1; }));
}

TEST_F(RestoreAtStartUp, AChampionsLeagueMatchIsPlayedToItsEnd) {
    game->Change(server::QualifyForChampionsLeague);
    AwaitFirstMatch(Game::State().ChampionsLeagueManager());
    Game::State().ChampionsLeagueManager().StartChampionsLeagueMatch();
    ASSERT_NO_FATAL_FAILURE(RestartInFirstHalf(MatchType::PvEChampionsLeague));
    ExpectBracketFollows(MatchType::PvEChampionsLeague, 3);
}

TEST_F(RestoreAtStartUp, ATournamentMatchIsPlayedToItsEnd) {
    JoinTournament();
    game->Advance(static_cast<double>(Game::State().PvPTournamentManager().GetTournamentStartTime()));
    Game::State().PvPTournamentManager().PlayWithOpponent();
    ASSERT_NO_FATAL_FAILURE(RestartInFirstHalf(MatchType::PvPTournament));
    ExpectBracketFollows(MatchType::PvPTournament, 2);
}

TEST_F(RestoreAtStartUp, AWorldTourMatchIsPlayedToItsEnd) {
    game->Ask(ServerCmd::WorldTournamentSchedule);
    Game::State().WorldTournamentManager().PlayWithOpponent();
    ASSERT_NO_FATAL_FAILURE(RestartInFirstHalf(MatchType::PvEWorldTour));
    ExpectBracketFollows(MatchType::PvEWorldTour, 2);
}

TEST_F(RestoreAtStartUp, AMatchWhoseSceneCannotBeLoadedLocksNobodyOut) {
    AutoMatch user;
    OrderBotMatch(*game);
    PlayMatch(*game, user, [] { return Game::Match().Phase() == MatchPhase::Playing; });

    StartForReal();
    // Set after StartForReal, so that it applies to the new client's scenes. Only the match scene
    // is led to a template that does not exist; all others load as usual.
    Game::World().Shared<Scenes>().SetSource([](const std::string& name) -> const Object& {
        return ContentTemplates().Get(name == "Viewer 3D" ? "missing" : name);
    });
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_EQ(Game::Match().Phase(), MatchPhase::Idle);
    // Reaching the club is not enough: with this flag left on, the match would still count as
    // being restored.
    EXPECT_FALSE(Game::State().MatchStatus().IsBeingRestored);
}

// He was so slow to come back that its clock has run out.
TEST_F(RestoreAtStartUp, AMatchThatEndsMeanwhileLeadsToTheClub) {
    AutoMatch user;
    OrderBotMatch(*game);
    PlayMatch(*game, user, [] { return Game::Match().Phase() == MatchPhase::Playing; });

    StartForReal();
    // Set before the client is run, so that its request to restore the match already meets the
    // fault.
    server->PlayFault("paused=restore_pvp_match");
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_THAT(client->problems, IsEmpty());
}

}  // namespace
}  // namespace client
