#pragma once

#include "engine/math/Coordinates.h"

namespace engine {

class FootballerOnField;

// One candidate target of a pass: a point, the team-mate who is to receive there, and what tells a good pass.
struct PassPoint {
    // Metres. Beyond them it may fly, and a free ball that rolls bounces first.
    static constexpr double LONGEST_ALONG_GROUND = 22;

    PassPoint() = default;  // Without a receiver, rated 0: there is no pass.
    PassPoint(const Coords& ballCoords, const Coords& passCoords, FootballerOnField& comradeToPass);

    Coords coords;
    FootballerOnField* comradeToPass = nullptr;
    double rating = 0;
    double distance = 0;        // From the ball.
    double distanceToGate = 0;  // From the point to the goal that he attacks.
    double passDistX = 0;       // What the pass gains towards that goal.
    int iterations = 0;         // Frames of flight, matched to his run.
    int groundIterations = 0;   // Frames along the ground, where the ball is 1.2 times as fast.
    int deltaTime = 0;          // Frames by which he comes later than the slowest allowed ball, less one.
    bool passByAir = false;
};

}  // namespace engine
