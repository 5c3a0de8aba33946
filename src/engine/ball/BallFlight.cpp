/*
 * Turns kicks and deflections into planned paths. Most sendings work out a starting speed in
 * metres a physics step, hand it to planTrajectory and finish with updateState; a curling ball has
 * its waypoints written directly instead. The speeds come from solving the step formulas of
 * BallPhysics backwards, so a change to how a ball slows down there has to be followed here.
 * Nothing here sets _speed: it is worked out from the waypoints once move() runs.
 */
#include "engine/ball/Ball.h"
#include "engine/math/Geometry.h"
#include "engine/math/Geometry3d.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr int MAX_FRAMES = 2000;  // No time is longer, so no ball is planned further.

// Rounds down and adds one, within 1 to 2000: 10 m at 0.6 a frame is 16.67, so 17 frames. Even no
// distance takes one frame, and the later divisions by the number of steps need that.
int framesForDistance(double distance, double speed) {
    return std::min(GMath::Floor(distance / speed), MAX_FRAMES - 1) + 1;
}

// How far a ball gets that bounces once, after so many physics steps, and then flies on to the last step: in lengths of
// its first step.
double distanceFactorWithBounce(const BallPhysics& ball, double bounce, double last) {
    const auto fraction = [](double steps) { return steps - std::trunc(steps); };
    const int stepsBefore = GMath::Floor(bounce);
    const int steps = GMath::Floor(last);
    const double slowed = GMath::Pow(ball.windage, stepsBefore);

    // The whole steps before the bounce form a geometric series, and the step of the bounce is
    // split between both parts. With windage 0.99, friction 0.97, a bounce at 2.5 and 6 steps: 1 +
    // 0.99 + 0.49 before, 0.49 + 0.97 + 0.96 + 0.95 after, so 2.48 + 0.97 * 3.37 = 5.75.
    const double before = (1 - slowed) / (1 - ball.windage) + fraction(bounce) * slowed;
    double after = (1 - fraction(bounce)) * slowed;
    for (int i = 1; i < steps - stepsBefore; ++i) after += GMath::Pow(ball.windage, i + stepsBefore);
    after += fraction(last) * GMath::Pow(ball.windage, steps + 1);
    return before + ball.friction * after;
}

}  // namespace

void Ball::sendByAirTo(FootballerOnField* kicker, const Coords3d& target, Frames frames, CurveType curve,
                       bool interceptable, BallSendType sendType) {
    if (curve == CurveType::DIRECT)
        planTrajectory(_physics.getSpeedByAir(_coords, target, frames.count), frames.count);
    else
        calcPathOfCurlerBall(target, frames.count, curve);
    updateState(kicker, interceptable, sendType);
}

void Ball::sendByAirTo(FootballerOnField* kicker, const Coords3d& target, AverageSpeed speed, CurveType curve,
                       bool interceptable, BallSendType sendType) {
    sendByAirTo(kicker, target, Frames{getIterationsToPoint(target, speed.speed)}, curve, interceptable, sendType);
}

void Ball::sendByAirTo(FootballerOnField* kicker, const Coords3d& speedInFrame, bool interceptable,
                       BallSendType sendType) {
    planTrajectory(speedInFrame / 3, 10);
    updateState(kicker, interceptable, sendType);
}

void Ball::sendByGroundTo(FootballerOnField* kicker, const engine::Coords& target, Frames frames, bool interceptable,
                          BallSendType sendType) {
    // The speed suits a ball that lies on the ground: in the air windage would slow it instead of
    // friction, and it would get to another place.
    planTrajectory(_physics.getSpeedByGround(_coords.Coords2d(), target, frames.count), frames.count);
    updateState(kicker, interceptable, sendType);
}

void Ball::sendByGroundTo(FootballerOnField* kicker, const engine::Coords& target, AverageSpeed speed,
                          bool interceptable, BallSendType sendType) {
    sendByGroundTo(kicker, target, Frames{getIterationsToPoint(Coords3d(target), speed.speed)}, interceptable,
                   sendType);
}

int Ball::getIterationsToPoint(const Coords3d& point, double speed) const {
    return framesForDistance(Geometry::calcDistance(_coords.Coords2d(), point.Coords2d()), speed);
}

void Ball::calcPathOfCurlerBall(const Coords3d& target, int iterations, CurveType curve) {
    constexpr double BEND = 0.12;  // Of the distance, sideways.
    constexpr double SPIN = 15;

    const engine::Coords from = _coords.Coords2d();
    const engine::Coords to = target.Coords2d();
    const double side = curve == CurveType::LEFT ? 1 : -1;
    const double angle = GMath::Atan2(to.Y - from.Y, to.X - from.X) + side * (GMath::PI * 0.5);
    const double bend = Geometry::calcDistance(from, to) * BEND;
    // Example: from (0, 0) to (20, 0) with LEFT the angle is 90 degrees and the bend 2.4, so the
    // path is drawn towards (10, 2.4); with RIGHT it is (10, -2.4).
    const engine::Coords bendTowards{(from.X + to.X) * 0.5 + bend * GMath::Cos(angle),
                                     (from.Y + to.Y) * 0.5 + bend * GMath::Sin(angle)};
    _spin = {0, 0, -side * SPIN};

    // It follows the curve whatever stands in its way.
    const double steps = 3 * iterations;
    const double gravity = _physics.gravity;
    // Over n steps the height changes by n * v + g * n * n / 2, where v is the first speed. Solved
    // for v, this brings the ball to the target's height at the last step.
    double speedZ = (target.Z - _coords.Z) / steps + gravity * steps * -0.5;
    double z = _coords.Z;
    int step = 0;
    // The other sendings get this from planTrajectory, which is not called here.
    _movingToPassPoint = false;
    _trajectory.resize(size_t(std::max(iterations, 0)));
    for (BallWaypoint& waypoint : _trajectory)
        for (Coords3d& point : waypoint.Points) {
            const engine::Coords ground = Geometry::beziersInterpolation(from, to, bendTowards, ++step / steps);
            z = z + (speedZ + gravity * 0.5);
            speedZ = speedZ + gravity;
            point = {ground.X, ground.Y, z};
        }
}

