#pragma once

#include "engine/core/Position.h"
#include "engine/math/Coordinates.h"

#include <array>

namespace engine {

class TeamOnField;

// How far each position moves from its place towards the ball, as a share of the way along and across the pitch.
struct ShiftRatioKeeper {
    Coords ratios[9];

    Coords getShift(Positions position) const;  // (0, 0) for the goalkeeper.
    Coords shift(Positions position, const Coords& place, const Coords& ball) const {
        return place + getShift(position) * (ball - place);
    }
};

// For four bands of the pitch that the ball may be in, and for its centre and flanks.
using ShiftRatioGrid = std::array<ShiftRatioKeeper, 12>;
const ShiftRatioKeeper& getShiftByBall(const ShiftRatioGrid& grid, const TeamOnField& team, const Coords& ball);

extern const ShiftRatioGrid ATTACK_SHIFT_RATIOS;
extern const ShiftRatioGrid DEFENCE_SHIFT_RATIOS;

}  // namespace engine
