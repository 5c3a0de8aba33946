/*
 * Moves a ball on through physics steps, three to a frame, and works back from a target to the
 * speed that reaches it. calcTrajectory strings frames together, each starting with the last point
 * and speed of the one before. Within a step the place is found with the old speed, and only then
 * does the speed change. getSpeedByAir and getSpeedByGround invert getNextPhysCoords and
 * getNextSpeed, so these four must change together.
 */
#include "engine/ball/BallPhysics.h"

#include "engine/math/GMath.h"

namespace engine {

namespace {

constexpr int STEPS = 3;  // Of physics in one frame.

// How far a ball gets in so many steps when each is shorter than the last by the same factor.
double distanceFactor(double slowing, double steps) { return (GMath::Pow(slowing, steps) - 1) / (slowing - 1); }

}  // namespace

void BallWaypoint::RoundToDigits() {
    for (Coords3d& point : Points) point.RoundToDigits();
}

BallWaypoint BallPhysics::getNextTrajectoryPoint(const Coords3d& coords, Coords3d& speed) const {
    BallWaypoint waypoint;
    Coords3d current = coords;
    for (Coords3d& point : waypoint.Points) {
        // Settled once for the step, so that the place and the speed follow the same rule.
        const bool rolling = isRollingOnGround(current, speed);
        const Coords3d next = getNextPhysCoords(current, speed, rolling);
        if (StadiumGeometry::isInOpenSpace(next)) {
            point = current = next;
            speed = getNextSpeed(speed, rolling);
        } else {
            point = current = stadium.getNextPointCheckCollision(*this, current, next, speed, rolling);
        }
    }
    return waypoint;
}

BallTrajectory BallPhysics::calcTrajectory(const Coords3d& startCoords, const Coords3d& startSpeed, int frames) const {
    BallTrajectory trajectory;
    calcTrajectory(startCoords, startSpeed, frames, trajectory);
    return trajectory;
}

void BallPhysics::calcTrajectory(Coords3d coords, Coords3d speed, int frames, BallTrajectory& trajectory) const {
    trajectory.clear();
    for (int i = 0; i < frames; ++i) {
        trajectory.push_back(getNextTrajectoryPoint(coords, speed));
        coords = trajectory.back().Point();
    }
}

bool BallPhysics::isRollingOnGround(const Coords3d& coords, const Coords3d& speed) const {
    // A low ball that rises or falls no faster than one step of gravity adds is kept down, so
    // small bounces die out. With gravity at -0.03, a ball kicked up at 0.2 lifts off at once.
    return GMath::Less(GMath::Abs(coords.Z), 0.15) && GMath::LessOrEqual(GMath::Abs(speed.Z), GMath::Abs(gravity));
}

Coords3d BallPhysics::getNextPhysCoords(const Coords3d& coords, const Coords3d& speed, bool rollingOnGround) const {
    double z = rollingOnGround ? 0 : coords.Z + speed.Z + gravity * 0.5;
    if (GMath::Compare(z, 0)) z = 0;
    return {coords.X + speed.X, coords.Y + speed.Y, z};
}

Coords3d BallPhysics::getNextSpeed(const Coords3d& speed, bool rollingOnGround) const {
    if (rollingOnGround) return {speed.X * friction, speed.Y * friction, 0};
    // Windage slows only the way over the ground. The height formulas in getSpeedByAir and in Ball
    // rely on that.
    return {speed.X * windage, speed.Y * windage, speed.Z + gravity};
}

Coords3d BallPhysics::getSpeedByAir(const Coords3d& start, const Coords3d& end, int iterations) const {
    const double steps = STEPS * iterations;
    const double factor = distanceFactor(windage, steps);
    const double rise = (end.Z - start.Z) / steps;
    // Example: ten frames at equal height are 30 steps, and 0.03 * 30 / 2 = 0.45 upwards brings
    // the ball back to that height at the last one. iterations must be at least 1, since 0 makes
    // both divisors 0.
    return {(end.X - start.X) / factor, (end.Y - start.Y) / factor,
            iterations < 2 ? rise : rise - gravity * steps * 0.5};
}

Coords3d BallPhysics::getSpeedByGround(const Coords& start, const Coords& end, int iterations) const {
    const double factor = distanceFactor(friction, STEPS * iterations);
    return {(end.X - start.X) / factor, (end.Y - start.Y) / factor, 0};
}

std::vector<Coords3d> BallPhysics::getTrajectoryByAir(const Coords3d& start, const Coords3d& end, int iterations,
                                                      bool withAdditionalPoints) const {
    std::vector<Coords3d> points;
    for (const BallWaypoint& waypoint : calcTrajectory(start, getSpeedByAir(start, end, iterations), iterations))
        if (withAdditionalPoints)
            points.insert(points.end(), waypoint.Points.begin(), waypoint.Points.end());
        else
            points.push_back(waypoint.Point());
    return points;
}

std::vector<Coords3d> BallPhysics::getTrajectoryByGround(const Coords3d& start, const Coords3d& end,
                                                         int iterations) const {
    return getTrajectoryByAir(start, end, iterations, false);
}

// The axis lies flat and square to the way of the ball: a speed of (0.09, 0, 0) gives (0, -4, 0).
// Vertical speed adds nothing.
Coords3d BallPhysics::getBallSpinBySpeed(const Coords3d& speed) { return Coords3d(speed.Y, -speed.X, 0) * (400.0 / 9); }

}  // namespace engine
