/*
 * Plays whole matches of a client against a local server, from ordering an opponent to the reward
 * and the stored replay, and interrupts them with restarts, lost connections, silent servers and
 * forfeits. PlayMatch drives the phases with an AutoMatch as the viewer and can stop at a given
 * condition; the tests then disturb the game and play on. What counts is that digests, money and
 * squad agree afterwards between client, server and replay. The match is reached through the
 * global Game, so the tests create a LocalGame first.
 */
#include "app/connection/ServerCmdHolder.h"
#include "base/Files.h"
#include "engine/core/Generator.h"
#include "engine/core/MatchOrderBytes.h"
#include "match/OpponentTeam.h"
#include "match/TimeGeneration.h"
#include "match/replays/MatchForReplay.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "rig/AutoMatch.h"
#include "rig/LocalGame.h"
#include "server/matches/Bots.h"
#include "server/squad/Squad.h"
#include "tests/app/TestWindows.h"

#include <gmock/gmock.h>

using engine::TimeNumber;
using testing::ElementsAre;
using testing::IsEmpty;

namespace client {
namespace {

Match& TheMatch() { return Game::Match(); }
int64_t Money() { return Game::State().GetResourceCount(vamra::MONEY); }

// Makes a condition for PlayMatch to stop at. It captures by value, so it stays valid after this
// call returns, and it also counts the generated times, as a phase such as Playing comes round
// again in each time.
auto At(MatchPhase phase, size_t times) {
    return [=] { return TheMatch().Phase() == phase && TheMatch().TimeRecords().size() == times; };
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
    // This window is taken out whether or not it came, so the rest can be compared as a fixed
    // sequence.
    std::erase(windows.asked, LeagueChangeWindow);
    EXPECT_THAT(windows.asked,
                ElementsAre(MatchStatisticWindow, TeamBuilder, MatchStatisticWindow, MatchRewardsWindow));
    EXPECT_EQ(info.ResultType, MatchResultType::Standard);
    EXPECT_EQ(TheMatch().Type(), MatchType::None);

    const vamra::DetailedProfile& onServer = game.Club().profile().detailed_profile();
    EXPECT_GT(Money(), money);
    EXPECT_EQ(Money(), onServer.club_info().money());
    // The club starts without wins, so the count has to equal the truth value: 1 after a victory,
    // 0 after a draw or a defeat.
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
    // The statistics are closed while the server's answer is still on its way: no window may be
    // asked for now, and the reward follows once Settle lets the answer in.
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
    // Being tired shows that the result of the copies was carried back to the real footballer. The
    // next checks ask that frames and events point to the real ones as well: a Player is expected,
    // not a plain engine footballer.
    EXPECT_LT(stamina, 1);
    EXPECT_TRUE(beside.Frames.front()->FootballersInfo.Find(runner.get()));
    for (const engine::GameEventPtr& event : beside.GameEvents) {
        const auto* played = dynamic_cast<const engine::GameEvent*>(event.get());
        const auto* params = played ? played->As<engine::FootballerEventParams>() : nullptr;
        EXPECT_TRUE(!params || !params->Footballer || dynamic_cast<Player*>(params->Footballer.get()));
    }

    // Order and dump must give the same time, so the dump has to hold all that generation depends
    // on.
    engine::MatchOrder dumped = engine::readMatchOrder(engine::writeMatchOrder(order));
    for (engine::MatchOrder* input : {&order, &dumped}) {
        const Match::TimeRecordPtr direct =
            MatchEngine().generateAutobalancedTime(*input, TimeNumber::FIRST_TIME, nullptr);
        EXPECT_EQ(DigestOf({&direct, 1}), user.Digest());
    }
    // A first time rests him fully before it starts, so a second run of the same time takes the
    // same stamina from him instead of adding to the loss.
    EXPECT_EQ(runner->Stamina(), stamina);
}

// The journey tool does so after every step and with real processes; here are the four ways back in.
TEST(Match, IsTheSameMatchAfterARestart) {
    const auto play = [](const std::vector<std::function<bool()>>& cuts) {
        LocalGame game;
        OrderBotMatch(game);
        // Each cut plays up to its condition with a fresh viewer, then restarts server and client
        // and goes on from what was saved. changesAtBreak has to be set for each viewer, or the
        // matches compared would not get the same changes.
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
        return std::tuple(user.Digest(), Money(), Game::ReplayController().Replays().size());
    };
    // The uncut match is compared with one that is cut four times: in the lineup, while
    // generating, at the break and during the second time.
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
    // 20 seconds have passed, and the new viewer joins at 19 instead of starting over. He is not
    // held, as the time was already running.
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
        EXPECT_THAT(Game::ReplayController().Replays(), IsEmpty());
        EXPECT_THAT(game.problems, IsEmpty());
    }
}

TEST(Match, ATechnicalWinIsShownAgainInTheSceneThatWasLoading) {
    LocalGame game;
    AutoMatch user;
    game.Faults().Set("tech-win=start_pvp_time");
    OrderBotMatch(game);
    game.Settle();
    TheMatch().StartPvPTime();
    game.Settle();
    // The recorder starts only here, so the first announcement is not in its list. What it sees is
    // the repeat for the viewer's scene.
    TestWindows windows;
    TheMatch().OnViewerReadyToGenerate(user);
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::MatchRewardsWindow));
    PlayMatch(game, user);
    EXPECT_TRUE(game.RunUntil([&] { return game.Scene() == "Main"; }));
}

