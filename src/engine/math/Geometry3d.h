#pragma once

#include "engine/ball/Collision.h"
#include "engine/math/Coordinates.h"

#include <optional>
#include <span>

// The same in space: what the ball's flight and its bounces are computed with.
namespace engine::Geometry {

double calcDistanceToCompare(const Coords3d& begin, const Coords3d& end);  // Squared.
inline double calcDistance(const Coords3d& begin, const Coords3d& end) {
    return GMath::Sqrt(calcDistanceToCompare(begin, end));
}

inline double calcVectorLength(const Coords3d& vector) { return vector.Length(); }
// Only multiplies. For a wanted length, factor is that length divided by the present one.
inline Coords3d vectorNormalize(const Coords3d& vector, double factor) { return vector * factor; }
Coords3d vectorSubtract(const Coords3d& a, const Coords3d& b);  // Exactly zero for equal points.
inline double vectorDotProduct(const Coords3d& a, const Coords3d& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
inline Coords3d vectorCrossProduct(const Coords3d& a, const Coords3d& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
inline Coords3d vectorCombine(const Coords3d& a, const Coords3d& b, double factorOfB) { return a + b * factorOfB; }
// Level, and a quarter turn clockwise from the vector as seen from above.
inline Coords3d getPerpendicularVector(const Coords3d& vector) { return {vector.Y, -vector.X, 0}; }
inline Coords3d getPlanePerpendicular(const Coords3d& point1, const Coords3d& point2, const Coords3d& point3) {
    return vectorCrossProduct(point2 - point1, point3 - point1);
}

Coords3d extendSegmentOnLength(const Coords3d& start, const Coords3d& end, double length);
inline Coords3d linearInterpolation(const Coords3d& start, const Coords3d& end, double t) {
    return start + (end - start) * t;
}
Coords3d getPointOnSegmentNearestToThis(const Coords3d& start, const Coords3d& end, const Coords3d& point);
bool isPointInSegment(const Coords3d& start, const Coords3d& end, const Coords3d& point);

struct Plane {
    Coords3d point1;
    Coords3d point2;
    Coords3d point3;
};

// The line must have some extent along x and must not run along the plane.
Coords3d getIntersectionLineAndPlane(const Coords3d& linePoint1, const Coords3d& linePoint2, const Plane& plane);
struct PlaneMeeting {
    Coords3d point;      // Also when it lies beyond the segment. Infinitely far if there is none.
    bool withinSegment;  // The ends belong to it.
};
PlaneMeeting getIntersectionSegmentAndPlane(const Coords3d& start, const Coords3d& end, const Plane& plane);

// The end only gives the direction.
std::optional<Coords3d> rayCastTriangleIntersect(const Triangle3d& triangle, const Coords3d& start,
                                                 const Coords3d& end);
// Also when the triangle lies up to a ball's radius beyond one of the ends.
std::optional<Coords3d> segmentTriangleIntersection(const Triangle3d& triangle, const Coords3d& start,
                                                    const Coords3d& end);
std::optional<Coords3d> getSegmentTrianglesCollision(std::span<const Triangle3d> triangles, const Coords3d& start,
                                                     const Coords3d& end);
// Where the middle of the ball is when it touches one of the triangles, which all lie in one plane.
std::optional<Coords3d> getCapsuleTrianglesCollision(std::span<const Triangle3d> triangles, const Coords3d& start,
                                                     const Coords3d& end);
// nullptr for an empty list; of equally near ones the first.
const Collision* getClosestCollisionToPoint(std::span<const Collision> collisions, const Coords3d& target);

// The nearest points of two lines, and of two segments: each brought back to the nearer end of its own.
// For parallel lines, which have no single pair, the first point of the first line and the one nearest to it.
Pair<Coords3d, Coords3d> CalculateLineLineIntersection(const Coords3d& firstStart, const Coords3d& firstEnd,
                                                       const Coords3d& secondStart, const Coords3d& secondEnd);
Pair<Coords3d, Coords3d> CalculateSegmentSegmentIntersection(const Coords3d& firstStart, const Coords3d& firstEnd,
                                                             const Coords3d& secondStart, const Coords3d& secondEnd);

}  // namespace engine::Geometry
