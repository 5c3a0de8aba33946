/*
 * Decides which trigger follows a finished one: the linked next trigger, an only child if its
 * conditions hold, or a child drawn by weight. Conditions and weights are formulas evaluated
 * against the generator at that moment, and their errors are thrown again with the name of the
 * trigger in front.
 */
#include "engine/scripts/Trigger.h"

#include "engine/core/FixedList.h"
#include "engine/core/Random.h"
#include "engine/math/Coordinates.h"
#include "engine/math/GMath.h"

#include <stdexcept>
#include <utility>

namespace engine {
namespace {

// The message of a faulty formula says nothing of where it stands.
auto evaluated(const Trigger& trigger, auto value) {
    try {
        return value();
    } catch (const std::exception& error) { throw std::runtime_error("Trigger " + trigger.name + ": " + error.what()); }
}

bool conditionsHold(const Trigger& trigger, TimeGenerator& generator) {
    return evaluated(trigger, [&] { return trigger.conditions.computeValue(generator); });
}

}  // namespace

const Trigger* Trigger::getNextTrigger(TimeGenerator& generator, Random& random) const {
    if (childTriggers.empty()) return nextTrigger;
    // The weight of an only child is never evaluated; its conditions alone decide.
    if (childTriggers.size() == 1) return conditionsHold(childTriggers[0], generator) ? &childTriggers[0] : nullptr;

    FixedList<Pair<const Trigger*, double>, MAX_CHILDREN> candidates;
    double sum = 0;
    for (const Trigger& child : childTriggers) {
        if (!conditionsHold(child, generator)) continue;
        // The list has fixed room for MAX_CHILDREN, a limit the parser enforces when loading.
        candidates.push_back({&child, evaluated(child, [&] { return child.weight.calculateNumber(generator); })});
        sum += candidates.back().Second;
    }

    // Drawn even if no child qualified, in which case the loop is skipped and null is returned.
    const double draw = random.NextDouble();
    double reached = 0;
    for (const auto& [child, weight] : candidates) {
        reached += weight / sum;
        // Weights 1 and 3 give the bounds 0.25 and 1, so a draw of 0.1 takes the first child and
        // 0.3 the second. The comparison is strict, so a leading child of weight 0 is not taken
        // even by a draw of 0.
        if (GMath::Greater(reached, draw)) return child;
    }
    return nullptr;
}

}  // namespace engine