TEST(Match, OneThatIsLeftForTooLongIsLostUnlessItsResultWasReported) {
    for (const size_t times : {1, 2}) {
        LocalGame game;
        AutoMatch user;
        const int64_t money = Money();
        OrderBotMatch(game);
        PlayMatch(game, user, At(MatchPhase::Playing, times));
        // A patience of 60 seconds and an absence of 61 put the match just over the limit. With
        // one time generated it is lost and no money comes; with two, the result has reached the
        // server and the reward is paid after the restore.
        game.Change([](server::Request& request) {
            request.club.mutable_matches()->mutable_running()->set_patience_seconds(60);
        });
        game.LogOut();
        game.Advance(61);
        game.LogIn();
        ASSERT_EQ(RestoreMatch(game), times == 2) << "a decided one waits with its reward";
        if (times == 2) PlayMatch(game);
        EXPECT_EQ(Money() > money, times == 2);
    }
}

TEST(Match, AfterAForfeitTheSquadIsAsTheServerHasIt) {
    LocalGame game;
    AutoMatch user;
    OrderBotMatch(game);
    PlayMatch(game, user, At(MatchPhase::Playing, 1));
    const PlayerPtr unhurt = Game::State().Team().TeamList().back();
    unhurt->SetInjury(vamra::HEAVY, Player::Validation::Required);  // As by a time that is never reported.
    unhurt->SetDisqualificationFlag(vamra::PVP_LEAGUE);
    game.Change(
        [](server::Request& request) { request.club.mutable_matches()->mutable_running()->set_patience_seconds(60); });
    // The client stays logged in and learns of the forfeit by itself. Injury and ban existed only
    // on its side, so both must vanish when the server's squad is taken over.
    game.Advance(61);
    EXPECT_EQ(TheMatch().LastMatchInfo()->ResultType, MatchResultType::TechLoss);
    EXPECT_FALSE(unhurt->IsInjured());
    EXPECT_EQ(unhurt->Kicker().disqual(), 0);
}

