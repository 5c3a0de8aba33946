#include "base/Files.h"
#include "engine/core/Generator.h"
#include "match/OpponentTeam.h"
#include "match/PlayerTeam.h"
#include "match/TimeGeneration.h"
#include "match/replays/MatchForReplay.h"
#include "match/replays/MatchOrderDump.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "rig/AutoMatch.h"
#include "rig/LocalGame.h"
#include "tests/app/TestWindows.h"

#include <gmock/gmock.h>

using engine::TimeNumber;
using testing::ElementsAre;
using testing::IsEmpty;

namespace client {
namespace {

Match& TheMatch() { return Game::State().Match(); }
int64_t Money() { return Game::State().GetResourceCount(vamra::MONEY); }

auto At(MatchPhase phase, size_t times) {
    return [=] { return TheMatch().Phase() == phase && TheMatch().TimeRecords().size() == times; };
}

std::string DigestOf(Match::TimeRecordPtr time) {
    AutoMatch user;
    user.times = {std::move(time)};
    return user.Digest();
}

TEST(Match, LeadsFromTheOrderToTheRewardAndLeavesBothSidesAgreed) {
    LocalGame game;
    TestWindows windows;
    const int64_t money = Money();
    OrderBotMatch(game);
    EXPECT_FALSE(TheMatch().CreateMatch(-1, MatchType::PvEWorldTour));
    EXPECT_EQ(TheMatch().Type(), MatchType::PvPLeague);

    const LastMatchInfo& info = PlayMatch(game);
    using enum PrefabNames;
    std::erase(windows.asked, LeagueChangeWindow);
    EXPECT_THAT(windows.asked,
                ElementsAre(MatchStatisticWindow, TeamBuilder, MatchStatisticWindow, MatchRewardsWindow));
    EXPECT_EQ(info.ResultType, MatchResultType::Standard);
    EXPECT_EQ(TheMatch().Type(), MatchType::None);

    const vamra::DetailedProfile& onServer = game.Club().profile().detailed_profile();
    EXPECT_GT(Money(), money);
    EXPECT_EQ(Money(), onServer.club_info().money());
    EXPECT_EQ(onServer.pvp_league().win_count(), info.Result == PlayerMatchResult::Victory);
    for (const vamra::Kicker& kicker : onServer.kickers())
        EXPECT_TRUE(protocol::Equal(kicker, Game::State().Team().GetPlayer(kicker.id())->Kicker()));
    EXPECT_THAT(game.problems, IsEmpty());
}

TEST(Match, ShowsTheRewardAlsoWhenTheStatisticsCloseBeforeItComes) {
    LocalGame game;
    AutoMatch user;
    OrderBotMatch(game);
    PlayMatch(game, user, At(MatchPhase::Finishing, 2));
    TestWindows windows;
    TheMatch().OnCloseMatchStatistic();
    EXPECT_THAT(windows.asked, IsEmpty());
    game.Settle();
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::MatchRewardsWindow));
}

TEST(Match, GeneratingOnCopiesGivesWhatTheEngineGivesForTheFootballersThemselves) {
    LocalGame game;
    AutoMatch user;
    OrderBotMatch(game);
    PlayMatch(game, user, At(MatchPhase::Playing, 1));
    const engine::TimeRecord& beside = *user.times[0];
    engine::MatchOrder order = *TheMatch().MatchOrder();
    const engine::FootballerPtr runner = order.OrderHome().FirstTeam[5];
    const double stamina = runner->Stamina();
    EXPECT_LT(stamina, 1);
    EXPECT_TRUE(beside.Frames.front()->FootballersInfo.Find(runner.get()));
    for (const engine::GameEventPtr& event : beside.GameEvents) {
        const auto* played = dynamic_cast<const engine::GameEvent*>(event.get());
        const auto* params = played ? played->As<engine::FootballerEventParams>() : nullptr;
        EXPECT_TRUE(!params || !params->Footballer || dynamic_cast<Player*>(params->Footballer.get()));
    }

    engine::MatchOrder dumped = ReadMatchOrder(WriteMatchOrder(order));
    for (engine::MatchOrder* input : {&order, &dumped})
        EXPECT_EQ(DigestOf(MatchEngine().generateAutobalancedTime(*input, TimeNumber::FIRST_TIME, nullptr)),
                  user.Digest());
    EXPECT_EQ(runner->Stamina(), stamina);
}

