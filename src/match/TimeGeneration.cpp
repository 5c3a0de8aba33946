#include "match/TimeGeneration.h"

#include "base/Background.h"
#include "engine/config/EngineTexts.h"
#include "engine/core/Generator.h"

#include <optional>
#include <unordered_map>

namespace client {

using namespace engine;

namespace {
void ForFootballersOf(Order& order, const auto& visit) {
    for (const auto list : Order::LISTS)
        for (FootballerPtr& footballer : order.*list) visit(footballer);
    for (auto& change : order.SubstitutionsInHalfTime) visit(change.First), visit(change.Second);
}

void ForFootballersOf(Statistics& stats, const auto& visit) {
    for (auto* list : stats.FootballerLists())
        for (FootballerPtr& footballer : *list) visit(footballer);
    for (auto& change : stats.Substitutions) visit(change.First), visit(change.Second);
}

// Events are constant so that candidates and later times can share them; nobody else has seen the new ones yet.
void ForFootballersOf(const AbstractGameEvent& event, const auto& visit) {
    const auto change = [&](const FootballerPtr& footballer) { visit(const_cast<FootballerPtr&>(footballer)); };
    if (const auto* perk = dynamic_cast<const PerkEvent*>(&event)) change(perk->Footballer);
    const auto* game = dynamic_cast<const GameEvent*>(&event);
    if (!game) return;
    if (const auto* params = game->As<FootballerEventParams>()) change(params->Footballer);
    if (const auto* params = game->As<SubstitutionEventParams>()) change(params->Substitute);
    if (const auto* params = game->As<GoalEventParams>()) change(params->Assistant);
}

std::shared_ptr<TimeRecord> Generate(MatchOrder& order, TimeNumber time, const Statistics* before,
                                     TimeGeneration::Wanted wanted, const std::optional<Scores>& scores) {
    using enum TimeGeneration::Wanted;
    if (scores) return MatchEngine().generateTimeWithScores(order, time, *scores, before);
    if (wanted == Balanced) return MatchEngine().generateAutobalancedTime(order, time, before);
    if (wanted == Draw) return MatchEngine().generateTutorialTimeWithDraw(order, time, before);
    return MatchEngine().generateTutorialTimeWithWinner(order, time, wanted == HomeWin, before);
}
}  // namespace

const Generator& MatchEngine() {
    static const std::unique_ptr<Generator> generator = loadGenerator();
    return *generator;
}

// The engine's input with a double for each footballer, and the way back.
class TimeGeneration::Doubles {
public:
    Doubles(const MatchOrder& original, const Statistics* stats) : order(original) {
        const auto replace = [this](FootballerPtr& footballer) { footballer = DoubleOf(footballer); };
        ForFootballersOf(order.OrderHome(), replace);
        ForFootballersOf(order.OrderGuest(), replace);
        if (!stats) return;
        ForFootballersOf(before.emplace(*stats), replace);
        // Of the earlier events the engine reads the scorers, to count on from their goals.
        for (auto& event : before->GameEvents) {
            const auto* goal = event->As<GoalEventParams>();
            if (!goal) continue;
            const auto copy = std::make_shared<GoalEventParams>(*goal);
            replace(copy->Footballer);
            event = std::make_shared<GameEvent>(event->FrameNumber, event->EventType, copy);
        }
    }

    void GiveBack(TimeRecord& record) const {
        const auto restore = [this](FootballerPtr& footballer) {
            if (const auto found = _originals.find(footballer.get()); found != _originals.end())
                footballer = found->second;
        };
        for (const auto& [copy, original] : _originals) original->SetStamina(copy->Stamina());
        for (FootballerPtr& footballer : record.Cast) restore(footballer);
        for (auto& removed : record.RemovedFootballerStamina) restore(removed.first);
        ForFootballersOf(record.Stats, restore);
        for (const auto& event : record.Stats.GameEvents) ForFootballersOf(*event, restore);
        for (const auto& event : record.GameEvents) ForFootballersOf(*event, restore);
        for (const auto& frame : record.Frames) {
            for (const auto& event : frame->GameEvents) ForFootballersOf(*event, restore);
            GiveBack(*frame);
        }
    }

    MatchOrder order;
    std::optional<Statistics> before;

private:
    const FootballerPtr& DoubleOf(const FootballerPtr& original) {
        FootballerPtr& copy = _copies[original.get()];
        if (!copy) {
            copy = std::make_shared<Footballer>(*original);
            _originals[copy.get()] = original;
        }
        return copy;
    }

    const Footballer* OriginalOf(const Footballer* copy) const {
        const auto found = _originals.find(copy);
        return found == _originals.end() ? copy : found->second.get();
    }

    void GiveBack(Frame& frame) const {
        FootballersInfo originals;
        originals.Reserve(frame.FootballersInfo.size());
        for (const auto& [copy, info] : frame.FootballersInfo) originals.Add(OriginalOf(copy), info);
        frame.FootballersInfo = std::move(originals);
        frame.FootballerWithBall = OriginalOf(frame.FootballerWithBall);
        frame.unitFollowedByCamera = OriginalOf(frame.unitFollowedByCamera);
    }

    std::unordered_map<const Footballer*, FootballerPtr> _copies, _originals;
};

TimeGeneration::TimeGeneration(const MatchOrder& order, TimeNumber time, const Statistics* before, Wanted wanted,
                               const std::optional<Scores>& scores)
    : _doubles(std::make_unique<Doubles>(order, before)),
      _result(std::async(std::launch::async, Generate, std::ref(_doubles->order), time,
                         before ? &*_doubles->before : nullptr, wanted, scores)) {}

TimeGeneration::~TimeGeneration() = default;

bool TimeGeneration::IsDone() const { return IsReady(_result); }

std::shared_ptr<TimeRecord> TimeGeneration::Take() {
    const std::shared_ptr<TimeRecord> record = _result.get();
    _doubles->GiveBack(*record);
    return record;
}

}  // namespace client
