#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <utility>

namespace engine {

// One bit for each position; above them the index of a position that a lineup holds more than once, and how often.
// The protocol numbers positions the same way.
enum class Positions : int32_t {
    UNDEFINED = 0,
    GK = 1 << 0,
    LD = 1 << 1,
    CD = 1 << 2,
    RD = 1 << 3,
    LWD = 1 << 4,
    DM = 1 << 5,
    RWD = 1 << 6,
    LM = 1 << 7,
    CM = 1 << 8,
    RM = 1 << 9,
    LW = 1 << 10,
    AM = 1 << 11,
    RW = 1 << 12,
    LF = 1 << 13,
    CF = 1 << 14,
    RF = 1 << 15,
    POSITION_MASK = 0xFFFF,

    FIRST = 1 << 16,
    SECOND = 2 << 16,
    THIRD = 3 << 16,
    NUMBER_MASK = 0xF0000,

    ONE = 1 << 20,
    TWO = 2 << 20,
    THREE = 3 << 20,
    COUNT_MASK = 0xF00000,

    CD_1_2 = CD | FIRST | TWO,
    CD_2_2 = CD | SECOND | TWO,
    CD_1_3 = CD | FIRST | THREE,
    CD_2_3 = CD | SECOND | THREE,
    CD_3_3 = CD | THIRD | THREE,
    DM_1_2 = DM | FIRST | TWO,
    DM_2_2 = DM | SECOND | TWO,
    DM_1_3 = DM | FIRST | THREE,
    DM_2_3 = DM | SECOND | THREE,
    DM_3_3 = DM | THIRD | THREE,
    CM_1_2 = CM | FIRST | TWO,
    CM_2_2 = CM | SECOND | TWO,
    CM_1_3 = CM | FIRST | THREE,
    CM_2_3 = CM | SECOND | THREE,
    CM_3_3 = CM | THIRD | THREE,
    AM_1_2 = AM | FIRST | TWO,
    AM_2_2 = AM | SECOND | TWO,
    AM_1_3 = AM | FIRST | THREE,
    AM_2_3 = AM | SECOND | THREE,
    AM_3_3 = AM | THIRD | THREE,
    CF_1_2 = CF | FIRST | TWO,
    CF_2_2 = CF | SECOND | TWO,
    CF_1_3 = CF | FIRST | THREE,
    CF_2_3 = CF | SECOND | THREE,
    CF_3_3 = CF | THIRD | THREE,
};

// The 41 values that a footballer can take on the pitch, by name.
std::span<const std::pair<std::string_view, Positions>> Names(Positions);

struct Position {
    // Without index and count.
    static constexpr Positions GetPrimaryPosition(Positions position) {
        return Positions(int32_t(position) & int32_t(Positions::POSITION_MASK));
    }
    // 1 to 3 for a position that the lineup holds more than once, else 0.
    static constexpr int GetSecondaryPosition(Positions position) { return int32_t(position) >> 16 & 0xF; }
    static constexpr Positions Generate(Positions position, int index, int count) {
        return Positions(int32_t(position) | index << 16 | count << 20);
    }
};

}  // namespace engine