// The journey tool does so after every step and with real processes; here are the four ways back in.
TEST(Match, IsTheSameMatchAfterARestart) {
    const auto play = [](const std::vector<std::function<bool()>>& cuts) {
        LocalGame game;
        OrderBotMatch(game);
        for (const auto& cut : cuts) {
            AutoMatch user;
            user.changesAtBreak = true;
            PlayMatch(game, user, cut);
            game.RestartServer();
            game.Restart();
            EXPECT_TRUE(RestoreMatch(game));
        }
        AutoMatch user;
        user.changesAtBreak = true;
        PlayMatch(game, user);
        game.Restart();
        EXPECT_FALSE(RestoreMatch(game));
        EXPECT_THAT(game.problems, IsEmpty());
        return std::tuple(user.Digest(), Money(), Game::State().ReplayController().Replays().size());
    };
    EXPECT_EQ(play({}), play({At(MatchPhase::LineUp, 0), At(MatchPhase::Generating, 0), At(MatchPhase::Break, 1),
                              At(MatchPhase::Playing, 2)}));
}

TEST(Match, RestoredPlayJoinsWhereTheClockHasIt) {
    LocalGame game;
    AutoMatch before, after;
    OrderBotMatch(game);
    PlayMatch(game, before, At(MatchPhase::Playing, 1));
    game.Advance(20);
    game.Restart();
    RestoreMatch(game);
    PlayMatch(game, after, At(MatchPhase::Playing, 1));
    EXPECT_EQ(after.rewoundTo, 19);
    EXPECT_FALSE(after.Pause());
}

TEST(Match, ATechnicalWinEndsItInAnyPhase) {
    for (const std::string request : {"start_match", "start_pvp_time", "ready_to_view_pvp_time", "end_view_pvp_time"}) {
        LocalGame game;
        const int64_t money = Money();
        game.Faults().Set("tech-win=" + request);
        const LastMatchInfo& info = PlayBotMatch(game);
        EXPECT_EQ(info.ResultType, MatchResultType::TechWin) << request;
        EXPECT_EQ(info.Result, PlayerMatchResult::Victory);
        EXPECT_GT(Money(), money);
        EXPECT_EQ(Money(), game.Club().profile().detailed_profile().club_info().money());
        EXPECT_THAT(Game::State().ReplayController().Replays(), IsEmpty());
        EXPECT_THAT(game.problems, IsEmpty());
    }
}

TEST(Match, TheNewcomerWinsAfterALevelHalf) {
    LocalGame game({.tutorial = true});
    AutoMatch user;
    TheMatch().CreateMatch(0, MatchType::PvPLeague);
    PlayMatch(game, user);
    EXPECT_EQ(user.times.at(0)->Stats.Scores.Home, user.times[0]->Stats.Scores.Guest);
    EXPECT_EQ(TheMatch().LastMatchInfo()->Result, PlayerMatchResult::Victory);
    EXPECT_TRUE(TheMatch().LastMatchInfo()->SponsorPack);
    EXPECT_THAT(Game::State().ReplayController().Replays(), IsEmpty());
}

