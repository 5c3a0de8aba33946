#pragma once

#include "engine/units/Footballer.h"

#include <vector>

namespace engine {

class Random;

// Which perks a footballer has and which of them act at the moment.
class PerksMods {
public:
    PerksMods(const Footballer& footballer, Random& random) : _footballer(footballer), _random(random) {}

    bool Contains(Perk perk) const { return _footballer.ContainsPerk(perk); }
    bool isActive(Perk perk) const;
    // Whether the perk fires now. Draws only for one that he has, that is not active and that can fire at all;
    // activates nothing.
    bool tryActive(Perk perk);
    void activate(Perk perk, int time);  // For so many frames.
    void deactivate(Perk perk);
    void Update();  // Once for each frame.

private:
    const Footballer& _footballer;
    Random& _random;
    std::vector<Pair<Perk, int>> _activePerks;  // With the frames left; one activated twice stands here twice.
};

}  // namespace engine
