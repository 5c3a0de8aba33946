#pragma once

#include "engine/ball/StadiumGeometry.h"

#include <array>
#include <vector>

namespace engine {

// Where the ball is in one frame: after each of its three physics steps.
struct BallWaypoint {
    std::array<Coords3d, 3> Points;

    const Coords3d& Point() const { return Points.back(); }  // At the end of the frame.
    void RoundToDigits();
};

using BallTrajectory = std::vector<BallWaypoint>;  // One waypoint for each frame.

// How a ball flies, rolls and bounces. Speeds are metres in one physics step, of which a frame has three.
// Part of the configuration: it knows no particular ball and never changes, so predictions and flights share it.
class BallPhysics {
public:
    double gravity = -0.03;       // Below 0.
    double elasticity = 0.5;      // Of ground, posts and boards: neither 0 nor 1.
    double meshElasticity = 0.1;  // Of the nets.
    double windage = 0.99;        // Below 1.
    double friction = 0.97;       // Below 1.
    StadiumGeometry stadium;

    // Moves speed on to that of the next frame.
    BallWaypoint getNextTrajectoryPoint(const Coords3d& coords, Coords3d& speed) const;
    BallTrajectory calcTrajectory(const Coords3d& startCoords, const Coords3d& startSpeed, int frames) const;
    // The same into a list that has room already.
    void calcTrajectory(Coords3d coords, Coords3d speed, int frames, BallTrajectory& trajectory) const;

    // With which speed a ball arrives after so many frames, when it meets nothing on its way.
    Coords3d getSpeedByAir(const Coords3d& start, const Coords3d& end, int iterations) const;
    Coords3d getSpeedByGround(const Coords& start, const Coords& end, int iterations) const;

    // Predictions. Both leave with the speed of a flight: a predicted ground pass lifts off too.
    // withAdditionalPoints: all three points of each frame, not only the last.
    std::vector<Coords3d> getTrajectoryByAir(const Coords3d& start, const Coords3d& end, int iterations,
                                             bool withAdditionalPoints) const;
    std::vector<Coords3d> getTrajectoryByGround(const Coords3d& start, const Coords3d& end, int iterations) const;

    // Whether test(point, frames from now) holds at the end of any frame of that flight. Predicts no further.
    bool anyOfFlight(const Coords3d& start, const Coords3d& end, int iterations, auto test) const {
        Coords3d point = start, speed = getSpeedByAir(start, end, iterations);
        for (int frame = 1; frame <= iterations; ++frame) {
            point = getNextTrajectoryPoint(point, speed).Point();
            if (test(point, frame)) return true;
        }
        return false;
    }

    static Coords3d getBallSpinBySpeed(const Coords3d& speed);

    bool isRollingOnGround(const Coords3d& coords, const Coords3d& speed) const;
    Coords3d getNextPhysCoords(const Coords3d& coords, const Coords3d& speed, bool rollingOnGround) const;
    // The speed after a step that hit nothing.
    Coords3d getNextSpeed(const Coords3d& speed, bool rollingOnGround) const;
};

}  // namespace engine