TEST(Match, NewsThatNeverComeEndAtAPopup) {
    for (const MatchPhase phase : {MatchPhase::AwaitingOpponent, MatchPhase::AwaitingView, MatchPhase::AwaitingBreak}) {
        LocalGame game;
        TestWindows windows;
        AutoMatch user;
        OrderBotMatch(game);
        game.Settle();
        TheMatch().OnViewerReadyToGenerate(user);
        // The request whose answer each phase waits for. The server is made silent for just that
        // one, named by its command text.
        const ServerCmd request = phase == MatchPhase::AwaitingOpponent ? ServerCmd::StartPvpTime
                                  : phase == MatchPhase::AwaitingView   ? ServerCmd::ReadyToViewPvpTime
                                                                        : ServerCmd::EndViewPvpTime;
        game.Faults().Set("silent=" + ServerCmdHolder::GetCmdData(request)->Cmd);
        PlayMatch(game, user,
                  [&] { return TheMatch().Phase() == phase && Game::ServerEventSystem().IsLocked(request); });
        game.Advance(2 * LocalGame::MINUTE);
        EXPECT_EQ(windows.PopupKey(), "") << "the other side has until the deadline";
        game.Advance(2 * LocalGame::MINUTE);
        EXPECT_EQ(windows.PopupKey(), "something_goes_wrong");
    }
}

TEST(Match, OneThatNoViewerShowsStartsTheGameAnew) {
    LocalGame game;
    AutoMatch user;
    OrderBotMatch(game);
    PlayMatch(game, user, At(MatchPhase::Playing, 1));
    game.Restart();
    RestoreMatch(game);
    TestWindows windows;
    game.Advance(LocalGame::MINUTE);
    EXPECT_TRUE(game.RunUntil([&] { return windows.PopupKey() == "something_goes_wrong"; }));
}

// Leaves the game at a level knock-out match with the shoot-out next. The restart lets the client
// load the level set on the server. A decided match also ends the play, but does not pass the last
// condition.
void PlayUpToAShootOut(LocalGame& game) {
    game.Change([](server::Request& request) { request.info.set_manager_level(20); });
    game.Restart();
    const auto isDecided = [] { return TheMatch().IsItLastTime(); };
    const auto stops = [&] { return isDecided() || TheMatch().NextTimeNumber() == TimeNumber::PENALTY_SHOOTOUT; };
    FindTie(game, 0, stops, std::not_fn(isDecided));
}

TEST(Match, ALevelKnockOutMatchGoesToAShootOutWithoutALineup) {
    LocalGame game;
    PlayUpToAShootOut(game);
    // The connection drops after the request that ends the last viewing, so the shoot-out has to
    // start from a restore. The problems this causes are expected and cleared.
    game.Faults().Set("cut-after=end_view_pvp_time");
    TheMatch().OnViewerTimeEnded();
    game.Settle();
    game.problems.clear();
    game.Restart();
    RestoreMatch(game);

    TestWindows windows;
    AutoMatch user, again;
    PlayMatch(game, user, At(MatchPhase::Playing, 4));
    const vamra::PvPTimeResult result = game.Club().matches().running().times(3).report().last_time_result();
    PlayMatch(game, user);
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::MatchStatisticWindow, PrefabNames::MatchRewardsWindow));
    const engine::Scores kicks = dynamic_cast<const engine::PenaltyShootoutRecord&>(*user.times.at(3)).scores;
    // Score and penalties are reported apart: the score is that of the third record, the last
    // before the shoot-out, and the kicks come from the fourth.
    EXPECT_EQ(result.first_team_score().score(), user.times[2]->Stats.Scores.Home);
    EXPECT_EQ(result.first_team_score().penalty(), kicks.Home);
    EXPECT_EQ(result.second_team_score().penalty(), kicks.Guest);
    EXPECT_EQ(TheMatch().LastMatchInfo()->Result == PlayerMatchResult::Victory, kicks.Home > kicks.Guest);

    ReplayController& store = Game::ReplayController();
    EXPECT_EQ(store.Replays().at(0).OpponentPenaltyScore, kicks.Guest);
    TheMatch().LoadReplay(store.LoadReplayById(0));
    PlayMatch(game, again);
    EXPECT_EQ(again.Digest(), user.Digest());
    EXPECT_THAT(game.problems, IsEmpty());
}

