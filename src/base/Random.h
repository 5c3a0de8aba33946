#pragma once

#include "base/Namespaces.h"

#include <functional>

namespace base {

// Chance for everything but the match, which has dice of its own. Main thread only.
double RandomUnit();                     // From 0, always below 1.
int RandomInteger(int from, int below);  // `from` where there is nothing between them.
float RandomNumber(float from, float to);

// For tests: whoever gives the next unit. Returns the former one; an empty one means the usual chance.
using RandomSource = std::function<double()>;
RandomSource SetRandomSource(RandomSource source);

}  // namespace base
