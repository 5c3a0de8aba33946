/*
 * Generates the times of a match in a coroutine that waits while other code goes on. Run enters
 * Generating and starts it under OrFail; GenerateTime does so for a match being played, while a
 * restore and a replay bring coroutines of their own that await Generate for each time. Generate
 * builds the order from both lineups, the seed and the statistics of the time before, waits for
 * the engine and adds the record. Those inputs have to be complete first, as the same inputs must
 * give the same time again.
 */
#include "app/Game.h"
#include "base/Files.h"
#include "engine/core/MatchOrderBytes.h"
#include "engine/core/TimeRecord.h"
#include "match/Match.h"
#include "match/MatchSurroundings.h"
#include "match/OpponentTeam.h"
#include "match/TacticBalance.h"
#include "match/TimeGeneration.h"
#include "match/TimeResult.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"

// How each time of a match is generated.
namespace client {

using engine::TeamType;
using engine::TimeNumber;

namespace {
void LogStatistics(MatchType type, const char* when, TimeNumber time, const engine::Statistics* stats) {
    const std::string figures =
        stats ? Format(" stat score {0} {1} frames {2} events {3} linjury {4} hinjury {5} ycard {6} rcard {7}",
                       stats->Scores.Home, stats->Scores.Guest, stats->FramesCount, stats->GameEvents.size(),
                       stats->MinorInjuredFootballers.size(), stats->SeriousInjuredFootballers.size(),
                       stats->YellowCardFootballers.size(), stats->RedCardFootballers.size())
              : " stat null";
    Log(LogLevel::Info, "<color=red>" + ToText(type) + when + ToText(time) + figures + "</color>");
}

// Nothing of an earlier match may count: after a restart nobody would know it.
engine::Order OrderOf(BaseTeam& team, TeamType side, const engine::Statistics* before, float injuryCoef) {
    for (const PlayerPtr& player : team.TeamList()) {
        player->SetCurrentPositionOnField(engine::Positions::UNDEFINED);
        // No statistics before means the first time, which starts with full stamina; in a later
        // one it is left as it stands.
        if (!before) player->SetStamina(1);
    }
    std::optional<engine::Order> order = team.GetOrder(side, before);
    if (!order) throw std::runtime_error(team.Name + " has no lineup");
    order->InjuryCoef = injuryCoef;
    return std::move(*order);
}

// For testers, who can look into a strange match with it later: match-lab watch --order.
void SaveMatchOrder(const engine::MatchOrder& order, TimeNumber time) try {
    // One file for each time, whatever the match; the former one gets .old appended, so the last
    // two are kept. The catch belongs to the whole function: a failed save is only logged and
    // generating goes on.
    const std::filesystem::path file = Game::Preferences().Folder() / "MatchOrderSaves" / (ToText(time) + ".order");
    if (exists(file)) rename(file, std::filesystem::path(file.string() + ".old"));
    ReplaceFile(file, writeMatchOrder(order), Outlives::PROCESS);
} catch (const std::exception&) { LogException("saving a match order"); }

// A replay that fails is only given up: whoever loaded it sees that it is gone.
Task OrFail(Match& match, Task work) {
    try {
        // What Generate throws, such as the error for a team without a lineup, comes up through
        // the awaiting coroutines to here.
        co_await std::move(work);
    } catch (const std::exception&) {
        LogException("generating a time");
        match.IsReplayMatch() ? match.ClearAll() : surroundings::ShowFailure();
    }
}
}  // namespace

// A replay is always generated as an ordinary match, and would show another one than the tutorial's.
bool Match::IsMatchNeedReplay() const {
    return (Type() != MatchType::PvPLeague || surroundings::League() != 0) && surroundings::IsTutorialOver();
}

bool Match::IsAutobalancedMatch() const {
    if (IsReplayMatch()) return true;
    const auto top = [](const BaseTeam& team) {
        return team.HalfTimeFormation ? team.GetTop(*team.HalfTimeFormation) : 0;
    };
    const bool inFirstLeague = Type() == MatchType::PvPLeague && surroundings::League() == 0;
    // In league 0 a user's top of 70 against 65 gives false even after the tutorial; at 65 against
    // 65 the tutorial decides.
    if (inFirstLeague && _opponent && top(PlayerTeam()) > top(*_opponent)) return false;
    return surroundings::IsTutorialOver();
}

void Match::Run(Task generating) {
    Enter(MatchPhase::Generating);
    Game::World().tasks.Start(this, OrFail(*this, std::move(generating)));
}

void Match::GenerateTime(TimeNumber time) {
    // Asking twice is harmless: a time that exists isn't generated again, and nothing is started
    // while a generation runs.
    if (!RecordOf(time) && _phase != MatchPhase::Generating) Run(GenerateAndShow(time));
}

Task Match::GenerateAndShow(TimeNumber time) {
    co_await Generate(time, nullptr);
    if (_viewer) _viewer->ProcessFrames(RecordOf(time));
}

// The benches stay as the server has them. Choosing them anew would ask the clock whose injury is over, and a time
// generated once more would be another one.
void Match::GenerateMatchOrder(TimeNumber time, const Bonuses* stored) {
    BaseTeam& home = _opponent->IsGuest() ? static_cast<BaseTeam&>(PlayerTeam()) : *_opponent;
    BaseTeam& guest = _opponent->IsGuest() ? static_cast<BaseTeam&>(*_opponent) : PlayerTeam();
    const engine::Statistics* before = GetPrevStatistic(time);
    Log(LogLevel::Info, Format("_injuryCoef = {0}", _injuryCoef));
    // The seed keeps only its lower 32 bits: 4294967301 becomes 5.
    engine::MatchOrder& order = _matchOrder.emplace(OrderOf(home, TeamType::HOME, before, _injuryCoef),
                                                    OrderOf(guest, TeamType::GUEST, before, _injuryCoef),
                                                    static_cast<int32_t>(_seed), false, engine::MatchType::PLAYOFF);
    if (stored)
        UpdateBalance(order, *stored);
    else
        UpdateBalance(order);
    if (!IsReplayMatch() && IsMatchNeedReplay()) {
        // Read after UpdateBalance, so the recording holds the final bonuses; a replay passes them
        // back as stored instead of having them worked out again.
        const Bonuses bonuses{order.OrderHome().FormationMod, order.OrderGuest().FormationMod,
                              order.OrderHome().TacticBonus, order.OrderGuest().TacticBonus};
        Game::ReplayController().AddTimeToReplay(*_lastMatchInfo, time, PlayerTeam(), *_opponent, _seed, _injuryCoef,
                                                 bonuses);
    }
    if (Game::State().CheatsOn()) SaveMatchOrder(order, time);
}

Task Match::Generate(TimeNumber time, const Bonuses* stored, std::optional<engine::Scores> scores) {
    using enum TimeGeneration::Wanted;
    GenerateMatchOrder(time, stored);
    LogStatistics(Type(), " before generation: time ", time, GetPrevStatistic(time));
    TimeGeneration::Wanted wanted = Balanced;
    if (!IsAutobalancedMatch()) {
        // The first time is to end in a draw, the later ones in a win for the user's side: HomeWin
        // when the opponent is the guest.
        wanted = time == TimeNumber::FIRST_TIME ? Draw : _opponent->IsGuest() ? HomeWin : GuestWin;
        Log(LogLevel::Info, wanted == Draw ? "generate match with draw" : "generate match with player win");
    }

    TimeGeneration generation(*_matchOrder, time, GetPrevStatistic(time), wanted, scores);
    const auto isDone = [&generation] { return generation.IsDone(); };
    // The predicate refers to generation, which lives in this coroutine's frame and so outlasts
    // the wait.
    co_await Until(isDone);

    AddTime(time, generation.Take());
    LogStatistics(Type(), " after generation: time ", time, &CurrentTimeRecord()->Stats);
    // SendRestoredView passes these players on with the result; in a replay the list stays as
    // ClearAll emptied it.
    if (!IsReplayMatch()) _changedPlayers = UpdatePlayersFromStatistics(*this);
}

}  // namespace client
