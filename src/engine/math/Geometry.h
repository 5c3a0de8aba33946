#pragma once

#include "engine/core/FixedList.h"
#include "engine/math/Coordinates.h"

#include <optional>

namespace engine {
class Random;
}

// Points, segments, lines and circles on the pitch plane. Angles are radians, counted from the x axis towards +y.
namespace engine::Geometry {

// The squared distance. Enough wherever distances are only compared, and much cheaper.
inline double calcDistanceToCompare(Coords begin, Coords end) {
    const Coords way = begin - end;
    return way == Coords{} ? 0 : way.X * way.X + way.Y * way.Y;
}
inline double calcDistance(Coords begin, Coords end) { return GMath::Sqrt(calcDistanceToCompare(begin, end)); }

inline double calcVectorLength(Coords vector) { return vector.Length(); }
Coords vectorNormalize(Coords vector);  // (0, 0) for a vector without length.
inline double vectorDotProduct(Coords a, Coords b) { return a.X * b.X + a.Y * b.Y; }
double angleBetweenVectors(Coords a, Coords b);  // 0 to pi; a right angle if one has no length.

// The second point moved sideways by as much as it is away from the first, seen from there.
inline Coords getLeftPerpendicularPoint(double x1, double y1, double x2, double y2) {
    return {x2 - (y2 - y1), (x2 - x1) + y2};
}
inline Coords getRightPerpendicularPoint(double x1, double y1, double x2, double y2) {
    return {(y2 - y1) + x2, y2 - (x2 - x1)};
}

Coords setSegmentLength(Coords start, Coords end, double length);       // At this distance from start, towards end.
Coords extendSegmentOnLength(Coords start, Coords end, double length);  // As far beyond end.
Coords perpendicularToLine(Coords linePoint1, Coords linePoint2, Coords point);  // The foot of the perpendicular.
Coords getPointOnSegmentNearestToThis(Coords start, Coords end, Coords point);

// Whether a coordinate lies from one end to the other, whichever is larger.
inline bool isBetween(double end1, double end2, double value) {
    return (GMath::LessOrEqual(end1, value) && GMath::LessOrEqual(value, end2)) ||
           (GMath::GreaterOrEqual(end1, value) && GMath::GreaterOrEqual(value, end2));
}
// Whether the point lies in the segment's bounding box.
bool isPointInSegment(Coords start, Coords end, Coords point);
// For a point known to lie on the segment's line.
bool isLinePointInSegment(Coords start, Coords end, Coords point);

// Nothing for parallel lines.
std::optional<Coords> getIntersectionBetweenLines(Coords firstStart, Coords firstEnd, Coords secondStart,
                                                  Coords secondEnd);
std::optional<Coords> segmentsIntersection(Coords firstStart, Coords firstEnd, Coords secondStart, Coords secondEnd);
// The point on the first segment, then that on the second.
Pair<Coords, Coords> getNearestPointsBetweenSegments(Coords firstStart, Coords firstEnd, Coords secondStart,
                                                     Coords secondEnd);

using CirclePoints = FixedList<Coords, 2>;
// The one further along the line comes first.
CirclePoints getIntersectionsLineAndCircle(Coords linePoint1, Coords linePoint2, Coords center, double radius);
CirclePoints getCircleAndSegmentIntersection(Coords start, Coords end, Coords center, double radius);
// Where the circle is met from its centre towards a point.
Coords getCircleAndLineFromCenterIntersection(Coords center, Coords towards, double radius);
inline bool isCoordsInCircle(Coords coords, Coords center, double radius) {
    return GMath::Greater(radius * radius, calcDistanceToCompare(coords, center));
}

// Where the line through a point at this angle meets the line through two others.
Coords getIntersectionVectorAndLine(Coords from, double angle, Coords linePoint1, Coords linePoint2);

// On which side of the line from p2 to p3 the point p1 lies: twice the signed area of the three.
inline double sign(Coords p1, Coords p2, Coords p3) {
    return (p1.X - p3.X) * (p2.Y - p3.Y) - (p2.X - p3.X) * (p1.Y - p3.Y);
}
bool isPointInTriangle(Coords point, Coords vertex1, Coords vertex2, Coords vertex3);

// Both roots of ax^2 + bx + c. Without a real one, twice the point where the curve turns. a must not be 0.
Pair<double, double> solveQuadraticEquation(double a, double b, double c);

// The point at t, from 0 to 1, of the curve that bends towards the third point.
Coords beziersInterpolation(Coords start, Coords end, Coords bendTowards, double t);

Coords getRandomCoordsInCircle(Random& random, double x, double y, double r);                // Two draws.
Coords3d getRandomCoordsInLine(Random& random, double x1, double y1, double x2, double y2);  // One draw.

}  // namespace engine::Geometry
