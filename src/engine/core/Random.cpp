/*
 * Scales the integer stream to fractions; the factor 0.99995 keeps even one rounded to 1 below 1.
 */
#include "engine/core/Random.h"

#include "engine/math/GMath.h"

namespace engine {

double Random::NextDouble() { return GMath::Round(getRandom() / double(getMaxLCG()), 5) * 0.99995; }

int Random::Next(int max) { return GMath::Floor(NextDouble() * max); }

}  // namespace engine
