#include "app/assets/SceneLoader.h"
#include "base/Files.h"
#include "engine/core/TimeRecord.h"
#include "match/MatchSurroundings.h"
#include "match/replays/MatchForReplay.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Search.h"
#include "playtest/Walk.h"
#include "rig/AutoMatch.h"
#include "ui/cards/lists/PlayersCellsFilter.h"
#include "ui/text/TovikUIText.h"

// Steps for matches that a walk could not come by in a few seconds, and for their replays.
namespace client::playtest {
namespace {

Match& PlayedMatch() { return Game::Match(); }

const ReplayInfo& NewestReplay() {
    const std::vector<ReplayInfo>& replays = Game::ReplayController().Replays();
    if (replays.empty()) throw std::runtime_error("there is no replay");
    return replays.back();
}
std::filesystem::path NewestReplayFile() { return Game::ReplayController().PathById(NewestReplay().Id); }

const Verb levelTieVerb("level-tie", [](Stage& stage, const Line&) {
    const auto isDecided = [] { return PlayedMatch().IsItLastTime(); };
    const auto stops = [&] {
        return isDecided() || PlayedMatch().NextTimeNumber() == engine::TimeNumber::PENALTY_SHOOTOUT;
    };
    stage.Backstage([&] { FindTie(stage.game, 0, stops, std::not_fn(isDecided)); });
});

const Verb levelHalvesVerb("level-halves", [](Stage& stage, const Line&) {
    const auto stops = [] { return PlayedMatch().TimeRecords().size() == 2; };
    const auto goesOn = [] { return !PlayedMatch().IsItLastTime(); };
    stage.Backstage([&] { FindTie(stage.game, 0, stops, goesOn, AtBreak::SUBSTITUTE); });
});

const Verb redCardVerb("red-card", [](Stage& stage, const Line& line) {
    const auto isSentOff = [] {
        return std::ranges::any_of(Game::State().Team().TeamList(), [](const auto& one) {
            return one->RedCards > 0 && FilterData::ContainsPlayerInFilter(*one, FilterType::Defense);
        });
    };
    stage.Backstage([&] {
        FindTie(
            stage.game, static_cast<int>(line.Number(1, 0)), [] { return true; }, isSentOff);
    });
});

// The local server has the user at home in every match.
const Verb asGuestVerb("replay-as-guest", [](Stage&, const Line&) {
    const auto replay = std::make_shared<MatchForReplay>(*Game::ReplayController().LoadReplayById(NewestReplay().Id));
    for (TimeForReplay& time : replay->AllTimes) {
        time.IsGuest = false;
        time.OpponentTeam.set_profile_id(std::abs(time.OpponentTeam.profile_id()));  // A bot is always the guest.
    }
    PlayedMatch().LoadReplay(replay);
    Game::SceneLoader().LoadScene(surroundings::VIEWER_SCENE, false);
});

// The named label begins with the goals of the times so far, as the record's events have them, the user's first.
const Verb showsScoreVerb("shows-score", [](Stage&, const Line& line) {
    const engine::TeamType own = PlayedMatch()
                                     .PlayerTeam()
                                     .GetPlayer(PlayedMatch().PlayerTeam().HalfTimeFormation->PlayersOnField()[0].key())
                                     ->TeamType();
    int user = 0, opponent = 0;
    for (const auto& time : PlayedMatch().TimeRecords())
        for (const engine::GameEventPtr& any : time->GameEvents)
            if (any->EventType == engine::GameEventType::GOAL &&
                time->TimeNumber() != engine::TimeNumber::PENALTY_SHOOTOUT)
                ++(dynamic_cast<const engine::GameEvent&>(*any).As<engine::TeamEventParams>()->InitiatorTeam == own
                       ? user
                       : opponent);
    const std::string shown = Weak(Weak(FindByName(Game::World(), line.Word(1)))->Get<TovikUIText>())->ShownText();
    const std::string wanted = Format("{0} - {1}", user, opponent);
    if (!shown.starts_with(wanted)) throw std::runtime_error(shown + " is shown for " + wanted);
});

// "bytes": its file is cut short. "result": it was listed with another score, as under other data of the engine.
// "size": it is more than the server takes.
const Verb spoilReplayVerb("spoil-replay", [](Stage&, const Line& line) {
    if (line.Word(1) == "size") return ReplaceFile(NewestReplayFile(), std::string(300'000, 'x'));
    if (line.Word(1) == "bytes") return ReplaceFile(NewestReplayFile(), ReadFile(NewestReplayFile()).substr(0, 100));
    const_cast<ReplayInfo&>(NewestReplay()).Course = "of another match with this score";
});

const Verb reportedVerb("reported", [](Stage& stage, const Line& line) {
    const std::filesystem::path reports = stage.game.Folder() / "server" / "reports";
    if (ReadFile(reports / "1.replay") != ReadFile(NewestReplayFile()))
        throw std::runtime_error("the server has other bytes");
    if (ReadFile(reports / "1.txt").find(line.Text(1)) == std::string::npos)
        throw std::runtime_error("the server has other words");
});

}  // namespace
}  // namespace client::playtest