TEST(Replays, ShowTheMatchAsItWasWhateverBecameOfTheSquad) {
    LocalGame game;
    AutoMatch live, again;
    live.changesAtBreak = true;
    OrderBotMatch(game);
    PlayMatch(game, live);
    game.Restart();
    for (const PlayerPtr& player : Game::State().Team().OwnList())
        player->SetInjury(vamra::HEAVY, Player::Validation::NotNeeded);

    ReplayController& store = Game::State().ReplayController();
    const ReplayInfo info = store.Replays().at(0);
    EXPECT_EQ(info.PlayerScore, live.times.back()->Stats.Scores.Home);
    EXPECT_EQ(info.OpponentScore, live.times.back()->Stats.Scores.Guest);
    EXPECT_EQ(info.PlayerPenaltyScore, -1);

    const std::string club = game.Club().SerializeAsString();
    TheMatch().LoadReplay(store.LoadReplayById(info.Id));
    EXPECT_EQ(TheMatch().CurrentMatchId(), -1);
    PlayMatch(game, again);
    EXPECT_EQ(again.Digest(), live.Digest());
    EXPECT_EQ(game.Club().SerializeAsString(), club);
    EXPECT_THAT(game.problems, IsEmpty());
}

TEST(Replays, TheFileHasItsFixedLayoutAndNoCutOneIsRead) {
    MatchForReplay replay;
    replay.MatchType = MatchType::PvEWorldTour;
    replay.InjuryCoef = 1.5f;
    TimeForReplay& time = replay.AllTimes.emplace_back();
    time.Seed = -2;
    time.PlayerTeam.set_name(std::string(200, 'x'));
    time.OpponentTeam.mutable_tshirt()->set_ternary_color(7);
    time.OpponentTeam.mutable_formation()->mutable_strategy()->set_play_style(700);

    const std::string bytes = replay.Serialize();
    using namespace std::string_literals;
    EXPECT_EQ(bytes.substr(0, 8), "\x12\0\0\0\4\0\0\0"s);
    EXPECT_EQ(bytes.substr(28, 8), "\xfe\xff\xff\xff\xff\xff\xff\xff");
    EXPECT_EQ(bytes.substr(61, 3), "\xc8\x01x");
    EXPECT_EQ(bytes[bytes.size() - 4 - 45 - 8], 7);  // Before the kit's type, an empty lineup and the coefficient.
    EXPECT_EQ(bytes.substr(bytes.size() - 8), "\xbc\2\0\0\0\0\xc0\x3f"s);
    EXPECT_EQ(MatchForReplay::Deserialize(bytes).Serialize(), bytes);
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(MatchForReplay::Deserialize(bytes.substr(0, length)), std::runtime_error);
}

TEST(Replays, TheStoreKeepsTheLastOnesOfThisEngine) {
    LocalGame game({.start = FromUtc({2024, 1, 1})});
    OrderBotMatch(game);
    game.Settle();
    Game::State().Team().PrepareForTime(TimeNumber::FIRST_TIME);
    const std::filesystem::path index = game.Folder() / "Replays/replaysInfo.json";
    ReplaceFile(index, R"({"Replays": [{"Id": 3, "Gene)");
    EXPECT_THAT(ReplayController(game.Folder()).Replays(), IsEmpty());

    ReplaceFile(index, R"({"Replays": [{"Id": 3, "GeneratorVersion": 17}, {"Id": 4, "GeneratorVersion": 18}]})");
    ReplayController store(game.Folder());
    EXPECT_EQ(store.Replays().size(), 1);
    EXPECT_FALSE(store.LoadReplayById(4));
    const int kept = game.Tables().GlobalParams.SaveReplayCount;
    for (int seed = 0; seed <= kept; ++seed) {
        store.AddTimeToReplay({}, TimeNumber::FIRST_TIME, Game::State().Team(), *TheMatch().OpponentTeam(), seed, 1,
                              {});
        store.SaveMatch(engine::TimeRecord({}, nullptr));
    }

    const std::vector<ReplayInfo> listed = ReplayController(game.Folder()).Replays();
    ASSERT_EQ(listed.size(), kept);
    EXPECT_EQ(listed.front().Id, 6);
    EXPECT_EQ(listed.front().ServerTime, 5250082658427387904);
    EXPECT_FALSE(exists(store.PathById(5)));
    EXPECT_EQ(store.LoadReplayById(6)->AllTimes.at(0).Seed, 1);
}

}  // namespace
}  // namespace client