void Ball::sendWithBounceTo(FootballerOnField* kicker, const Coords3d& target, Frames frames, bool interceptable,
                            BallSendType sendType) {
    const double steps = 3 * frames.count;
    const double g = _physics.gravity;
    const double e = _physics.elasticity;

    double bounce, speedZ;
    if (_coords.Z > GMath::EPSILON) {
        // The unknown is the speed u at which the ball leaves the ground again. The second flight
        // lasts -2u / g steps, so the first has steps + 2u / g, and it must land at a speed of -u
        // / e. Put into the height of the first flight, that is a quadratic equation for u. down
        // leads from u back to the starting speed, counted downwards; its larger value is the
        // lower of the two possible throws.
        const auto up = Geometry::solveQuadraticEquation(-(2 / g) * (1 / e + 1), (1 / e + 2) * -steps,
                                                         _coords.Z + g * steps * steps * -0.5);
        const auto down = [&](double rise) { return (1 / e) * rise + g * ((rise + rise) / g + steps); };
        speedZ = -GMath::Max(down(up.First), down(up.Second));
        const auto contact = Geometry::solveQuadraticEquation(g, speedZ, _coords.Z);
        bounce = GMath::Max(contact.First, contact.Second);
    } else {
        // Each flight lasts e times as long as the one before.
        bounce = (e - 1) * steps / (GMath::Pow(e, 2) - 1);
        // With elasticity 0.5 and 9 frames there are 27 steps: the bounce comes at 18 and the
        // second flight lasts 9. Leaving at 18 * 0.03 / 2 = 0.27, the ball is down again after
        // just 18 steps.
        speedZ = bounce * g * -0.5;
    }
    if (std::isnan(speedZ)) {  // Nothing slows its bounces.
        // With elasticity 1 the formula for a ball on the ground divides 0 by 0. This call runs
        // updateState itself, so the method must return after it.
        sendByAirTo(kicker, target, frames, CurveType::DIRECT, interceptable, sendType);
        return;
    }

    const double factor = distanceFactorWithBounce(_physics, bounce, steps);
    const Coords3d speed{(target.X - _coords.X) / factor, (target.Y - _coords.Y) / factor, speedZ};
    planTrajectory(speed, frames.count);
    updateState(kicker, interceptable, sendType);
}

double Ball::getGamma() const { return GMath::Atan2(_speed.Y, _speed.X); }

Coords3d Ball::getNewSpeedByAnglesAndDamping(double beta, double gamma, double damping) const {
    const double length = _speed.Length();
    return {length * damping * GMath::Cos(gamma) * GMath::Cos(beta), length * damping * GMath::Sin(gamma),
            length * damping * GMath::Sin(beta)};
}

// Names no kicker, so the last toucher and the assistant stay, whereas reflectTo counts as a touch
// by its footballer.
void Ball::changeDirection(double beta, double gamma, double damping) {
    sendByAirTo(nullptr, getNewSpeedByAnglesAndDamping(beta, gamma, damping), true, BallSendType::None);
}

void Ball::reflectTo(FootballerOnField* footballer, const Coords3d& target, double damping) {
    // A slow deflection near the ground bounces once on its way: rolling as far in that time it would leave like a
    // bullet, and flying it would go up like a candle.
    constexpr int FRAMES_IN_THE_AIR = 8, SLOWEST = 15;  // Even off a ball that hardly moved.
    constexpr double LOW = 1;
    // Upwards too it takes its time: a ball tipped over the bar from near the line mainly rises.
    const double distance = Geometry::calcDistance(_coords, target);
    // Example: 3 m at a damped speed of 0.25 give 13 frames, and a ball 0.3 m high is sent with a
    // bounce. At 0.5 it is 7 frames and a direct flight.
    const int frames = std::min(framesForDistance(distance, _speed.Length() * damping), SLOWEST);
    if (frames > FRAMES_IN_THE_AIR && _coords.Z < LOW)
        sendWithBounceTo(footballer, target, Frames{frames}, true, BallSendType::None);
    else
        sendByAirTo(footballer, target, Frames{frames}, CurveType::DIRECT, true, BallSendType::None);
}

void Ball::reflectTo(FootballerOnField* footballer, double beta, double gamma, double damping) {
    sendByAirTo(footballer, getNewSpeedByAnglesAndDamping(beta, gamma, damping), true, BallSendType::None);
}

void Ball::rebound(const FootballerOnField& footballer, double angle) {
    const double speed = (footballer.CurrentSpeed() + _speed.Length()) / 3;
    // Sent off level and with no kicker noted. After these five frames moveByTrajectory plans on.
    planTrajectory({GMath::Cos(angle) * speed, GMath::Sin(angle) * speed, 0}, 5);
    updateState(nullptr, true, BallSendType::None);
}

}  // namespace engine
