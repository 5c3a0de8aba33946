/*
 * Works out, once per candidate, the distances of a pass and how long ball and receiver need,
 * bending the ball's speed within limits to suit his run. PassRating judges these numbers and
 * passTo plays them.
 */
#include "engine/tactics/PassPoint.h"

#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/TeamOnField.h"
#include "engine/units/FootballerOnField.h"

namespace engine {
namespace {

constexpr double SLOWEST = 0.9, FASTEST = 1.1, ALONG_GROUND = 1.2;  // Of the usual speed of a pass.

bool fliesHigh(const BallPhysics& physics, const PassPoint& pass, const Coords& ballCoords) {
    return physics.anyOfFlight(
        Coords3d(ballCoords), Coords3d(pass.coords), pass.iterations,
        [](const Coords3d& point, int) { return GMath::Greater(point.Z, Ball::REACHABLE_HEIGHT); });
}

}  // namespace

PassPoint::PassPoint(const Coords& ballCoords, const Coords& passCoords, FootballerOnField& receiver)
    : coords(passCoords), comradeToPass(&receiver), distance(Geometry::calcDistance(ballCoords, passCoords)),
      distanceToGate(Geometry::getDistanceToGates(passCoords, receiver.team.enemyTeam->Gates())),
      passDistX(receiver.team.IsLeft() ? passCoords.X - ballCoords.X : ballCoords.X - passCoords.X) {
    double speed = Configuration::getPassSpeedByDistance(Geometry::calcDistance(ballCoords, receiver.coords));
    const int runTime = receiver.getTimeToPoint(passCoords, receiver.getSpeedByRunningType(RunningType::AVERAGE));
    deltaTime = runTime - 1 - GMath::Ceil(distance / (speed * SLOWEST));
    // For 17 metres at a usual speed of 1 and a run of 12 frames, 1.42 is cut to 1.1, which gives
    // 16 frames. A receiver who is too late gets the usual speed.
    if (deltaTime <= 1) speed = Geometry::clamp(distance / runTime, speed * SLOWEST, speed * FASTEST);

    iterations = GMath::Ceil(distance / speed);
    groundIterations = GMath::Ceil(distance / (speed * ALONG_GROUND));
    // Must follow the line that sets iterations, because fliesHigh traces the flight with them.
    passByAir = GMath::Greater(distance, LONGEST_ALONG_GROUND) &&
                fliesHigh(receiver.Generator().Config().ballPhysics, *this, ballCoords);
}

}  // namespace engine
