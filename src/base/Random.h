#pragma once

#include "base/Namespaces.h"

#include <functional>

namespace base {

// Chance for everything but the match, which has dice of its own. Main thread only.
double RandomUnit();                     // From 0, always below 1.
int RandomInteger(int from, int below);  // `from` where there is nothing between them.
float RandomNumber(float from, float to);

// One of the items, each as often as its weight says: RandomByWeight(spectators, &Spectator::share).
// At least one weight must be above 0.
template <class Items, class Weight>
const auto& RandomByWeight(const Items& items, Weight weight) {
    float total = 0;
    for (const auto& item : items) total += std::invoke(weight, item);
    for (;;) {
        float left = RandomNumber(0, total);
        for (const auto& item : items)
            if (const float own = std::invoke(weight, item); left < own)
                return item;
            else
                left -= own;
    }
}

// For tests: whoever gives the next unit. Returns the former one; an empty one means the usual chance.
using RandomSource = std::function<double()>;
RandomSource SetRandomSource(RandomSource source);

}  // namespace base
