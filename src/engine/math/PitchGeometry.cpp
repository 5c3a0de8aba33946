/*
 * Answers what play on the pitch asks of geometry: how a goal is seen from a place, whether a
 * place is on the field, and when or where two moving things meet. A view of the goal travels as
 * two angles packed into a Coords, the upper in X and the lower in Y; getGatesPostAngles and
 * getBlockingAngles produce this form, and getShotLineOnGoal turns it back into points on the goal
 * line. The field limits are the one part that changes its arguments in place.
 */
#include "engine/math/PitchGeometry.h"

#include "engine/ball/Figure.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/TeamOnField.h"

namespace engine::Geometry {

const Gates GOAL_IN_SCRIPT_FRAME{
    {Pitch::GOAL_LINE, 0}, {Pitch::GOAL_LINE, Pitch::POST}, {Pitch::GOAL_LINE, -Pitch::POST}};

namespace {

constexpr double FROM_THE_EDGE = 1.5;

double angleTo(const Coords& from, const Coords& to) { return GMath::Atan2(to.Y - from.Y, to.X - from.X); }

}  // namespace

// Takes the goal line to run along y, with Post_top at the larger y. With posts at 3 and -3, a
// place at y = 5 gets the upper post, and one at y = 1 gets the point straight ahead.
Coords getNearestPointInGates(const Coords& coords, const Gates& gates) {
    if (GMath::Greater(coords.Y, gates.Post_top.Y)) return gates.Post_top;
    if (GMath::Less(coords.Y, gates.Post_bottom.Y)) return gates.Post_bottom;
    return {gates.Center.X, coords.Y};
}

double getDistanceToGates(const Coords& coords, const Gates& gates) {
    return calcDistance(coords, getNearestPointInGates(coords, gates));
}

double getAngleToGates(const Coords& coords, const Gates& gates) {
    return angleTo(coords, getNearestPointInGates(coords, gates));
}

Coords getGatesPostAngles(const Coords& fromCoords, const Gates& gates) {
    return {angleTo(fromCoords, gates.Post_top), angleTo(fromCoords, gates.Post_bottom)};
}

Coords getBlockingAngles(double topPost, double bottomPost, const Coords& ballOwnerCoords, const Coords& enemyCoords,
                         double interceptRadius) {
    const double direction = angleTo(ballOwnerCoords, enemyCoords);
    // Half the angle the enemy covers, which shrinks with distance: a radius of 1 gives pi / 4 at
    // distance 1 and about 0.1 at distance 10.
    const double half = GMath::Atan2(interceptRadius, calcDistance(ballOwnerCoords, enemyCoords));
    const double upper = direction + half, lower = direction - half;
    // Angles are compared by plain size, so the goal must lie towards +x, where they do not jump
    // from pi to -pi.
    const auto isInGoal = [&](double angle) {
        return GMath::Greater(topPost, angle) && GMath::Greater(angle, bottomPost);
    };
    if (!isInGoal(upper) && !isInGoal(lower)) return {};
    // An edge outside the goal is cut to the post. With posts at 0.3 and 0.05 and an enemy
    // covering -0.1 to 0.1, the blocked part is 0.1 to 0.05.
    return {isInGoal(upper) ? upper : topPost, isInGoal(lower) ? lower : bottomPost};
}

Line getShotLineOnGoal(const Coords& coords, const Coords& angles, const Gates& gates) {
    const Coords upper = getIntersectionVectorAndLine(coords, angles.X, gates.Post_top, gates.Post_bottom);
    const Coords lower = getIntersectionVectorAndLine(coords, angles.Y, gates.Post_top, gates.Post_bottom);
    return {upper.X, upper.Y, lower.X, lower.Y};
}

bool isCoordsOutOfField(const Coords& coords) {
    // A place exactly on a line is still in the field.
    return GMath::Greater(coords.X, Pitch::GOAL_LINE) || GMath::Less(coords.X, -Pitch::GOAL_LINE) ||
           GMath::Greater(coords.Y, Pitch::TOUCH_LINE) || GMath::Less(coords.Y, -Pitch::TOUCH_LINE);
}

void putCoordXToFieldLimits(double& x) {
    x = clamp(x, FROM_THE_EDGE - Pitch::GOAL_LINE, Pitch::GOAL_LINE - FROM_THE_EDGE);
}
void putCoordYToFieldLimits(double& y) {
    y = clamp(y, FROM_THE_EDGE - Pitch::TOUCH_LINE, Pitch::TOUCH_LINE - FROM_THE_EDGE);
}

void putCoordsToFieldLimits(Coords& coords) {
    putCoordXToFieldLimits(coords.X);
    putCoordYToFieldLimits(coords.Y);
}

double clamp(double value, double min, double max) {
    return GMath::Less(value, min) ? min : GMath::Greater(value, max) ? max : value;
}

double getInterceptTime(const Coords& targetBegin, const Coords& targetEnd, double targetSpeed,
                        const Coords& interceptorCoords, double interceptorSpeed) {
    if (interceptorCoords == targetBegin) return 0;
    const Coords velocity = vectorNormalize(targetEnd - targetBegin) * targetSpeed;
    const Coords way = interceptorCoords - targetBegin;
    const double distance = way.Length(), dot = vectorDotProduct(way, velocity);
    if (GMath::Compare(targetSpeed, interceptorSpeed)) return distance * distance / (dot + dot);

    // The circle of what the runner can reach grows until it touches the target.
    const double a = targetSpeed * targetSpeed - interceptorSpeed * interceptorSpeed;
    // Comes from setting the distance to the target at time t equal to interceptorSpeed * t. For a
    // target leaving (0, 0) along x at speed 1 and a runner at (8, 0) with speed 3: a = -8, the
    // discriminant is 576, and the times are -4 and 2.
    const double discriminant = dot * dot - a * (distance * distance);
    if (GMath::Less(discriminant, 0)) return NEVER;
    const double root = GMath::Sqrt(discriminant);
    const double time1 = ((dot + dot) + (root + root)) / (a + a), time2 = ((dot + dot) - (root + root)) / (a + a);
    // A faster runner has one time in the past and one ahead. A slower one may have two ahead, and
    // the earlier is the first chance.
    if (GMath::Greater(time1, 0)) return GMath::Greater(time2, 0) ? GMath::Min(time1, time2) : time1;
    return GMath::Greater(time2, 0) ? time2 : NEVER;
}

Coords getMeetingPoint(const Coords& point1, double speed1, const Coords& point2, double speed2) {
    const double angle = angleTo(point1, point2);
    // The way is split by speed: 10 apart at speeds 3 and 2, they meet 6 from point1. The speeds
    // must not add up to 0.
    const double way = calcDistance(point1, point2) / (speed1 + speed2) * speed1;
    return {way * GMath::Cos(angle) + point1.X, way * GMath::Sin(angle) + point1.Y};
}

std::optional<Coords> canCaptureBall(const Coords& oldCoords, const Coords& coords, const Coords& oldBallCoords,
                                     const Coords& ballCoords, double radius) {
    const double reach = radius * radius;
    if (GMath::LessOrEqual(calcDistanceToCompare(coords, ballCoords), reach)) return ballCoords;

    // The moment of the frame in which they are nearest. No number when both move alike: then they never get nearer.
    const Coords ballStep = ballCoords - oldBallCoords, step = coords - oldCoords;
    const Coords approach = ballStep - step, way = oldBallCoords - oldCoords;
    // Both are taken to move evenly in a straight line. A ball going from (0, 0) to (10, 0) past a
    // footballer standing at (5, 1) gives 50 / 100 = 0.5, so with radius 2 it is caught at (5, 0),
    // though out of reach at the end.
    const double moment = -vectorDotProduct(approach, way) / vectorDotProduct(approach, approach);
    if (!GMath::GreaterOrEqual(moment, 0) || !GMath::LessOrEqual(moment, 1)) return std::nullopt;
    const Coords ballThen = oldBallCoords + ballStep * moment, footballerThen = oldCoords + step * moment;
    if (GMath::LessOrEqual(calcDistanceToCompare(ballThen, footballerThen), reach)) return ballThen;
    return std::nullopt;
}

}  // namespace engine::Geometry
