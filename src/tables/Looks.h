#pragma once

#include <array>
#include <cstdint>

namespace vamra {
class Kicker;
}

// What a footballer looks like. Server, portrait and figure all go by this, so that he is the same man everywhere.
namespace tables {

enum class HairStyle { Buzz, Quiff, Crop, HighTop, Dreadlocks, Curtains, Bun, Spikes, Bald, Afro, Cornrows, SidePart };
enum class BeardStyle { None, Shadow, Stubble, Short, Goatee, Full };

// All numbers count from 0.
struct Looks {
    static constexpr int SKINS = 8, JAWS = 4, NOSES = 6, EYES = 6, LIPS = 6;
    static constexpr int HAIR_STYLES = 12, HAIR_COLORS = 6, BEARDS = 6;

    int skin = 0;  // From the lightest to the darkest.
    int jaw = 0;   // Square, pointed, round, long.
    int nose = 0, eyes = 0, lips = 0;
    HairStyle hair = HairStyle::Buzz;
    int hairColor = 0;  // Black, dark brown, brown, dark blond, blond, red.
    BeardStyle beard = BeardStyle::None;

    // 0xRRGGBB, as a picture shows them.
    uint32_t SkinRgb() const;
    uint32_t HairRgb() const;
    uint32_t BeardRgb() const;

    // The record's `head_parts`: face, nose, eyes, lips, hair, beard. Each number holds shape and colour.
    std::array<int, 6> HeadParts() const;

    auto operator<=>(const Looks&) const = default;
};

// By his head parts. Where these are missing or don't suit each other and his origin, he gets looks that do, always the
// same.
Looks LooksOf(const vamra::Kicker& kicker);

// One of the looks that men of this vamra::RaceType have.
Looks AnyLooks(int race, uint32_t seed);

}  // namespace tables
