/*
 * Sends the referee to a point 15 from the ball, on the line from the ball to where he stands. A
 * run under way is not corrected, so he answers the ball's movement only after arriving.
 */
#include "engine/ball/Ball.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/units/State.h"
#include "engine/units/Unit.h"

namespace engine {

namespace {

constexpr double DISTANCE_TO_BALL = 15;
constexpr double MAX_X = 30;
constexpr double MAX_Y = 15;
constexpr double WORTH_RUNNING_SQUARED = 16;

}  // namespace

void RefereeBehavior::update() {
    if (_unit.isScripted || !_unit.isStands()) return;

    Coords place =
        Geometry::getCircleAndLineFromCenterIntersection(_ball.Coords().Coords2d(), _unit.coords, DISTANCE_TO_BALL);
    // Each axis is cut by itself, so the distance can change. With the ball at (50, 0) and him at
    // the centre, X 35 becomes 30 and he stays 20 away.
    place.X = Geometry::clamp(place.X, -MAX_X, MAX_X);
    place.Y = Geometry::clamp(place.Y, -MAX_Y, MAX_Y);

    // A place no more than 4 away is not worth a run, 4 * 4 being 16.
    if (place != _unit.Waypoint() &&
        GMath::Greater(Geometry::calcDistanceToCompare(_unit.coords, place), WORTH_RUNNING_SQUARED))
        _unit.setTrajectoryToWaypoint(place, RunningType::REFEREE_SPEED);
    else
        _unit.setRunningType(RunningType::ON_FOOT);
}

}  // namespace engine
