/*
 * Rolls for perks and counts down the frames for which they act. A successful tryActive changes
 * nothing by itself: the caller has to follow it with activate before isActive reports the perk.
 * Update then runs the time down and drops what has expired.
 */
#include "engine/units/PerksMods.h"

#include "engine/core/Random.h"

#include <algorithm>

namespace engine {

namespace {

// One in how many rolls succeeds; 0 for perks that never fire by themselves.
int getOdds(Perk perk, int level) {
    // The odds shorten with the level and stop at 1, which is certain success. SPRINTER goes 9, 7,
    // 5 for levels 1, 2, 3 and TARGET_MAN 13, 9, 5.
    switch (perk) {
        case Perk::SPRINTER:
        case Perk::TERRIBLE_SHOT:
            return std::max(11 - 2 * level, 1);
        case Perk::INTERCEPTOR_MASTER:
        case Perk::PLAYMAKER:
            return std::max(9 - 2 * level, 1);
        case Perk::TARGET_MAN:
            return std::max(17 - 4 * level, 1);
        default:
            return 0;
    }
}

auto findPerk(auto& activePerks, Perk perk) {
    return std::find_if(activePerks.begin(), activePerks.end(),
                        [&](const auto& active) { return active.First == perk; });
}

}  // namespace

bool PerksMods::isActive(Perk perk) const { return findPerk(_activePerks, perk) != _activePerks.end(); }

bool PerksMods::tryActive(Perk perk) {
    if (!Contains(perk) || isActive(perk)) return false;
    const int odds = getOdds(perk, _footballer.getPerkLevel(perk));
    return odds > 0 && _random.Next(odds) == 0;
}

void PerksMods::activate(Perk perk, int time) { _activePerks.push_back({perk, time}); }

void PerksMods::deactivate(Perk perk) {
    // Takes away the first entry only, so a perk activated twice remains active through the other.
    const auto active = findPerk(_activePerks, perk);
    if (active != _activePerks.end()) _activePerks.erase(active);
}

void PerksMods::Update() {
    for (auto& active : _activePerks) --active.Second;
    // A perk activated for 1 frame is gone after the next Update.
    std::erase_if(_activePerks, [](const auto& active) { return active.Second < 1; });
}

}  // namespace engine
