/*
 * Does the geometry of a ball's flight in space, without keeping state. A collision is found in
 * layers: a ray is met with one triangle, the hit is limited to the reach of the segment, the
 * triangles of a surface are tried in turn, and finally the path is moved by the ball's radius so
 * that its surface and not its middle touches. A separate part finds the nearest points of two
 * lines and then limits them to the segments. Checks on x and y are handed to the plane versions
 * of the same functions.
 */
#include "engine/math/Geometry3d.h"

#include "engine/math/Geometry.h"

#include <cmath>
#include <limits>

namespace engine::Geometry {
namespace {

// REACH in segmentTriangleIntersection is the square of this, 0.15 * 0.15 = 0.0225. Change both
// together.
constexpr double BALL_RADIUS = 0.15;

// Whether a crossing lies between two coordinates, of which it may lie on neither.
bool isStrictlyBetween(double start, double end, double value) {
    return GMath::Greater(value, start) != GMath::Greater(value, end);
}

// For a point already on the segment's line: there, lying in the bounding box means lying on the
// segment. At equal distances end is taken.
Coords3d clampToSegment(const Coords3d& start, const Coords3d& end, const Coords3d& point) {
    if (isPointInSegment(start, end, point)) return point;
    return GMath::Less(calcDistanceToCompare(start, point), calcDistanceToCompare(end, point)) ? start : end;
}

}  // namespace

double calcDistanceToCompare(const Coords3d& begin, const Coords3d& end) {
    const Coords3d way = begin - end;
    return way == Coords3d{} ? 0 : vectorDotProduct(way, way);
}

Coords3d vectorSubtract(const Coords3d& a, const Coords3d& b) { return a == b ? Coords3d{} : a - b; }

Coords3d extendSegmentOnLength(const Coords3d& start, const Coords3d& end, double length) {
    const double distance = calcDistance(start, end);
    if (GMath::Compare(distance, 0)) return end;
    return {end.X + (end.X - start.X) / distance * length, end.Y + (end.Y - start.Y) / distance * length,
            end.Z + (end.Z - start.Z) / distance * length};
}

Coords3d getPointOnSegmentNearestToThis(const Coords3d& start, const Coords3d& end, const Coords3d& point) {
    if (start == end) return start;
    const Coords3d way = end - start;
    const double share = -vectorDotProduct(way, start - point) / vectorDotProduct(way, way);
    if (GMath::Less(share, 0)) return start;
    if (GMath::Greater(share, 1)) return end;
    return way * share + start;
}

bool isPointInSegment(const Coords3d& start, const Coords3d& end, const Coords3d& point) {
    return isPointInSegment(start.Coords2d(), end.Coords2d(), point.Coords2d()) && isBetween(start.Z, end.Z, point.Z);
}

Coords3d getIntersectionLineAndPlane(const Coords3d& linePoint1, const Coords3d& linePoint2, const Plane& plane) {
    // A point p is in the plane when the dot product of normal and p equals distance. The normal's
    // length does not matter, as it appears above and below the division for x.
    const Coords3d normal = getPlanePerpendicular(plane.point1, plane.point2, plane.point3);
    const double distance = vectorDotProduct(normal, plane.point1);
    // The line's y and z as functions of x.
    const Coords3d line = linePoint2 - linePoint1;
    const double shiftY = line.X * linePoint1.Y - line.Y * linePoint1.X;
    const double shiftZ = line.X * linePoint1.Z - line.Z * linePoint1.X;
    // The line's y and z put into the plane's equation, multiplied by line.X. For the line (0, 0,
    // 0) to (2, 2, 0) and the plane x = 1 with normal (1, 0, 0): x = 1 * 2 / 2 = 1, then y = 2 * 1
    // / 2 = 1.
    const double x = ((distance * line.X - normal.Y * shiftY) - normal.Z * shiftZ) / vectorDotProduct(normal, line);
    return {x, (shiftY + line.Y * x) / line.X, (shiftZ + line.Z * x) / line.X};
}

PlaneMeeting getIntersectionSegmentAndPlane(const Coords3d& start, const Coords3d& end, const Plane& plane) {
    const Coords3d point = getIntersectionLineAndPlane(start, end, plane);
    // A line without extent in x, or one along the plane, leads to a division by 0. One infinite
    // or undefined coordinate is enough to make the sum not finite, so a single test covers the
    // three.
    if (!std::isfinite(point.X + point.Y + point.Z)) {
        constexpr double FAR = std::numeric_limits<double>::infinity();
        return {{FAR, FAR, FAR}, false};
    }
    // A coordinate that does not change along the segment says nothing about where the point lies
    // on it, so it passes. The ends are compared separately to let them count despite rounding.
    const auto isWithin = [](double from, double to, double value) {
        return GMath::Compare(from, to) || isStrictlyBetween(from, to, value) || GMath::Compare(value, from) ||
               GMath::Compare(value, to);
    };
    return {point, isWithin(start.X, end.X, point.X) && isWithin(start.Y, end.Y, point.Y) &&
                       isWithin(start.Z, end.Z, point.Z)};
}

std::optional<Coords3d> rayCastTriangleIntersect(const Triangle3d& triangle, const Coords3d& start,
                                                 const Coords3d& end) {
    // Solves for the shares u and v of two of the triangle's sides, and t of the way, that lead to the same point.
    // In the triangle's plane the determinant is 0 and the shares are no numbers, which pass none of the tests.
    const Coords3d direction = vectorSubtract(end, start);
    const Coords3d side1 = vectorSubtract(triangle.point2, triangle.point1);
    const Coords3d side2 = vectorSubtract(triangle.point3, triangle.point1);
    const Coords3d across = vectorCrossProduct(direction, side2);
    // The determinant's sign depends on the side from which the triangle is met. Dividing by it
    // cancels that, so both faces can be hit.
    const double inverse = 1.0 / vectorDotProduct(side1, across);

    const Coords3d fromCorner = vectorSubtract(start, triangle.point1);
    const double u = inverse * vectorDotProduct(fromCorner, across);
    if (GMath::Less(u, 0) || GMath::Greater(u, 1)) return std::nullopt;

    const Coords3d along = vectorCrossProduct(fromCorner, side1);
    const double v = inverse * vectorDotProduct(direction, along);
    // Written as negations so that a share that is no number is turned away here. The sum matters
    // too: u = 0.7 and v = 0.5 are each within 0 to 1, but lie beyond the side from point2 to
    // point3.
    if (!GMath::GreaterOrEqual(v, 0) || !GMath::LessOrEqual(u + v, 1)) return std::nullopt;

    // Measured in lengths of the way from start to end, so 0.5 is halfway and more than 1 is past
    // the end, which is still a hit here. A start exactly on the triangle is not.
    const double t = inverse * vectorDotProduct(side2, along);
    if (!GMath::Greater(t, 0)) return std::nullopt;
    return vectorCombine(start, direction, t);
}

std::optional<Coords3d> segmentTriangleIntersection(const Triangle3d& triangle, const Coords3d& start,
                                                    const Coords3d& end) {
    const auto point = rayCastTriangleIntersect(triangle, start, end);
    if (!point) return std::nullopt;
    constexpr double REACH = 0.0225;  // The ball's radius, squared.
    // The ray goes on past the end, so the hit is limited here. On a segment of length 1, a hit
    // 0.1 beyond the end counts, as 0.01 is within 0.0225; one 0.2 beyond gives 0.04 and is
    // dropped.
    if (GMath::LessOrEqual(calcDistanceToCompare(start, *point), REACH) ||
        GMath::LessOrEqual(calcDistanceToCompare(end, *point), REACH))
        return point;
    // By distance, not by each coordinate: at the top of a flight the heights differ by no more than the tolerance.
    if (calcDistanceToCompare(start, *point) < calcDistanceToCompare(start, end)) return point;
    return std::nullopt;
}

std::optional<Coords3d> getSegmentTrianglesCollision(std::span<const Triangle3d> triangles, const Coords3d& start,
                                                     const Coords3d& end) {
    // The first hit in list order, not the nearest. For triangles in one plane this makes no
    // difference, since a line crosses the plane in one point.
    for (const Triangle3d& triangle : triangles)
        if (const auto point = segmentTriangleIntersection(triangle, start, end)) return point;
    return std::nullopt;
}

std::optional<Coords3d> getCapsuleTrianglesCollision(std::span<const Triangle3d> triangles, const Coords3d& start,
                                                     const Coords3d& end) {
    // The ball touches the plane when its middle is a radius away, so move its path that much towards the plane.
    const Triangle3d& plane = triangles.front();
    Coords3d shift = getPlanePerpendicular(plane.point1, plane.point2, plane.point3);
    shift = vectorNormalize(shift, BALL_RADIUS / calcVectorLength(shift));
    const double level = vectorDotProduct(shift, plane.point1);
    // The second factor is negative, as it belongs to a point moved against the shift. A negative
    // product thus means that start lies on the side the shift points to, and the shift is turned
    // round. With a floor at z = 0 and start at z = 1 it becomes (0, 0, -0.15).
    const double side =
        (vectorDotProduct(shift, start) - level) * (vectorDotProduct(shift, plane.point1 - shift) - level);
    if (GMath::Less(side, 0)) shift = Coords3d{} - shift;

    auto point = getSegmentTrianglesCollision(triangles, start + shift, end + shift);
    // Coming around an edge it is nearer than that already, and would slip through.
    if (!point) point = getSegmentTrianglesCollision(triangles, start, end);
    if (!point) return std::nullopt;
    // The shift points towards the plane, so subtracting it leads back to the ball's middle. On
    // that floor it comes to rest at 0.15 * 1.01 = 0.1515 above.
    return *point - shift * 1.01;  // A little off the surface, or the next step would start inside.
}

// The result points into the caller's list and is valid no longer than the list is.
const Collision* getClosestCollisionToPoint(std::span<const Collision> collisions, const Coords3d& target) {
    const Collision* closest = nullptr;
    double closestDistance = std::numeric_limits<double>::max();
    for (const Collision& collision : collisions) {
        const double distance = calcDistanceToCompare(collision.point, target);
        if (!GMath::Less(distance, closestDistance)) continue;
        closest = &collision;
        closestDistance = distance;
    }
    return closest;
}

Pair<Coords3d, Coords3d> CalculateLineLineIntersection(const Coords3d& firstStart, const Coords3d& firstEnd,
                                                       const Coords3d& secondStart, const Coords3d& secondEnd) {
    // Lines without length are dealt with first, because the squared lengths are divisors below.
    if (firstStart == firstEnd) return {firstStart, getPointOnSegmentNearestToThis(secondStart, secondEnd, firstStart)};
    if (secondStart == secondEnd)
        return {getPointOnSegmentNearestToThis(firstStart, firstEnd, secondStart), secondStart};

    const Coords3d first = firstEnd - firstStart, second = secondEnd - secondStart, between = firstStart - secondStart;
    const double betweenOnSecond = vectorDotProduct(between, second), secondOnFirst = vectorDotProduct(second, first);
    const double betweenOnFirst = vectorDotProduct(between, first);
    const double secondSquared = vectorDotProduct(second, second), firstSquared = vectorDotProduct(first, first);

    // Equals 0 for parallel lines and grows as they turn away from each other. For (0, 0, 0) to
    // (2, 0, 0) and (1, -1, 1) to (1, 1, 1) it is 16, both shares are 0.5, and the points are (1,
    // 0, 0) and (1, 0, 1).
    const double divisor = secondSquared * firstSquared - secondOnFirst * secondOnFirst;
    const double onFirst =
        divisor == 0 ? 0 : (betweenOnSecond * secondOnFirst - betweenOnFirst * secondSquared) / divisor;
    const double onSecond = (betweenOnSecond + secondOnFirst * onFirst) / secondSquared;
    return {firstStart + first * onFirst, secondStart + second * onSecond};
}

Pair<Coords3d, Coords3d> CalculateSegmentSegmentIntersection(const Coords3d& firstStart, const Coords3d& firstEnd,
                                                             const Coords3d& secondStart, const Coords3d& secondEnd) {
    const auto nearest = CalculateLineLineIntersection(firstStart, firstEnd, secondStart, secondEnd);
    // The two points are limited separately: moving one to an end does not move the other.
    return {clampToSegment(firstStart, firstEnd, nearest.First),
            clampToSegment(secondStart, secondEnd, nearest.Second)};
}

}  // namespace engine::Geometry
