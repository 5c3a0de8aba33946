#pragma once

#include "engine/core/Position.h"
#include "engine/math/Coordinates.h"

#include <array>

namespace engine {

class TeamOnField;

// How far each position moves from its place towards the ball, as a share of the way along and across the pitch.
struct ShiftRatioKeeper {
    // (LD, LWD), (CD, DM), (RD, RWD), (LM, LW), (CM, AM), (RM, RW), LF, CF, RF
    std::array<Coords, 9> ratios;

    Coords getShift(Positions position) const;  // (0, 0) for the goalkeeper.
};

// By the ball: four bands from the own goal to the enemy's, each with centre, left and right flank.
using ShiftRatioGrid = std::array<std::array<ShiftRatioKeeper, 3>, 4>;
const ShiftRatioKeeper& getShiftByBall(const ShiftRatioGrid& grid, const TeamOnField& team, const Coords& ball);

extern const ShiftRatioGrid ATTACK_SHIFT_RATIOS;
extern const ShiftRatioGrid DEFENCE_SHIFT_RATIOS;

}  // namespace engine
