#pragma once

#include "engine/core/FixedList.h"
#include "engine/tactics/PassPoint.h"

#include <variant>

namespace engine {

// What a footballer may do with the ball. The choice goes by the ratings.

struct ShotDecision {
    double Rating = 0;
    bool isTerrible = false;  // By his perk for long shots.
};

struct PassDecision {
    engine::PassPoint PassPoint;
    bool Interceptable = true;

    double Rating() const { return PassPoint.rating; }
};

struct DribblingDecision {
    Coords CoordsToDribbling;
    int FramesToDribbling = 0;
    double Rating = 0;
};

struct CrossDecision {
    FootballerList footballers;  // Who may receive it.
};

struct KnockBallDecision {};

using Decision = std::variant<ShotDecision, PassDecision, DribblingDecision, CrossDecision, KnockBallDecision>;

}  // namespace engine
