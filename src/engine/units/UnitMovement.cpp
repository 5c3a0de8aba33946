#include "engine/math/Geometry.h"
#include "engine/units/Run.h"

#include <utility>

namespace engine {

namespace {

constexpr double ACCELERATION = 0.3;  // Of the maximum speed, in one frame.

// Of the points where the way to the waypoint leaves the reach of this frame: on the way, or at one of its ends.
Coords putOnWay(const Coords& point, const Coords& coords, const Coords& waypoint, bool decelerate) {
    if (Geometry::isPointInSegment(coords, waypoint, point)) return point;
    if (GMath::Less(Geometry::calcDistanceToCompare(point, coords), Geometry::calcDistanceToCompare(point, waypoint)))
        return coords;
    return decelerate ? waypoint : point;
}

bool isBehind(const Coords& way, const Coords& step) {
    // The product only spares the angle, which is costly, where it is plainly acute.
    return Geometry::vectorDotProduct(step, way) < 0 &&
           GMath::Greater(Geometry::angleBetweenVectors(step, way), GMath::PI * 0.5);
}

// A unit can change its step by so much in any direction: where that takes it, nearest to the way to the waypoint.
Coords getNextCoords(const UnitMovement& now, const Coords& waypoint, double maxSpeed, bool decelerate) {
    const Coords& coords = now.Coords;
    const double change = maxSpeed * ACCELERATION;
    const Coords straightOn = coords + now.Speed;

    const double reach = GMath::Min(change + now.Speed.Length(), maxSpeed);
    if (GMath::Less(Geometry::calcDistanceToCompare(straightOn, waypoint), change * change) &&
        GMath::LessOrEqual(Geometry::calcDistanceToCompare(coords, waypoint), reach * reach))
        return waypoint;

    if (isBehind(waypoint - coords, now.Speed)) return Geometry::setSegmentLength(straightOn, waypoint, change);

    const auto points = Geometry::getIntersectionsLineAndCircle(coords, waypoint, straightOn, change);
    if (points.empty()) {
        const Coords foot = Geometry::perpendicularToLine(coords, waypoint, straightOn);
        return Geometry::getCircleAndLineFromCenterIntersection(straightOn, foot, change);
    }
    if (points.size() == 1) return points[0];

    Coords nearer = putOnWay(points[0], coords, waypoint, decelerate);
    Coords farther = putOnWay(points[1], coords, waypoint, decelerate);
    double nearDistance = Geometry::calcDistance(coords, nearer);
    double farDistance = Geometry::calcDistance(coords, farther);
    if (GMath::Greater(nearDistance, farDistance)) {
        std::swap(nearer, farther);
        std::swap(nearDistance, farDistance);
    }

    double wanted = maxSpeed;
    if (decelerate) {
        const double left = Geometry::calcDistance(coords, waypoint);
        if (GMath::Less(left, maxSpeed))
            wanted = change;
        else if (GMath::Less(left, 2 * maxSpeed))
            wanted = ACCELERATION * 1.5 * maxSpeed;
    }
    if (GMath::Less(wanted, nearDistance)) return nearer;
    if (GMath::Greater(wanted, GMath::Less(maxSpeed, farDistance) ? maxSpeed : farDistance)) return farther;
    return Geometry::setSegmentLength(coords, waypoint, wanted);
}

}  // namespace

UnitMovement UnitMovement::next(double maxSpeed, bool accelerate) const {
    const double length = Speed.Length();
    const double change = maxSpeed * ACCELERATION;
    const double step = accelerate ? GMath::Min(change + length, maxSpeed) : GMath::Max(length - change, 0.0);
    const double angle = GMath::Atan2(Speed.Y, Speed.X);
    const engine::Coords coords{Coords.X + step * GMath::Cos(angle), Coords.Y + step * GMath::Sin(angle)};
    return {coords, coords - Coords};
}

UnitMovement UnitMovement::nextTo(const engine::Coords& waypoint, double maxSpeed, bool decelerate) const {
    const engine::Coords coords = getNextCoords(*this, waypoint, maxSpeed, decelerate);
    return {coords, coords - Coords};
}

void UnitMovement::RoundToDigits() {
    Coords.RoundToDigits();
    Speed.RoundToDigits();
}

}  // namespace engine
