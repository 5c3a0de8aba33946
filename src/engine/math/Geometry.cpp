/*
 * Answers questions about points, segments, lines and circles on the plane from its arguments
 * alone; nothing is kept between calls. Larger answers are built from smaller ones: two lines are
 * crossed without regard to their ends, the crossing is then checked against the ends, and the
 * nearest points of two segments start from that result. A circle is likewise met by the whole
 * line first and by the segment afterwards. Input without extent is often answered early, because
 * the code after it divides by a length.
 */
#include "engine/math/Geometry.h"

#include "engine/core/Random.h"

namespace engine::Geometry {

Coords vectorNormalize(Coords vector) {
    const double length = vector.Length();
    if (GMath::Compare(length, 0)) return {};
    return {vector.X / length, vector.Y / length};
}

double angleBetweenVectors(Coords a, Coords b) {
    // The dot product of two vectors of length 1 is the cosine of their angle. A vector without
    // length becomes (0, 0), so the cosine is 0 and the angle pi / 2.
    return GMath::Acos(vectorDotProduct(vectorNormalize(b), vectorNormalize(a)));
}

Coords setSegmentLength(Coords start, Coords end, double length) {
    const double distance = calcDistance(start, end);
    if (GMath::Compare(distance, 0)) return start;
    // From (0, 0) towards (3, 4) with length 10: the distance is 5, which gives (6, 8), beyond
    // end.
    return {(end.X - start.X) / distance * length + start.X, (end.Y - start.Y) / distance * length + start.Y};
}

Coords extendSegmentOnLength(Coords start, Coords end, double length) {
    const double distance = calcDistance(start, end);
    if (GMath::Compare(distance, 0)) return end;
    return {(end.X - start.X) / distance * length + end.X, (end.Y - start.Y) / distance * length + end.Y};
}

Coords perpendicularToLine(Coords linePoint1, Coords linePoint2, Coords point) {
    if (linePoint1 == linePoint2) return linePoint1;
    const Coords line = linePoint2 - linePoint1;
    // The sideways offset from the line, as a share of the line's length. For the line (0, 0) to
    // (4, 0) and the point (1, 3) it is -12 / 16 = -0.75, and the foot is (1, 4 * -0.75 + 3) = (1,
    // 0). The foot may lie beyond both line points.
    const double share =
        (line.Y * (point.X - linePoint1.X) - line.X * (point.Y - linePoint1.Y)) / (line.X * line.X + line.Y * line.Y);
    return {point.X - line.Y * share, line.X * share + point.Y};
}

Coords getPointOnSegmentNearestToThis(Coords start, Coords end, Coords point) {
    if (start == end) return start;
    const Coords way = end - start;
    // How far along the segment the foot of the perpendicular falls: 0 at start, 1 at end. From
    // (0, 0) to (4, 0), the point (1, 3) gives 0.25, while (6, 3) gives 1.5 and therefore end.
    const double share = -(way.X * (start.X - point.X) + way.Y * (start.Y - point.Y)) / (way.X * way.X + way.Y * way.Y);
    if (GMath::Less(share, 0)) return start;
    if (GMath::Greater(share, 1)) return end;
    return {way.X * share + start.X, way.Y * share + start.Y};
}

bool isPointInSegment(Coords start, Coords end, Coords point) {
    return isBetween(start.X, end.X, point.X) && isBetween(start.Y, end.Y, point.Y);
}

bool isLinePointInSegment(Coords start, Coords end, Coords point) {
    // A coordinate in which the ends agree is not tested: a point on the line shares it except for
    // rounding, which must not rule the point out.
    return (GMath::Compare(start.X, end.X) || isBetween(start.X, end.X, point.X)) &&
           (GMath::Compare(start.Y, end.Y) || isBetween(start.Y, end.Y, point.Y));
}

std::optional<Coords> getIntersectionBetweenLines(Coords firstStart, Coords firstEnd, Coords secondStart,
                                                  Coords secondEnd) {
    // Each line as a*x + b*y = c.
    const double a1 = firstEnd.Y - firstStart.Y, b1 = firstStart.X - firstEnd.X;
    const double a2 = secondEnd.Y - secondStart.Y, b2 = secondStart.X - secondEnd.X;
    const double c1 = a1 * firstStart.X + b1 * firstStart.Y, c2 = a2 * secondStart.X + b2 * secondStart.Y;
    const double determinant = a1 * b2 - b1 * a2;
    if (GMath::Compare(determinant, GMath::EPSILON)) return std::nullopt;
    // Cramer's rule. The lines (0, 0) to (2, 2) and (0, 2) to (2, 0) give c1 = 0, c2 = -4 and a
    // determinant of -8, so x = -8 / -8 = 1 and y = -8 / -8 = 1.
    return Coords{(b2 * c1 - b1 * c2) / determinant, (a1 * c2 - a2 * c1) / determinant};
}

std::optional<Coords> segmentsIntersection(Coords firstStart, Coords firstEnd, Coords secondStart, Coords secondEnd) {
    const auto point = getIntersectionBetweenLines(firstStart, firstEnd, secondStart, secondEnd);
    if (point && isLinePointInSegment(firstStart, firstEnd, *point) &&
        isLinePointInSegment(secondStart, secondEnd, *point))
        return point;
    return std::nullopt;
}

Pair<Coords, Coords> getNearestPointsBetweenSegments(Coords firstStart, Coords firstEnd, Coords secondStart,
                                                     Coords secondEnd) {
    if (const auto crossing = segmentsIntersection(firstStart, firstEnd, secondStart, secondEnd))
        return {*crossing, *crossing};

    // One of the four ends is nearest to the other segment.
    const Pair<Coords, Coords> candidates[] = {
        {getPointOnSegmentNearestToThis(firstStart, firstEnd, secondStart), secondStart},
        {getPointOnSegmentNearestToThis(firstStart, firstEnd, secondEnd), secondEnd},
        {firstStart, getPointOnSegmentNearestToThis(secondStart, secondEnd, firstStart)},
        {firstEnd, getPointOnSegmentNearestToThis(secondStart, secondEnd, firstEnd)}};
    const Pair<Coords, Coords>* nearest = candidates;
    double nearestDistance = calcDistanceToCompare(nearest->First, nearest->Second);
    for (const auto& candidate : candidates) {
        const double distance = calcDistanceToCompare(candidate.First, candidate.Second);
        // On equal distances the earlier candidate stays, so the order of the list decides between
        // them.
        if (!GMath::Greater(nearestDistance, distance)) continue;
        nearest = &candidate;
        nearestDistance = distance;
    }
    return *nearest;
}

CirclePoints getIntersectionsLineAndCircle(Coords linePoint1, Coords linePoint2, Coords center, double radius) {
    const Coords line = linePoint2 - linePoint1;
    const double a = line.X * line.X + line.Y * line.Y;
    if (GMath::LessOrEqual(a, GMath::EPSILON)) return {};

    const Coords offset = linePoint1 - center;
    // Putting the line's point at a share into the circle's equation gives a * share^2 + b * share
    // + c = 0. For the line (0, 0) to (1, 0), centre (5, 0) and radius 3: a = 1, b = -10, c = 16,
    // the discriminant is 36 and the shares are 8 and 2.
    const double halfB = line.X * offset.X + line.Y * offset.Y, b = halfB + halfB;
    const double c = (offset.X * offset.X + offset.Y * offset.Y) - radius * radius;
    const double discriminant = b * b + (a * -4) * c;
    const auto pointAt = [&](double share) {
        return Coords{line.X * share + linePoint1.X, line.Y * share + linePoint1.Y};
    };
    if (GMath::Less(discriminant, 0)) return {};
    if (GMath::Compare(discriminant, 0)) return {pointAt(b / (a * -2))};
    const double root = GMath::Sqrt(discriminant);
    return {pointAt((root - b) / (a + a)), pointAt((-b - root) / (a + a))};
}

CirclePoints getCircleAndSegmentIntersection(Coords start, Coords end, Coords center, double radius) {
    CirclePoints inside;
    for (const Coords& point : getIntersectionsLineAndCircle(start, end, center, radius))
        if (isLinePointInSegment(start, end, point)) inside.push_back(point);
    return inside;
}

Coords getCircleAndLineFromCenterIntersection(Coords center, Coords towards, double radius) {
    const double angle = GMath::Atan2(towards.Y - center.Y, towards.X - center.X);
    return {GMath::Cos(angle) * radius + center.X, GMath::Sin(angle) * radius + center.Y};
}

Coords getIntersectionVectorAndLine(Coords from, double angle, Coords linePoint1, Coords linePoint2) {
    const double slope = GMath::Tan(angle);
    const double width = linePoint2.X - linePoint1.X;
    if (GMath::Compare(width, 0)) return {linePoint1.X, (linePoint1.X - from.X) * slope + from.Y};
    const double lineSlope = (linePoint2.Y - linePoint1.Y) / width;
    // Solved for the way in x from the starting point. The angle counts only through its slope, so
    // the meeting point may also lie behind. The two slopes must differ, as their difference is
    // the divisor.
    const double x =
        ((linePoint1.Y - lineSlope * linePoint1.X) - (from.Y - lineSlope * from.X)) / (slope - lineSlope) + from.X;
    return {x, (x - from.X) * slope + from.Y};
}

bool isPointInTriangle(Coords point, Coords vertex1, Coords vertex2, Coords vertex3) {
    const bool side1 = GMath::LessOrEqual(sign(point, vertex1, vertex2), 0);
    const bool side2 = GMath::LessOrEqual(sign(point, vertex2, vertex3), 0);
    const bool side3 = GMath::LessOrEqual(sign(point, vertex3, vertex1), 0);
    // A point inside has the three sides on the same hand, whichever way round the corners are
    // given.
    return side1 == side2 && side2 == side3;
}

Pair<double, double> solveQuadraticEquation(double a, double b, double c) {
    const double root = GMath::Sqrt(b * b + (a * -4) * c);
    // For x^2 - 3x + 2 the root is 1, which gives 2 and 1. With a negative a the smaller one comes
    // first.
    return {(root - b) / (a + a), (-b - root) / (a + a)};
}

Coords beziersInterpolation(Coords start, Coords end, Coords bendTowards, double t) {
    // The three weights add up to 1. At t = 0.5 they are 0.25, 0.5 and 0.25, so the curve is drawn
    // towards the third point without reaching it.
    const double rest = 1 - t;
    return (start * (rest * rest) + bendTowards * ((t + t) * rest)) + end * (t * t);
}

Coords getRandomCoordsInCircle(Random& random, double x, double y, double r) {
    // The angle is drawn before the distance; swapping the draws would give another point from the
    // same random sequence.
    const double angle = (GMath::PI + GMath::PI) * random.NextDouble();
    const double distance = random.NextDouble() * r;
    return {distance * GMath::Cos(angle) + x, distance * GMath::Sin(angle) + y};
}

Coords3d getRandomCoordsInLine(Random& random, double x1, double y1, double x2, double y2) {
    // Drawn before the case is chosen, so both cases take one number from the sequence.
    const double share = random.NextDouble();
    if (GMath::Compare(GMath::Abs(x2 - x1), 0)) return {x1, (y2 - y1) * share + y1, 0};
    // Not simply by the share: the way over x rounds differently, and that is part of the match.
    const double x = (x2 - x1) * share + x1;
    return {x, (y2 - y1) * ((x - x1) / (x2 - x1)) + y1, 0};
}

}  // namespace engine::Geometry
