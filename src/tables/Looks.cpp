/*
 * Decides what a footballer looks like, from his stored head parts or, failing that, from a
 * repeatable draw. `LooksOf` decodes the six numbers and keeps them if they are consistent and fit
 * his origin's lists; otherwise it hashes the parts and his last name into a seed for `AnyLooks`.
 * Both paths end in the same limit on young men's beards. `HeadParts` is the encoding that the
 * decoder reverses, so the two must change together.
 */
#include "tables/Looks.h"

#include <team.pb.h>
#include <algorithm>
#include <optional>
#include <random>
#include <vector>

namespace tables {

namespace {
// Indexed by `Looks::skin`, so it needs `Looks::SKINS` entries; the hair colours below likewise
// need `Looks::HAIR_COLORS`.
constexpr uint32_t SKIN_RGB[] = {0xF3C9AC, 0xECB895, 0xE8BC8E, 0xD9A172, 0xC48A5C, 0xA56B44, 0x8A5738, 0x6D452F};
constexpr uint32_t HAIR_RGB[] = {0x1B1514, 0x33211A, 0x5C3A22, 0x8F6A38, 0xC9A35E, 0x8F4523};
constexpr int DARK_BLOND = 3, BLOND = 4;

// What there is to choose from; what stands twice is twice as likely.
struct Kinship {
    // The lists below are filled by position, and here eyes come before noses, the other way round
    // than in `Looks`.
    std::vector<int> skins, hairColors, eyes, noses, lips;
    std::vector<HairStyle> hairs;
    std::vector<BeardStyle> beards;
};

// The lists are built on the first call and live on, so the reference stays valid. Repeats are
// weights: skins {0, 0, 1} give skin 0 two times in three. Changing a list's length or order
// changes the faces drawn from it.
const Kinship& KinshipOf(int race) {
    using enum HairStyle;
    using enum BeardStyle;
    static const std::vector straight{Buzz, Quiff, Quiff, Crop, Crop, Curtains, Bun, Spikes, Bald, SidePart, SidePart};
    static const std::vector wavy{Buzz, Quiff, Quiff, Crop, Curtains, Bun, Spikes, Bald, Afro, SidePart};
    static const std::vector coiled{Buzz, Buzz, HighTop, HighTop, Dreadlocks, Bald, Afro, Cornrows};
    static const std::vector thick{Buzz, Quiff, Crop, Crop, Curtains, Spikes, SidePart};
    static const std::vector any{None, None, None, Shadow, Shadow, Stubble, Stubble, Short, Short, Goatee, Full};
    static const std::vector sparse{None, None, None, Shadow, Goatee};
    static const Kinship northern{{0, 0, 1}, {1, 2, 2, 3, 3, 4, 4, 5}, {0, 0, 1, 2}, {0, 1, 2}, {0, 1, 2, 3}, straight,
                                  any};
    static const Kinship central{{0, 1, 1}, {0, 1, 1, 2, 2, 3, 4}, {0, 1, 2, 3}, {0, 1, 2, 3}, {0, 1, 2, 3}, straight,
                                 any};
    static const Kinship southern{{1, 3, 3, 4}, {0, 1, 1, 2}, {1, 2, 2, 3}, {0, 1, 3}, {0, 1, 2, 3, 5}, wavy, any};
    static const Kinship african{{5, 6, 7}, {0, 0, 0, 0, 1}, {3, 4, 4}, {4, 5}, {3, 4, 5}, coiled, any};
    static const Kinship eastAsian{{2, 2, 3}, {0, 0, 0, 1}, {5}, {2, 4}, {0, 1, 2, 3}, thick, sparse};
    static const Kinship southAsian{{3, 4}, {0, 0, 1}, {3, 5}, {2, 4}, {1, 2, 3, 5}, thick, sparse};
    static const Kinship indian{{4, 5}, {0}, {2, 3, 4}, {0, 3}, {0, 1, 3, 5}, thick, any};
    switch (race) {
        case vamra::CAUCASOID_NORD:
            return northern;
        case vamra::CAUCASOID_CENTRAL:
        case vamra::CAUCASOID_EAST:
            return central;
        case vamra::NEGROID:
            return african;
        case vamra::MONGOLOID:
        case vamra::MONGOLOID_NORTH:
            return eastAsian;
        case vamra::MONGOLOID_SOUTH:
            return southAsian;
        case vamra::INDIC:
            return indian;
        // Any other value, even one that is no known race, lands here, so there is always a list
        // to draw from.
        default:
            return southern;
    }
}

// Checks all but the jaw, which goes with every origin. As the lists hold only valid indexes, this
// also keeps out skins too high for the colour table, which decoding lets through.
bool Suits(const Looks& looks, const Kinship& kin) {
    const auto has = [](const auto& list, auto value) { return std::ranges::count(list, value) > 0; };
    return has(kin.skins, looks.skin) && has(kin.hairColors, looks.hairColor) && has(kin.eyes, looks.eyes) &&
           has(kin.noses, looks.nose) && has(kin.lips, looks.lips) && has(kin.hairs, looks.hair) &&
           has(kin.beards, looks.beard);
}

std::optional<Looks> FromHeadParts(const google::protobuf::RepeatedField<int>& parts) {
    // Stored numbers count from 1, so a 0 or a negative one means a missing part.
    if (parts.size() != 6 || std::ranges::any_of(parts, [](int part) { return part < 1; })) return {};
    // Undoes `HeadParts`: a face of 10 becomes 9, which is skin 2 and jaw 1. A hair of 42 becomes
    // 41, which is colour 3 and style 5.
    const int face = parts[0] - 1, hair = parts[4] - 1, beard = parts[5] - 1;
    const Looks looks{face / Looks::JAWS,
                      face % Looks::JAWS,
                      parts[1] - 1,
                      parts[2] - 1,
                      parts[3] - 1,
                      static_cast<HairStyle>(hair % Looks::HAIR_STYLES),
                      hair / Looks::HAIR_STYLES,
                      static_cast<BeardStyle>(beard / Looks::JAWS % Looks::BEARDS)};
    // The beard's number repeats the jaw and the hair colour, but only its style was taken from
    // it. Encoding the looks again shows whether the rest agrees.
    if (looks.hairColor >= Looks::HAIR_COLORS || looks.HeadParts().back() != parts[5]) return {};  // Another's beard.
    return looks;
}

Looks GrownUpLooksOf(const vamra::Kicker& kicker) {
    if (const auto looks = FromHeadParts(kicker.head_parts()); looks && Suits(*looks, KinshipOf(kicker.race())))
        return *looks;
    uint32_t seed = 0;  // Not from his id: that changes when he is bought.
    for (const int part : kicker.head_parts()) seed = seed * 31 + static_cast<uint32_t>(part);
    // The cast keeps letters beyond ASCII from depending on whether `char` is signed, which would
    // give him another face on another platform. Overflow just wraps, as the type is unsigned.
    for (const char letter : kicker.last_name_en()) seed = seed * 31 + static_cast<unsigned char>(letter);
    return AnyLooks(kicker.race(), seed);
}
}  // namespace

uint32_t Looks::SkinRgb() const { return SKIN_RGB[skin]; }
uint32_t Looks::HairRgb() const { return HAIR_RGB[hairColor]; }
// Only the shown shade is darker; `HeadParts` still encodes the beard with the hair's own colour.
uint32_t Looks::BeardRgb() const { return HAIR_RGB[hairColor == BLOND ? DARK_BLOND : hairColor]; }

std::array<int, 6> Looks::HeadParts() const {
    // Each sum packs its values like digits, with the jaw lowest. Beard 2 with hair colour 3 and
    // jaw 1 is (3 * 6 + 2) * 4 + 1 + 1 = 82.
    return {skin * JAWS + jaw + 1,
            nose + 1,
            eyes + 1,
            lips + 1,
            hairColor * HAIR_STYLES + static_cast<int>(hair) + 1,
            (hairColor * BEARDS + static_cast<int>(beard)) * JAWS + jaw + 1};
}

Looks LooksOf(const vamra::Kicker& kicker) {
    constexpr int FIRST_BEARD = 21;
    Looks looks = GrownUpLooksOf(kicker);
    // Relies on the order of `BeardStyle`: anything fuller than a shadow is cut down to it, and no
    // beard stays none. At 20 he is limited, at 21 no longer; an age of 0 sets no limit.
    if (kicker.age() > 0 && kicker.age() < FIRST_BEARD) looks.beard = std::min(looks.beard, BeardStyle::Shadow);
    return looks;
}

Looks AnyLooks(int race, uint32_t seed) {
    const Kinship& kin = KinshipOf(race);
    // The multiplication spreads neighbouring seeds, whose first draws would otherwise lie close
    // together.
    std::minstd_rand dice(seed * 2654435761u);
    // A plain remainder instead of a standard distribution, whose results may differ between
    // libraries.
    const auto any = [&dice](const auto& list) { return list[dice() / 256 % list.size()]; };
    // Braces evaluate from left to right, so the order of draws is fixed. Moving, adding or
    // dropping one gives other looks for the same seed.
    Looks looks{any(kin.skins), any(std::array{0, 1, 2, 3}), any(kin.noses), any(kin.eyes), any(kin.lips),
                any(kin.hairs), any(kin.hairColors),         any(kin.beards)};
    // A bald head without a beard looks unfinished.
    if (looks.hair == HairStyle::Bald) looks.beard = std::max(looks.beard, BeardStyle::Stubble);
    return looks;
}

}  // namespace tables
