#pragma once

#include <cstdint>

namespace engine {

// The one random stream of a match. The order and number of draws is part of the match, so whoever draws once more or
// once less changes everything that follows. Each operation draws exactly once.
class Random {
public:
    explicit Random(int32_t seed) : _previous(seed), _seed(seed) {}

    // 0 to 0.99995, in steps of one hundred-thousandth.
    double NextDouble();
    double NextDouble(double max) { return NextDouble() * max; }
    // 0 to max - 1; 0 also for a max of 0.
    int Next(int max);
    int Next(int min, int max) { return min + Next(max - min); }
    bool NextBool() { return Next(2) == 0; }

    uint32_t getRandom() { return _previous = randLCG(_previous); }
    static constexpr uint32_t randLCG(uint32_t element) { return (element * 1103515245 + 12345) & M; }
    static constexpr uint32_t getMaxLCG() { return M + 1; }

    int32_t Seed() const { return int32_t(_seed); }

private:
    static constexpr uint32_t M = 0x7DFFFFFF;  // A mask, not a modulus: two bits of every state stay clear.

    uint32_t _previous;
    uint32_t _seed;
};

}  // namespace engine
