#pragma once

#include <cstdint>
#include <span>

namespace server {

// Chance that continues where it stood: its state lies in what is saved, or follows from a date and a name.
class Dice {
public:
    explicit Dice(uint64_t& state) : _state(state) {}

    uint64_t Next() {
        uint64_t z = _state += 0x9e3779b97f4a7c15;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        return z ^ (z >> 31);
    }
    double Unit() { return static_cast<double>(Next() >> 11) * 0x1p-53; }  // From 0, always below 1.
    bool Chance(double probability) { return Unit() < probability; }
    int Between(int least, int most) {
        return most <= least ? least : least + static_cast<int>(Unit() * (static_cast<double>(most) - least + 1));
    }
    // The place of one of these weights; -1 when there is nothing to choose from.
    int Pick(std::span<const int> weights);

private:
    uint64_t& _state;
};

// Chance that always falls the same for the same things, such as a bot club's result of a day.
class FixedDice : public Dice {
public:
    template <class... Keys>
    explicit FixedDice(Keys... keys) : Dice(_own) {
        ((_own = Next() ^ static_cast<uint64_t>(keys)), ...);
        Next();
    }
    FixedDice(const FixedDice&) = delete;

private:
    uint64_t _own = 0;
};

}  // namespace server
