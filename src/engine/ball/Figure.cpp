/*
 * Shapes on the pitch that give random and nearest points, tell what lies inside them, push units
 * out and can be moved. The plain ones add the given vector to their place, so the same call twice
 * moves them twice as far. The dynamic ones are set anew around the given point from their shift,
 * and a repeated call changes nothing. Line also works out where a wall stands between the ball
 * and the goal.
 */
#include "engine/ball/Figure.h"

#include "engine/core/Random.h"
#include "engine/math/Geometry.h"
#include "engine/math/Geometry3d.h"
#include "engine/math/PitchMeasures.h"

namespace engine {
namespace {

struct Range {
    double min;
    double max;
};

// Corners may be given in either order: ends 5 and -2 become the range from -2 to 5, without which
// the comparisons in Rectangle would fail.
Range rangeOf(double end1, double end2) { return GMath::Greater(end1, end2) ? Range{end2, end1} : Range{end1, end2}; }

}  // namespace

Coords3d Circle::getRandomCoords(Random& random) const {
    return Coords3d(Geometry::getRandomCoordsInCircle(random, x, y, r));
}

// Lies on the rim even for a point within the circle, unlike Rectangle, which gives such a point
// back.
Coords Circle::getNearestPoint(const Coords& coords) const {
    return Geometry::getCircleAndLineFromCenterIntersection({x, y}, coords, r);
}

bool Circle::isCoordsIn(const Coords& coords) const { return Geometry::isCoordsInCircle(coords, {x, y}, r); }

Coords Circle::pushOut(const Coords& unitCoords, const Coords& directionCoords) const {
    // The unit leaves where its way to directionCoords crosses the rim, or by the nearest point if
    // it does not cross. Whether the unit is inside is not asked, so one outside is put on the rim
    // too.
    const auto crossings = Geometry::getCircleAndSegmentIntersection(unitCoords, directionCoords, {x, y}, r);
    return crossings.empty() ? getNearestPoint(unitCoords) : crossings[0];
}

void Circle::moveByCoords(const Coords& coords) {
    x += coords.X;
    y += coords.Y;
}

Line Line::createWallLine(const Coords& ballCoords) {
    constexpr double LONGEST = 3;  // Six men of half a metre.
    const Coords goal{Pitch::GOAL_LINE, 0}, topPost{Pitch::GOAL_LINE, Pitch::POST},
        bottomPost{Pitch::GOAL_LINE, -Pitch::POST};

    // Mirrors the ball into the quarter of the pitch where both coordinates are positive, so one
    // goal is enough for the sums. The line returned lies in that quarter as well: for a ball
    // elsewhere the caller has to mirror it back.
    const Coords ball{GMath::Abs(ballCoords.X), GMath::Abs(ballCoords.Y)};
    const Coords middle = Geometry::getCircleAndLineFromCenterIntersection(ball, goal, WALL_DISTANCE);
    // The ball is level with the middle of the goal, so the wall stands straight across, 1.5 m to
    // each side.
    if (GMath::Compare(middle.Y, 0))
        return {ball.X + WALL_DISTANCE, LONGEST * 0.5, ball.X + WALL_DISTANCE, LONGEST * -0.5};

    // Square to the way from the ball to the goal, from where the ball sees one post to where it sees the other.
    const Coords left = Geometry::getLeftPerpendicularPoint(ball.X, ball.Y, middle.X, middle.Y);
    const Coords right = Geometry::getRightPerpendicularPoint(ball.X, ball.Y, middle.X, middle.Y);
    // Lines that do not meet give no point, and that end then falls on the middle.
    Coords top = Geometry::getIntersectionBetweenLines(left, right, ball, topPost).value_or(middle);
    Coords bottom = Geometry::getIntersectionBetweenLines(left, right, ball, bottomPost).value_or(middle);
    if (GMath::Greater(Geometry::calcDistance(top, bottom), LONGEST)) {
        // Too few men for that: they cover the nearer post.
        const double toTop = Geometry::calcDistance(top, topPost),
                     toBottom = Geometry::calcDistance(bottom, bottomPost);
        // The end nearer to its own post stays, and the other is drawn in along the wall until it
        // is 3 m away.
        if (GMath::Less(toTop, toBottom))
            bottom = Geometry::getCircleAndLineFromCenterIntersection(top, bottom, LONGEST);
        else if (GMath::Greater(toTop, toBottom))
            top = Geometry::getCircleAndLineFromCenterIntersection(bottom, top, LONGEST);
    }
    return {top.X, top.Y, bottom.X, bottom.Y};
}

Coords3d Line::getRandomCoords(Random& random) const { return Geometry::getRandomCoordsInLine(random, x1, y1, x2, y2); }

Coords Line::getNearestPoint(const Coords& coords) const {
    return Geometry::getPointOnSegmentNearestToThis({x1, y1, 0}, {x2, y2, 0}, Coords3d(coords)).Coords2d();
}

bool Line::isCoordsIn(const Coords& coords) const {
    return Geometry::isPointInSegment(Coords{x1, y1}, {x2, y2}, coords);
}

void Line::moveByCoords(const Coords& coords) {
    x1 += coords.X;
    y1 += coords.Y;
    x2 += coords.X;
    y2 += coords.Y;
}

Coords3d Rectangle::getRandomCoords(Random& random) const {
    // x is drawn before y; swapped, the same random numbers would give other points.
    const double shareX = random.NextDouble(), shareY = random.NextDouble();
    return {x1 + shareX * (x2 - x1), y1 + shareY * (y2 - y1), 0};
}

// Each axis is limited by itself: past a corner the result is that corner, and a point inside
// comes back as it is.
Coords Rectangle::getNearestPoint(const Coords& coords) const {
    const Range x = rangeOf(x1, x2), y = rangeOf(y1, y2);
    return {GMath::Less(coords.X, x.min)   ? x.min
            : GMath::Less(x.max, coords.X) ? x.max
                                           : coords.X,
            GMath::Greater(coords.Y, y.max) ? y.max
            : GMath::Less(coords.Y, y.min)  ? y.min
                                            : coords.Y};
}

bool Rectangle::isCoordsIn(const Coords& coords) const {
    const Range x = rangeOf(x1, x2), y = rangeOf(y1, y2);
    // The border counts as outside, so a unit that pushOut has set on it is not pushed again.
    return GMath::Greater(coords.X, x.min) && GMath::Less(coords.X, x.max) && GMath::Greater(coords.Y, y.min) &&
           GMath::Less(coords.Y, y.max);
}

Coords Rectangle::pushOut(const Coords& unitCoords, const Coords& directionCoords) const {
    if (!isCoordsIn(unitCoords)) return unitCoords;
    // In order around the rectangle, with the remainder closing the last side. From inside, the
    // way to a point outside has to cross a side; if the target is inside too, nothing is crossed
    // and the unit stays.
    const Coords corners[] = {{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
    for (int i = 0; i < 4; ++i)
        if (const auto crossing =
                Geometry::segmentsIntersection(corners[i], corners[(i + 1) % 4], unitCoords, directionCoords))
            return *crossing;
    return unitCoords;
}

void Rectangle::moveByCoords(const Coords& coords) {
    x1 += coords.X;
    y1 += coords.Y;
    x2 += coords.X;
    y2 += coords.Y;
}

void DynamicCircle::moveByCoords(const Coords& coords) {
    x = shiftX + coords.X;
    y = shiftY + coords.Y;
}

void DynamicLine::moveByCoords(const Coords& coords) {
    // sizeX and sizeY are half the extent: with coords.X 10, sizeX 2 and shiftX 1 the ends lie at
    // 9 and 13.
    x1 = (coords.X - sizeX) + shiftX;
    y1 = (coords.Y - sizeY) + shiftY;
    x2 = (sizeX + coords.X) + shiftX;
    y2 = (sizeY + coords.Y) + shiftY;
}

void DynamicRectangle::moveByCoords(const Coords& coords) {
    x1 = (coords.X - sizeX) + shiftX;
    y1 = (coords.Y - sizeY) + shiftY;
    x2 = (sizeX + coords.X) + shiftX;
    y2 = (sizeY + coords.Y) + shiftY;
}

// Moves along the ground only, and leaves heights as they are.
void AirFigure::moveByCoords(const Coords& coords) {
    x1 += coords.X;
    y1 += coords.Y;
    x2 += coords.X;
    y2 += coords.Y;
}

Coords3d Line3d::getRandomCoords(Random& random) const {
    const double share = random.NextDouble();
    // Ends with the same x must be taken out here, as the division below would be by 0.
    if (GMath::Compare(GMath::Abs(x2 - x1), 0))
        return {x1, y1 + share * (y2 - y1), z1 + random.NextDouble() * (z2 - z1)};
    // The way over x rounds differently from the share itself.
    const double x = x1 + share * (x2 - x1), shareOfX = (x - x1) / (x2 - x1);
    return {x, y1 + shareOfX * (y2 - y1), z1 + shareOfX * (z2 - z1)};
}

Coords3d VerticalRectangle::getRandomCoords(Random& random) const {
    Coords3d point = Geometry::getRandomCoordsInLine(random, x1, y1, x2, y2);
    // The height gets a draw of its own, so the points cover the whole face and not just a
    // diagonal.
    point.Z = z1 + random.NextDouble() * (z2 - z1);
    return point;
}

}  // namespace engine
