#pragma once

#include "engine/math/Coordinates.h"

namespace engine {

class FootballerOnField;

// One candidate target of a pass: a point, the team-mate who is to receive there, and what tells a good pass.
struct PassPoint {
    PassPoint() = default;  // Without a receiver, rated 0: there is no pass.
    PassPoint(const Coords& ballCoords, const Coords& passCoords, FootballerOnField& comradeToPass);
    // With a distance of the caller's own, which everything else is computed from.
    PassPoint(const Coords& ballCoords, const Coords& passCoords, FootballerOnField& comradeToPass, double distance);

    Coords coords;
    FootballerOnField* comradeToPass = nullptr;
    int comradeRunTime = 0;  // Frames that he needs to the point.
    double rating = 0;
    double angle = 0;
    double distance = 0;        // From the ball.
    double distanceToGate = 0;  // From the point to the goal that he attacks.
    double passSpeed = 0;       // Metres in a frame, matched to his run.
    int iterations = 0;         // Frames of flight.
    int groundIterations = 0;   // Frames along the ground, where the ball is 1.2 times as fast.
    bool passByAir = false;
    double passDistX = 0;  // What the pass gains towards the goal.
    int byGroundInterceptors = 0;
    int byAirInterceptors = 0;
    int deltaTime = 0;  // Frames by which he comes later than the slowest allowed ball, less one.

private:
    void initPassPoint(const Coords& ballCoords);
    void calcPassSpeed(const Coords& ballCoords);
    int getDeltaTime(int runTime) const;
};

}  // namespace engine