// Another manager, whom the local server never offers: he plays at home, and takes his time.
class AwayMatch : public testing::Test {
protected:
    AwayMatch() {
        // Filled inside Change, where the server's tables and club are at hand. The other manager
        // is the first team, thus home, and the own club is the guest.
        game.Change([this](server::Request& request) {
            *restore->mutable_first_team() = server::BotTeam(request.tables, {.id = 77});
            *restore->mutable_second_team() = server::OwnTeam(request);
        });
        restore->set_type(vamra::PVP_LEAGUE);
        state.set_pvp_state(vamra::FIRST_TIME);
        // Commands end here instead of at the server: they are noted and reported as sent. Nothing
        // answers, so a test raises the opponent's events itself through Hear.
        Game::ServerEventSystem().SetSender([this](ServerCmd command, const protocol::Record& data) {
            sent.push_back(command);
            if (command == ServerCmd::ReadyToViewPvpTime) report.CopyFrom(data);
            return true;
        });
    }
    void Hear(ServerCmd event) { Game::ServerEventSystem().Raise(event, std::make_shared<vamra::PvPTimeInfo>()); }

    LocalGame game;
    AutoMatch user;
    std::shared_ptr<vamra::MatchRestore> restore = std::make_shared<vamra::MatchRestore>();
    // Refers into restore, so it has to be declared after it.
    vamra::TimeState& state = *restore->add_time_states();
    std::vector<ServerCmd> sent;
    vamra::PvPTimeView report;
};

TEST_F(AwayMatch, ARestoreSendsWhatIsMissingAndWaitsForTheOpponent) {
    *state.mutable_first_formation() = restore->first_team().formation();
    *state.mutable_second_formation() = restore->second_team().formation();
    state.set_need_send_start_request(true);
    state.set_need_send_view_request(true);
    EXPECT_EQ(TheMatch().RestoreMatch(restore), "Viewer 3D");
    PlayMatch(game, user, At(MatchPhase::AwaitingView, 1));
    // The report of the time is held back until the opponent is ready; only the next event sends
    // it.
    EXPECT_THAT(sent, ElementsAre(ServerCmd::StartPvpTime));

    Hear(ServerCmd::PvpLeagueReadyEvent);
    EXPECT_EQ(report.last_time_result().first_team_score().profile_id(), 77);
    EXPECT_EQ(report.last_time_result().second_team_score().score(), user.times.at(0)->Stats.Scores.Guest);
    EXPECT_EQ(report.last_time_result().second_team_score().penalty(), -1);
    EXPECT_TRUE(user.Pause());
    Hear(ServerCmd::PvpStartViewEvent);
    EXPECT_FALSE(user.Pause());
}

TEST_F(AwayMatch, AnOpponentWithoutAnyLineupEndsAtAPopup) {
    TestWindows windows;
    // Neither the restored team nor the time state has a lineup for him, and his readiness brings
    // none: the event carries an empty PvPTimeInfo.
    restore->mutable_first_team()->clear_formation();
    EXPECT_EQ(TheMatch().RestoreMatch(restore), "Main");
    TheMatch().StartPvPTime();
    TheMatch().OnViewerReadyToGenerate(user);
    Hear(ServerCmd::PvpLeagueReadyEvent);
    EXPECT_EQ(windows.PopupKey(), "something_goes_wrong");
}

TEST(Match, TheNewcomerWinsAfterALevelHalf) {
    // The table is replaced by a single tutorial chain, which makes the match the newcomer's
    // first.
    LocalGame game({.tables = {{"TutorialSteps", R"({"_tutorialChains": [{"Name": "First match"}]})"}}});
    AutoMatch user;
    TheMatch().CreateMatch(0, MatchType::PvPLeague);
    PlayMatch(game, user);
    EXPECT_EQ(user.times.at(0)->Stats.Scores.Home, user.times[0]->Stats.Scores.Guest);
    EXPECT_EQ(TheMatch().LastMatchInfo()->Result, PlayerMatchResult::Victory);
    EXPECT_TRUE(TheMatch().LastMatchInfo()->SponsorPack);
    EXPECT_THAT(Game::ReplayController().Replays(), IsEmpty());
}

