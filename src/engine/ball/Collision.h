#pragma once

#include "engine/math/Coordinates.h"

namespace engine {

struct Triangle3d {
    Coords3d point1;
    Coords3d point2;
    Coords3d point3;
};

// What a bounce does to the ball within one physics step.
struct Collision {
    Coords3d point;           // Where the ball touches the obstacle.
    Coords3d reflectedPoint;  // Where it is at the end of the step.
    Coords3d newSpeed;
};

}  // namespace engine
