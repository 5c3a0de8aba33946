#pragma once

#include "engine/formula/Formula.h"
#include "engine/scripts/Conditions.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

class Random;
struct Mult;

// A node of the tree that decides which script plays each set piece and stoppage.
// Shared by all matches, so never changed after loading.
struct Trigger {
    static constexpr size_t MAX_CHILDREN = 64;

    // The trigger that follows when this one's script has ended; null: open play resumes.
    // With two or more children one random number is always drawn, with fewer none ever.
    const Trigger* getNextTrigger(TimeGenerator& generator, Random& random) const;

    std::string name;
    const Mult* mult = nullptr;  // Null: passes on to the next trigger at once.
    Formula weight;              // Among the children of its parent.
    int priority = 1;            // A running trigger gives way to an equal or higher one.
    Conditions conditions;
    std::vector<Trigger> childTriggers;
    const Trigger* nextTrigger = nullptr;  // Only without children.
};

// The triggers that the engine itself starts. None is null in a loaded configuration.
struct CommonTriggers {
    const Trigger* shotTrigger = nullptr;
    const Trigger* shotTerribleTrigger = nullptr;
    const Trigger* crossTrigger = nullptr;
    const Trigger* celebrationTrigger = nullptr;
    const Trigger* goalkeeperThrowInTrigger = nullptr;
    const Trigger* outTrigger = nullptr;
    const Trigger* tacklingTrigger = nullptr;
    const Trigger* tacklingFromBehindTrigger = nullptr;
    const Trigger* interceptTrigger = nullptr;
    const Trigger* goalKickTrigger = nullptr;
    const Trigger* cornerTrigger = nullptr;
    const Trigger* startTrigger = nullptr;
    const Trigger* endTimeTrigger = nullptr;
    const Trigger* oneOnOneTrigger = nullptr;
    const Trigger* struggleTrigger = nullptr;
    const Trigger* penaltyShootoutStartTrigger = nullptr;
    const Trigger* penaltyShootoutTrigger = nullptr;
    const Trigger* penaltyShootoutEndTrigger = nullptr;
};

// Top-level triggers by name. Triggers point at each other, so the map is moved, never copied.
using TriggersDict = std::map<std::string, Trigger, std::less<>>;

}  // namespace engine