TEST(Replays, OutliveADamagedIndexAndAreNotPlayedWhenGarbled) {
    LocalGame game;
    PlayBotMatch(game);
    const std::filesystem::path folder = game.Folder() / "Replays";
    ReplaceFile(folder / "replaysInfo.json", "{");
    EXPECT_EQ(ReplayController(game.Folder()).Replays().size(), 1u);

    const std::string good = ReadFile(folder / "replay_0.replay");
    std::string garbled = good;
    // One flipped bit keeps the length, so the file can be told as garbled only by its content.
    garbled.back() ^= 1;
    ReplaceFile(folder / "replay_0.replay", garbled);
    EXPECT_FALSE(ReplayController(game.Folder()).LoadReplayById(0));

    // With both indexes broken the store lists no replay, yet it must not reuse number 0 and
    // overwrite the file that is there; the new match becomes 1.
    for (const char* index : {"replaysInfo.json", "replaysInfo.json.copy"}) ReplaceFile(folder / index, "{");
    game.Restart();
    PlayBotMatch(game);
    EXPECT_EQ(ReadFile(folder / "replay_0.replay"), garbled);
    EXPECT_TRUE(Game::ReplayController().LoadReplayById(1));
}

TEST(Replays, ShowTheMatchAsItWasWhateverBecameOfTheSquad) {
    LocalGame game;
    AutoMatch live, again;
    live.changesAtBreak = true;
    OrderBotMatch(game);
    PlayMatch(game, live);
    game.Restart();
    // A replay that looked up the current squad instead of its own stored teams could now play
    // differently.
    for (const PlayerPtr& player : Game::State().Team().OwnList())
        player->SetInjury(vamra::HEAVY, Player::Validation::NotNeeded);

    ReplayController& store = Game::ReplayController();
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
    // The s suffix keeps the zero bytes, at which a plain literal would end. Numbers are
    // little-endian: 12 hex is 18, and the seed -2 below is fe followed by seven ff.
    EXPECT_EQ(bytes.substr(0, 8), "\x12\0\0\0\4\0\0\0"s);
    EXPECT_EQ(bytes.substr(28, 8), "\xfe\xff\xff\xff\xff\xff\xff\xff");
    // A length of 200 as a varint: c8 gives 72, 01 adds 128, and the first x of the name follows.
    EXPECT_EQ(bytes.substr(61, 3), "\xc8\x01x");
    EXPECT_EQ(bytes[bytes.size() - 4 - 45 - 8], 7);  // Before the kit's type, an empty lineup and the coefficient.
    // 700 is bc 02, that is 188 + 2 * 256, and the last four bytes are 1.5 as a float.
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
    // One more than the limit is saved, with ids from 5 on. Entry 4 and the new 5 have to go, so
    // the list begins with 6, which was saved with seed 1.
    for (int seed = 0; seed <= kept; ++seed) {
        store.AddTimeToReplay({}, TimeNumber::FIRST_TIME, Game::State().Team(), *TheMatch().OpponentTeam(), seed, 1,
                              {});
        store.SaveMatch(engine::TimeRecord({}, nullptr));
    }

    const std::vector<ReplayInfo> listed = ReplayController(game.Folder()).Replays();
    ASSERT_EQ(listed.size(), kept);
    EXPECT_EQ(listed.front().Id, 6);
    // The start given to the clock above, as 100-nanosecond ticks with bit 62 set on top.
    EXPECT_EQ(listed.front().ServerTime, 5250082658427387904);
    EXPECT_FALSE(exists(store.PathById(5)));
    EXPECT_EQ(store.LoadReplayById(6)->AllTimes.at(0).Seed, 1);
}

}  // namespace
}  // namespace client
