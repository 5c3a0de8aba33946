/*
 * Carries out what units do by themselves in each frame, mostly by comparing positions and
 * planning a new run. Marking plans anew in every free frame, following only when the present run
 * ends too far off, and fidgeting only after arrival. Some constructors already act on the
 * footballer, so a state should be made only when it is to be used at once.
 */
#include "engine/units/State.h"

#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

void DefendingGateState::update() {
    constexpr double MAX_Y = 2.44;
    if (_footballer.isScripted || _footballer.IsInterceptor() || _footballer.ShockCount() > 0 ||
        _footballer.SlowpokeCount() > 0)
        return;

    const double ballY = _generator.CurrentState().ball.Coords().Y;
    const double step = _footballer.UnitSpeed().getSpeedByRunningType(RunningType::AVERAGE, 1) / 3;
    // Small offsets are ignored, so he does not start a run for every slight move of the ball. The
    // ball's own Y is compared, but the place is limited: for a ball at Y 10 he goes to 2.44.
    if (GMath::Greater(GMath::Abs(_footballer.coords.Y - ballY), step))
        _footballer.setTrajectoryToWaypoint(
            {_footballer.tacticPositions.defendCoords.X, Geometry::clamp(ballY, -MAX_Y, MAX_Y)}, RunningType::AVERAGE);
}

void FidgetyState::update() {
    if (!_unit.isStands()) return;
    const CurrentStateOnField& pitch = _generator.CurrentState();
    Coords place = pitch.inverseCoords(_fidgetyFigure->getRandomCoords(_generator.Random()).Coords2d());
    // Changes place itself, so it has to come before the run is planned.
    pitch.moveCoordsFromOffside(place);
    _unit.setTrajectoryToWaypoint(place, _speedRatio);
}

void ToBallState::update() {
    constexpr double REACHED_SQUARED = 0.4 * 0.4;
    const Ball& ball = _generator.CurrentState().ball;
    // While the ball lies still he gets no new run, and the state is not left either.
    if (ball.isZeroSpeed()) return;

    const Coords place = ball.Coords().Coords2d();
    if (GMath::Greater(Geometry::calcDistanceToCompare(_unit.coords, place), REACHED_SQUARED)) {
        // With the speed that he has: setting it anew would count his speed modifier once more in each frame.
        _unit.setTrajectoryToWaypoint(place);
        return;
    }
    // Either call destroys this state, because the unit holds it in place, so no member may be
    // used afterwards.
    if (_unit.asFootballer())
        _unit.setState(SimpleState());
    else
        _unit.setState(RefereeBehavior(ball, _unit));
}

CoveringState::CoveringState(FootballerOnField& footballer, FootballerOnField& covered)
    : _footballer(footballer), _covered(covered) {
    // An enemy has one marker at a time. The former one goes back to SimpleState before coveredBy
    // is overwritten, as he could not be found through it later.
    if (FootballerOnField* former = covered.coveredBy) {
        former->setState(SimpleState());
        // The same footballer gets a new run below and needs no stop. Scripted players and
        // interceptors keep the run that they are on.
        if (former != &footballer && !former->isScripted && !former->IsInterceptor())
            former->setTrajectory(former->calcStopTrajectory());
    }
    covered.coveredBy = &footballer;

    footballer.SetInstantState(InstantUnitState::RUN_STRAFE_FOR_BALL);
    footballer.setRunningType(RunningType::AVERAGE);
    setCoverWaypoint();
}

void CoveringState::setCoverWaypoint() {
    if (_footballer.isScripted) return;
    // Between the enemy and the goal, the closer to him the nearer that is.
    const Coords goal = _footballer.team.Gates().Center;
    // The end of the enemy's run and not his present place, so the marker heads for where he will
    // be. Asking for it works out that whole run.
    const Coords enemy = _covered.Waypoint();
    // An enemy 40 from the goal is covered 6 in front of him, one 10 away 1.5.
    const Coords place =
        Geometry::getCircleAndLineFromCenterIntersection(enemy, goal, Geometry::calcDistance(enemy, goal) * 0.15);
    _footballer.setTrajectoryToWaypoint(place, RunningType::AVERAGE);
}

void CoveringState::update() {
    // A slowed marker keeps the run that he has until the count is over.
    if (_footballer.SlowpokeCount() > 0 || _footballer.isScripted) return;
    setCoverWaypoint();
    _footballer.setRunningType(RunningType::AVERAGE);
}

FollowState::FollowState(TimeGenerator& generator, FootballerOnField& footballer, Unit& pursued, double speedRatio,
                         double distance)
    : _generator(generator), _footballer(footballer), _pursued(pursued), _speedRatio(speedRatio), _distance(distance) {
    footballer.setRunningType(RunningType::AVERAGE);
}

void FollowState::update() {
    // The circle lies on the follower's side and touches the pursued. With the pursued at (0, 0),
    // the follower at (10, 0) and a distance of 3 its centre is (3, 0), and it reaches from X 0 to
    // 6.
    const Coords center = Geometry::setSegmentLength(_pursued.coords, _footballer.coords, _distance);
    const Circle near(center.X, center.Y, _distance);
    // The end of his run counts, not where he is now. Otherwise a new random point would be drawn
    // in every frame until he got there.
    if (near.isCoordsIn(_footballer.Waypoint())) return;
    _footballer.setTrajectoryToWaypoint(near.getRandomCoords(_generator.Random()).Coords2d(), _speedRatio);
}

InWallState::InWallState(FootballerOnField& footballer) : _footballer(footballer) {
    footballer.setRunningType(RunningType::AVERAGE);
}

void InWallState::update() {
    // The flag lets IDLE_WALL be set once only, so that a later action such as a jump is not
    // overwritten.
    if (_standInWall || !_footballer.isStands()) return;
    _standInWall = true;
    _footballer.SetInstantState(InstantUnitState::IDLE_WALL);
}

}  // namespace engine
