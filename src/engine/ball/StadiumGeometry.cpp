/*
 * Follows the ball through one physics step and bounces it off the ground, posts, crossbars, nets
 * and boards. The obstacles are added beforehand, sorted by the part of the stadium they stand in.
 * getNextPointCheckCollision asks calcCollisions for the nearest hit, goes on from there with the
 * reflected end and the new speed, and repeats this until the rest of the way is free. The hit
 * functions share no state: each gets the step and the physics constants and answers with a
 * Collision or nothing.
 */
#include "engine/ball/StadiumGeometry.h"

#include "engine/ball/BallPhysics.h"
#include "engine/math/Geometry.h"
#include "engine/math/Geometry3d.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <stdexcept>

namespace engine {

namespace {

constexpr int MAX_BOUNCES = 11;            // In one physics step.
// Has to remain the square of RADIUS, 0.15 * 0.15, because it is compared with squared distances.
constexpr double RADIUS_SQUARED = 0.0225;  // Of ball and post together, 15 cm.
constexpr double RADIUS = 0.15;
constexpr double CLEARANCE = 0.0375;  // The ball stops a little before a post.
constexpr double LOWER_LIMIT = -35;   // There is no board below, so the ball is held back here.

// Only refers to the caller's values, which change with the next bounce, so it must not outlive
// calcCollisions.
struct Step {
    const Coords3d& start;
    const Coords3d& end;
    const Coords3d& speed;
};

// From above the ground the step is split in time: the ball falls for the share down and rises for
// the rest, up. The other obstacles hand back a whole step at the new speed instead.
std::optional<Collision> hitGround(const BallPhysics& ball, const Step& step, bool rollingOnGround) {
    if (rollingOnGround || !GMath::Less(step.end.Z, 0)) return std::nullopt;

    const auto& [start, end, speed] = step;
    const double g = ball.gravity;
    Collision hit;
    // Below it: a board was met just where the ball came down.
    if (GMath::LessOrEqual(start.Z, 0)) {
        hit.point = start;
        hit.newSpeed = {speed.X * ball.friction, speed.Y * ball.friction, -(speed.Z * ball.elasticity)};
        hit.reflectedPoint = hit.point + hit.newSpeed;
        hit.reflectedPoint.Z += g * 0.5;
        // Speed Z -0.05 with elasticity 0.6 and gravity -0.1 comes back as 0.03, but 0.03 - 0.05
        // is below the ground, so height and speed become 0 and the ball stays down.
        if (GMath::Less(hit.reflectedPoint.Z, 0)) hit.newSpeed.Z = hit.reflectedPoint.Z = 0;
        return hit;
    }

    // Down to the ground, and with what is left of the step up again.
    const double root = GMath::Sqrt(speed.Z * speed.Z + g * -2 * start.Z);
    // Solves start.Z + speed.Z * t + g * t * t / 2 = 0 for the time of contact. From height 0.0125
    // at speed Z 0 with gravity -0.1, root is 0.05, so down and up are both 0.5.
    const double first = (-speed.Z - root) / g;
    const double down = GMath::GreaterOrEqual(first, 0) ? first : (root - speed.Z) / g;
    const double up = 1 - down;
    const double slowing = 1 - ball.windage;
    // Air slows the ball in proportion to the time: with windage 0.9 and down 0.5 the factor is 1
    // - 0.5 * 0.1 = 0.95. Friction is taken once, at the contact.
    const double contactX = speed.X * (1 - down * slowing) * ball.friction;
    const double contactY = speed.Y * (1 - down * slowing) * ball.friction;
    const double contactZ = -(ball.elasticity * (speed.Z + down * g));

    hit.point = {start.X + down * speed.X, start.Y + down * speed.Y, 0};
    hit.reflectedPoint = {hit.point.X + up * contactX, hit.point.Y + up * contactY,
                          up * contactZ + up * (up * g) * 0.5};
    hit.newSpeed = {contactX * (1 - up * slowing), contactY * (1 - up * slowing), contactZ + up * g};
    return hit;
}

// Takes the post as upright: its foot alone gives the distance seen from above, its second point
// alone the height.
std::optional<Collision> hitPost(const BallPhysics& ball, const Step& step, const std::array<Coords3d, 2>& post) {
    const auto& [start, end, speed] = step;
    const Coords3d nearest = Geometry::CalculateSegmentSegmentIntersection(start, end, post[0], post[1]).First;
    const Coords foot = post[0].Coords2d();
    if (!GMath::LessOrEqual(Geometry::calcDistanceToCompare(foot, nearest.Coords2d()), RADIUS_SQUARED) ||
        !GMath::Less(nearest.Z, post[1].Z + RADIUS))
        return std::nullopt;

    const Coords middle = Geometry::perpendicularToLine(start.Coords2d(), end.Coords2d(), foot);
    // Goes back from the middle of the chord to where the path enters the circle around the post.
    // A path that passes 0.09 from the axis gives sqrt(0.0225 - 0.0081) = 0.12, and with CLEARANCE
    // the ball stops 0.1575 before the middle.
    const double halfChord = GMath::Sqrt(RADIUS_SQUARED - Geometry::calcDistanceToCompare(foot, middle));

    Collision hit;
    hit.point = Geometry::extendSegmentOnLength(start, Coords3d(middle.X, middle.Y, GMath::Max(0.0, nearest.Z)),
                                                -(halfChord + CLEARANCE));
    // A ball that moves mainly along the pitch comes back along it, another one across it.
    const double alongX = GMath::Cos(GMath::Atan2(speed.Y, speed.X));
    const double diagonal = GMath::Sqrt(2) * 0.5;
    // Speed (0.8, 0.3) has a cosine of 0.94, above 0.71, so turn is -1: X changes its sign and Y
    // keeps it. For (0.3, 0.8) it is the other way round.
    const double turn = GMath::Greater(alongX, diagonal) || GMath::Less(alongX, -diagonal) ? -1 : 1;
    hit.newSpeed = {speed.X * turn * ball.elasticity, speed.Y * -turn * ball.elasticity, speed.Z * ball.friction};
    hit.reflectedPoint = hit.point + hit.newSpeed;
    return hit;
}

// Works like hitPost but seen from the side, so the Y of the flat points is a height. The bar has
// to run along Y and lie evenly about Y = 0, because the Y of its first end serves for both.
std::optional<Collision> hitCrossbar(const BallPhysics& ball, const Step& step, const std::array<Coords3d, 2>& bar) {
    const auto& [start, end, speed] = step;
    const auto fromSide = [](const Coords3d& point) { return Coords{point.X, point.Z}; };
    const Coords3d nearest = Geometry::CalculateSegmentSegmentIntersection(start, end, bar[0], bar[1]).First;
    const Coords axis = fromSide(bar[0]);
    if (!GMath::LessOrEqual(Geometry::calcDistanceToCompare(axis, fromSide(nearest)), RADIUS_SQUARED) ||
        !GMath::Greater(GMath::Abs(bar[0].Y) + RADIUS, GMath::Abs(nearest.Y)))
        return std::nullopt;

    const Coords middle = Geometry::perpendicularToLine(fromSide(start), fromSide(end), axis);
    const double halfChord = GMath::Sqrt(RADIUS_SQUARED - Geometry::calcDistanceToCompare(axis, middle));

    Collision hit;
    hit.point = Geometry::extendSegmentOnLength(
        start, Coords3d(middle.X, nearest.Y, GMath::Less(middle.Y, 0) ? 0 : middle.Y), -(halfChord + CLEARANCE));
    // A ball that comes mainly from above or below goes back there, or it would fall on through the bar.
    const bool isSteep = GMath::Greater(GMath::Abs(speed.Z), GMath::Abs(speed.X));
    hit.newSpeed = isSteep ? Coords3d{ball.friction * speed.X, ball.friction * speed.Y, -(ball.elasticity * speed.Z)}
                           : Coords3d{-(ball.elasticity * speed.X), ball.friction * speed.Y, ball.friction * speed.Z};
    hit.reflectedPoint = hit.point + hit.newSpeed;
    return hit;
}

// Turns the component at right angles to the surface and brakes the other two. The sides of the
// nets and the upper board share the default case, which turns Y.
Coords3d speedAfterSurface(const BallPhysics& ball, CollisionType type, const Coords3d& speed) {
    const double along = ball.friction;
    switch (type) {
        // A board is mostly the net above it. Anything harder sends each shot over the bar back across the goal.
        case CollisionType::BILLBOARD_LEFT:
        case CollisionType::BILLBOARD_RIGHT:
        case CollisionType::GATES_MESH_BACK:
            return {-(speed.X * ball.meshElasticity), speed.Y * along, speed.Z * along};
        case CollisionType::GATES_MESH_TOP:
            return {speed.X * along, speed.Y * along, -(speed.Z * ball.elasticity)};
        default:
            return {speed.X * along, -(speed.Y * ball.meshElasticity), speed.Z * along};
    }
}

std::optional<Collision> hitSurface(const BallPhysics& ball, const Step& step, CollisionType type,
                                    const std::array<Triangle3d, 2>& triangles) {
    const auto point = Geometry::getCapsuleTrianglesCollision(triangles, step.start, step.end);
    if (!point) return std::nullopt;
    const Coords3d newSpeed = speedAfterSurface(ball, type, step.speed);
    return Collision{*point, *point + newSpeed, newSpeed};
}

}  // namespace

void StadiumGeometry::add(Part part, CollisionType type, const std::vector<Coords3d>& points) {
    const bool hasAxis = type == CollisionType::POST || type == CollisionType::CROSS_BAR;
    // Four corners become two triangles that share the diagonal from the first to the third, so
    // the corners have to go round the surface.
    if (points.size() < (hasAxis ? 2 : 4)) throw std::runtime_error("an obstacle of the stadium has too few points");

    constexpr double MARGIN = 4 * RADIUS;
    const auto [left, right] = std::ranges::minmax(points, {}, &Coords3d::X);
    const auto [lower, upper] = std::ranges::minmax(points, {}, &Coords3d::Y);
    Obstacle obstacle{type, {{left.X - MARGIN, lower.Y - MARGIN}, {right.X + MARGIN, upper.Y + MARGIN}}, {}, {}};
    if (hasAxis)
        obstacle.axis = {points[0], points[1]};
    else
        obstacle.triangles = {Triangle3d{points[0], points[1], points[2]}, Triangle3d{points[0], points[2], points[3]}};
    _parts[size_t(part)].push_back(obstacle);
}

std::optional<Collision> StadiumGeometry::calcCollisions(const BallPhysics& ball, const Coords3d& start,
                                                         const Coords3d& end, const Coords3d& speed,
                                                         bool rollingOnGround) const {
    // The end alone decides what can be hit.
    const std::vector<Obstacle>* part = nullptr;
    // X is tested before Y, so a step that ends in a corner meets the obstacles of that end, not
    // the upper board. Past LOWER_LIMIT the ball is put on the ground at Y -35 without speed. The
    // empty point does not matter there: the next round ends on the limit, where nothing is hit.
    if (GMath::Less(end.X, -NEAR_END))
        part = &_parts[size_t(Part::LEFT)];
    else if (GMath::Greater(end.X, NEAR_END))
        part = &_parts[size_t(Part::RIGHT)];
    else if (GMath::Greater(end.Y, NEAR_SIDE))
        part = &_parts[size_t(Part::UPPER)];
    else if (GMath::Less(end.Y, LOWER_LIMIT))
        return Collision{{}, {end.X, LOWER_LIMIT, 0}, {}};

    const Step step{start, end, speed};
    // The ground only competes with the obstacles, since a net or board may be met before the ball
    // comes down.
    std::optional<Collision> nearest = hitGround(ball, step, rollingOnGround);
    if (!part) return nearest;

    double nearestDistance =
        nearest ? Geometry::calcDistanceToCompare(nearest->point, start) : std::numeric_limits<double>::max();
    const Box way{{std::min(start.X, end.X), std::min(start.Y, end.Y)},
                  {std::max(start.X, end.X), std::max(start.Y, end.Y)}};
    for (const Obstacle& obstacle : *part) {
        const Box& reach = obstacle.reach;
        if (way.max.X < reach.min.X || way.min.X > reach.max.X || way.max.Y < reach.min.Y || way.min.Y > reach.max.Y)
            continue;
        const std::optional<Collision> hit = obstacle.type == CollisionType::POST ? hitPost(ball, step, obstacle.axis)
                                             : obstacle.type == CollisionType::CROSS_BAR
                                                 ? hitCrossbar(ball, step, obstacle.axis)
                                                 : hitSurface(ball, step, obstacle.type, obstacle.triangles);
        if (!hit) continue;
        const double distance = Geometry::calcDistanceToCompare(hit->point, start);
        if (!GMath::Less(distance, nearestDistance)) continue;
        nearest = hit;
        nearestDistance = distance;
    }
    return nearest;
}

Coords3d StadiumGeometry::getNextPointCheckCollision(const BallPhysics& ball, const Coords3d& start,
                                                     const Coords3d& end, Coords3d& speed, bool rollingOnGround) const {
    // Kept before the bounces overwrite speed; the way out after the last bounce needs it.
    const double fall = GMath::Min(speed.Z, 0.0);
    Coords3d from = start;
    Coords3d to = end;
    for (int bounces = 0; bounces < MAX_BOUNCES; ++bounces) {
        const auto collision = calcCollisions(ball, from, to, speed, rollingOnGround);
        if (!collision) {
            speed = ball.getNextSpeed(speed, rollingOnGround);
            return to;
        }
        // The rest of the step, from the obstacle on, may hit the next one.
        speed = collision->newSpeed;
        from = collision->point;
        to = collision->reflectedPoint;
    }
    // Caught between obstacles, it falls down along them.
    speed = {0, 0, rollingOnGround ? 0 : fall + ball.gravity};
    // The lower of the two heights counts, so a ball on its way from 1.2 up to 1.5 stays at 1.2,
    // with gravity alone as its speed.
    return {to.X, to.Y, GMath::Max(GMath::Min(start.Z, end.Z), 0.0)};
}

}  // namespace engine
