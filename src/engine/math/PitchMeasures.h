#pragma once

// The pitch in metres: from its middle along it (X) and across it (Y), and upwards.
namespace engine {

template <class Number>
struct PitchMeasures {
    static constexpr Number GOAL_LINE = 45, TOUCH_LINE = 30;
    static constexpr Number POST = Number(3.66), CROSSBAR = Number(2.44);
    static constexpr Number PENALTY_SPOT = 34, CENTRE_CIRCLE = Number(9.15);
    static constexpr Number PENALTY_AREA_X = 28.5, PENALTY_AREA_Y = Number(20.16);
    static constexpr Number GOAL_AREA_X = 39.5, GOAL_AREA_Y = Number(9.16);
};
using Pitch = PitchMeasures<double>;

}  // namespace engine
