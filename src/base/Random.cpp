#include "base/Random.h"

#include <algorithm>
#include <cstdint>
#include <random>
#include <utility>

namespace base {

namespace {
RandomSource currentSource;
}

double RandomUnit() {
    if (currentSource) return currentSource();
    static std::mt19937_64 generator(std::random_device{}());
    return static_cast<double>(generator() >> 11) * 0x1p-53;
}
int RandomInteger(int from, int below) {
    if (below <= from) return from;
    const auto steps = static_cast<int64_t>(below) - from;
    return static_cast<int>(from +
                            std::min(static_cast<int64_t>(RandomUnit() * static_cast<double>(steps)), steps - 1));
}
float RandomNumber(float from, float to) { return from + static_cast<float>(RandomUnit()) * (to - from); }

RandomSource SetRandomSource(RandomSource source) { return std::exchange(currentSource, std::move(source)); }

}  // namespace base
