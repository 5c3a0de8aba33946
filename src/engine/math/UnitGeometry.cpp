/*
 * Finds who stands nearest to a point, when moving footballers and balls meet, and how fast a shot
 * leaves the foot. Paths hold one point per frame, so an index into a path is also a time in
 * frames. calcDistanceToCompare gives squared distances, fit for comparing with each other but not
 * for use as metres. Nothing is stored here: footballers, teams and the ball are read as they
 * stand at the call.
 */
#include "engine/math/UnitGeometry.h"

#include "engine/ball/Ball.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/TeamOnField.h"
#include "engine/units/FootballerOnField.h"

namespace engine::Geometry {

FootballerOnField* getNearestFootballerTo(const FootballerList& footballers, const Coords& coords, bool excludeScripted,
                                          bool excludeSlowpokes, const FootballerOnField* excludeFootballer) {
    FootballerOnField* nearest = nullptr;
    double nearestDistance = NEVER;
    for (FootballerOnField* footballer : footballers) {
        if (footballer == excludeFootballer || (excludeScripted && footballer->isScripted) ||
            (excludeSlowpokes && footballer->SlowpokeCount() > 0))
            continue;
        const double distance = calcDistanceToCompare(coords, footballer->coords);
        if (!GMath::Less(distance, nearestDistance)) continue;
        nearest = footballer;
        nearestDistance = distance;
    }
    return nearest;
}

FootballerList getNearestFootballersTo(const FootballerList& footballers, const Coords& coords, int count) {
    FootballerList nearest;
    // Each round scans the whole list for the nearest man not yet picked. A round that finds
    // nobody ends the search, so a count above the size of the list does no harm.
    while (int(nearest.size()) < count) {
        FootballerOnField* next = nullptr;
        double nextDistance = NEVER;
        for (FootballerOnField* footballer : footballers) {
            const double distance = calcDistanceToCompare(coords, footballer->coords);
            if (!GMath::Less(distance, nextDistance) || nearest.contains(footballer)) continue;
            next = footballer;
            nextDistance = distance;
        }
        if (!next) break;
        nearest.push_back(next);
    }
    return nearest;
}

int getInterceptTime(const UnitTrajectory& trajectory, const FootballerOnField& footballer) {
    const double speed = footballer.getSpeedByRunningType(RunningType::AVERAGE);
    int low = 0, high = int(trajectory.size()) - 1;
    // Binary search over frames, which relies on a point staying reachable once it is. With 9
    // points the first try is frame 4; if he is late there, the search goes on in 5 to 8, and if
    // he is late everywhere, low ends at 9.
    while (low <= high) {
        const int middle = (low + high) / 2;
        // SlowpokeCount moves the point back along the path while the time allowed stays the same;
        // Max keeps the index from falling below 0.
        const Coords& point = trajectory[GMath::Max(middle - footballer.SlowpokeCount(), 0)].Coords;
        if (!footballer.isInTime(point, speed, middle))
            low = middle + 1;
        else
            high = middle - 1;
    }
    return low;
}

UnitTrajectory getTrajectoryWithFixedSpeed(const Coords& coords, const Coords& waypoint, double speed) {
    const double distance = calcDistance(coords, waypoint);
    constexpr double MAX_FRAMES = 2000;  // No time is longer, however slow a script makes him.
    const int steps = GMath::Ceil(speed > 0 ? std::min(distance / speed, MAX_FRAMES) : MAX_FRAMES);
    // The steps are stretched evenly so that the last one lands on the waypoint: 10 m at speed 3
    // takes 4 steps of 2.5 m. The path then has 5 points, as the start is one too.
    const Coords step = vectorNormalize(waypoint - coords) * distance / steps;
    UnitTrajectory trajectory;
    trajectory.reserve(steps + 1);
    trajectory.push_back({coords, step});
    for (int i = 0; i < steps; ++i) trajectory.push_back({trajectory.back().Coords + step, step});
    return trajectory;
}

Coords3d getCrossCoordsWithUnit(Unit& unit, double speed, double ballSpeed, const Coords& ballCoords) {
    if (unit.isStands()) return Coords3d(unit.coords);
    const double time = getInterceptTime(unit.coords, unit.Waypoint(), speed, ballCoords, ballSpeed);
    if (GMath::Compare(time, 0)) return Coords3d(unit.coords);
    const UnitTrajectory& path = unit.calcTrajectory(unit.Waypoint(), speed);
    // Below 0 the ball never catches up with him.
    if (time < 0 || GMath::LessOrEqual(double(path.size()) - 1, time)) return Coords3d(unit.Waypoint());
    // Rounded up to a whole frame: 3.2 gives point 4. The check before keeps this index within the
    // path.
    return Coords3d(path[GMath::Ceil(time)].Coords);
}

std::optional<BallPassing> getBallPassing(const FootballerOnField& footballer, const Ball& ball) {
    const BallTrajectory& path = ball.Trajectory();
    const int first = GMath::Min(ball.CurrentPointNumber(), int(path.size()) - 1);
    const auto placeAt = [&](int frame) { return path[first + frame].Point().Coords2d(); };
    const Gates& goal = footballer.team.Gates();
    if (first < 0 || isCoordsOutOfField(placeAt(0)) ||
        GMath::Less(getDistanceToGates(placeAt(0), goal), getDistanceToGates(footballer.coords, goal)))
        return std::nullopt;

    BallPassing passing;
    // Stops at the first segment that brings the ball no nearer, so a later approach is not seen.
    // With squared distances 9, 4 and 6 the place is on the second segment and frames is 2, the
    // end of that segment.
    for (double nearest = NEVER; first + passing.frames < int(path.size()) - 1; ++passing.frames) {
        const Coords place =
            getPointOnSegmentNearestToThis(placeAt(passing.frames), placeAt(passing.frames + 1), footballer.coords);
        const double distance = calcDistanceToCompare(place, footballer.coords);
        if (!GMath::Less(distance, nearest)) break;
        nearest = distance;
        passing.coords = place;
    }
    return passing;
}

double getShotSpeed(const FootballerOnField& footballer, bool isTerrible) {
    // From 70 m on harder, up to the last factor at 97 m.
    constexpr double SPEED = 4.5, MAX_FACTOR = 1.65, TERRIBLE_FACTOR = 1.3;
    const double distance = getDistanceToGates(footballer.coords, footballer.team.enemyTeam->Gates());
    // At 80 m the factor is about 1.24 and the speed about 5.57, or 7.25 for a terrible shot.
    const double factor = clamp(distance * (MAX_FACTOR - 1) / 27 + -0.6870370370370371, 1, MAX_FACTOR);
    return isTerrible ? factor * SPEED * TERRIBLE_FACTOR : factor * SPEED;
}

}  // namespace engine::Geometry
