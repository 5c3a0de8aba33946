/*
 * Takes a unit along its run by one point for each call of move() and keeps speed, sight and
 * instant state in step. The setTrajectory methods replace the run and start it from its first
 * point, and Stop() ends it once the points are used up. An action given to SetInstantState may
 * stun the unit, which swaps its run for a stopping path. The behaviour state lies inside the unit
 * in _anyState, with _state pointing at it.
 */
#include "engine/units/Unit.h"

#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// For how many frames an action stuns the unit; 0: not at all.
int getShockOf(InstantUnitState state) {
    using enum InstantUnitState;
    switch (state) {
        case TRY_HANDLE_BALL:
            return 2;
        case WALL_JUMP:
            return 5;
        case SHOT:
        case GOAL_KICK:
        case GOAL_KICK_FROM_HAND:
        case PASS_FROM_HAND:
        case CROSS_KICK:
            return 7;
        case TACKLING_FAIL_DEFENDER:
        case TACKLING_FOUL_ATTACKER:
        case TACKLING_FOUL_DEFENDER:
            return 8;
        case GET_BALL:
        case PUT_BALL:
            return 9;
        case CAUGHT_BALL:
        case CAUGHT_BALL_HIGH:
        case PARRY_BALL:
        case PARRY_HIGH_BALL:
        case GK_JUMP:
        case TACKLING_SUCCESS_ATTACKER:
        case ONE_ON_ONE_GK_TAKES_BALL:
        case ONE_ON_ONE_GK_MISS:
        case GK_PENALTY_JUMP:
        case PENALTY_PARRY_BALL:
            return 10;
        case PENALTY_SHOT:
            return 15;
        case REFEREE_SHOW_SIDE_LEFT:
        case REFEREE_SHOW_SIDE_RIGHT:
            return 16;
        case PANENKA_SHOT:
            return 18;
        case GOAL_SAD:
            return 20;
        case GOAL_HAPPY_STAND:
            return 30;
        default:
            return 0;
    }
}

}  // namespace

Unit::Unit(TimeGenerator& generator) : _generator(generator), _unitSpeed(generator.Config()) {}

Unit::~Unit() = default;

void Unit::setState(const AnyState& newState) {
    // Only the kind is compared, so a state of the kind already held is dropped even if its
    // members differ. This also rules out that newState is the very object that emplace destroys
    // below.
    if (newState.index() == _anyState.index()) return;
    // The visit finds the concrete kind, so that _state can point at the new object as a State.
    // The old one is gone afterwards, even if its own update() made this call.
    std::visit([this]<class Kind>(const Kind& state) { _state = &_anyState.emplace<Kind>(state); }, newState);
}

bool Unit::hasSimpleState() const { return _state->isSimple(); }

void Unit::SetInstantState(InstantUnitState state) {
    _instantState = state;
    if (state == InstantUnitState::STRUGGLE_FOUL_SUFFERER)
        _generator.CurrentState().ball.SetLastTouchPlayer(asFootballer());
    // Comes before the stun, so that the speed is already gone when setShock plans the stopping
    // path.
    if (state == InstantUnitState::GET_BALL || state == InstantUnitState::PUT_BALL) Stop();
    if (const int shock = getShockOf(state)) setShock(shock);
}

void Unit::SetSightDirection(engine::SightDirection direction) {
    using enum engine::SightDirection;
    // For the right team its own tribune is the right one and the enemy's the left; for the left
    // team it is the other way round. A unit that is no footballer has no such side, and its sight
    // point then stays as it was.
    if (direction == TEAM_TRIBUNE || direction == ENEMY_TRIBUNE)
        if (const FootballerOnField* footballer = asFootballer())
            direction = footballer->team.IsRight() == (direction == TEAM_TRIBUNE) ? RIGHT_TRIBUNE : LEFT_TRIBUNE;
    _sightDirection = direction;

    // Sets the point for this moment only; UpdateSight moves it along in later frames.
    switch (direction) {
        case DIRECT:
            _sightOnPoint = coords + MoveDirection();
            break;
        case BALL:
            _sightOnPoint = _generator.CurrentState().ball.Coords().Coords2d();
            break;
        case REFEREE:
            _sightOnPoint = _generator.CurrentState().referee.coords;
            break;
        case UPPER_TRIBUNE:
            _sightOnPoint = coords + Coords{0, 1};
            break;
        case UNDER_TRIBUNE:
            _sightOnPoint = coords - Coords{0, 1};
            break;
        case LEFT_TRIBUNE:
            _sightOnPoint = coords - Coords{1, 0};
            break;
        case RIGHT_TRIBUNE:
            _sightOnPoint = coords + Coords{1, 0};
            break;
        default:
            break;
    }
}

void Unit::UpdateSight() {
    using enum engine::SightDirection;
    if (_unitSpeed.isRunning()) {
        // A tribune or the referee is forgotten as soon as the unit runs: it then looks ahead, or
        // at the ball when strafing. DIRECT stays DIRECT even in a strafing run.
        if (_sightDirection == DIRECT)
            _sightOnPoint = coords + MoveDirection();
        else
            SetSightDirection(_instantState == InstantUnitState::RUN_STRAFE_FOR_BALL ? BALL : DIRECT);
        return;
    }

    const FootballerOnField* footballer = asFootballer();
    // A standing goalkeeper watches the ball without being told to. For others DIRECT leaves the
    // point where it was, as it does for the tribunes.
    const bool watchesBall =
        _sightDirection == BALL || (_sightDirection == DIRECT && footballer && footballer->isGoalkeeper());
    if (watchesBall)
        _sightOnPoint = _generator.CurrentState().ball.Coords().Coords2d();
    else if (_sightDirection == REFEREE)
        _sightOnPoint = _generator.CurrentState().referee.coords;
}

void Unit::setShock(int newShockCount) {
    _shockCount = newShockCount;
    // As long as this is above 0, ClearWaypoint does nothing and so cannot remove the stopping
    // path.
    _slowpokeCount = newShockCount;
    setTrajectory(calcStopTrajectory());
}

void Unit::setRunningType(RunningType runningType, double mod) { _unitSpeed.setRunningSpeed(runningType, mod); }

void Unit::setRunningSpeed(double share, double mod) { _unitSpeed.setRunningSpeed(share, mod); }

void Unit::setTrajectory(const UnitTrajectory& trajectory) {
    // Point 0 is where the unit stands. move() counts up before it reads, so the first step goes
    // to point 1.
    _currentPointNumber = 0;
    _run.set(trajectory);
}

void Unit::setTrajectoryToWaypoint(const Coords& newWaypoint) {
    plan(_run, newWaypoint, RunningSpeed());
    _currentPointNumber = 0;
}

void Unit::setTrajectoryToWaypoint(const Coords& newWaypoint, double speedShare) {
    // Has to come first, because the planning reads RunningSpeed().
    setRunningSpeed(speedShare);
    setTrajectoryToWaypoint(newWaypoint);
}

void Unit::setTrajectoryToWaypoint(const Coords& newWaypoint, RunningType runningType) {
    setRunningType(runningType);
    setTrajectoryToWaypoint(newWaypoint);
}

void Unit::putTo(const Coords& newCoords) {
    coords = newCoords;
    // Both counts go first: with _slowpokeCount left above 0, ClearWaypoint would keep the old run
    // and the unit would go on along it from its new place.
    _shockCount = 0;
    _slowpokeCount = 0;
    ClearWaypoint();
    Stop();
}

void Unit::ClearWaypoint() {
    if (_slowpokeCount != 0) return;
    _run.clear(coords);
    _currentPointNumber = 0;
}

void Unit::Stop() {
    // Only the two running states turn into STAND; an action such as a shot keeps its own.
    if (_instantState == InstantUnitState::RUN_STRAIGHT || _instantState == InstantUnitState::RUN_STRAFE_FOR_BALL)
        _instantState = InstantUnitState::STAND;
    _unitSpeed.Stop();

    // Emptied first: what is called may stop the unit again.
    for (const auto& action : std::exchange(OnStop, {})) action();
}

void Unit::move() {
    // Counted down before the step, so a stun of 2 is over in the second move().
    if (_shockCount > 0) --_shockCount;
    if (_slowpokeCount > 0) --_slowpokeCount;

    if (!isStands()) {
        ++_currentPointNumber;
        // Relies on isStands() having found a next point: the operator neither checks the number
        // nor works out a point that is still to come.
        const UnitMovement& point = _run[_currentPointNumber];
        _unitSpeed.setCurrentSpeed(point);
        coords = point.Coords;
    } else if (_unitSpeed.isRunning()) {
        // The last point leaves the unit with its speed. The frame after it ends the run here and
        // calls the OnStop actions.
        Stop();
    }

    // Also reached right after Stop(), while other instant states are left alone. While the match
    // runs the flag is true for whoever is not in the attacking team, the referee included.
    if (_instantState == InstantUnitState::STAND) {
        const CurrentStateOnField& pitch = _generator.CurrentState();
        const FootballerOnField* footballer = asFootballer();
        const bool attacks = footballer && &footballer->team == pitch.TeamAttack();
        resetInstantState(!attacks && pitch.MatchIsRunning());
    }
    UpdateSight();
}

void Unit::resetInstantState(bool runStraightForBall) {
    if (_unitSpeed.isStanding()) {
        _instantState = InstantUnitState::STAND;
        // UpdateSight follows in move() and then looks up where the ball is.
        if (runStraightForBall) _sightDirection = engine::SightDirection::BALL;
    } else {
        // With the flag set the unit strafes, without it it runs straight.
        _instantState = runStraightForBall ? InstantUnitState::RUN_STRAFE_FOR_BALL : InstantUnitState::RUN_STRAIGHT;
    }
}

int Unit::getTimeToPoint(const Coords& waypoint, double speed) const {
    const Coords way = waypoint - coords;
    double left = Geometry::calcDistance(coords, waypoint);
    // The cosine of the turn that he has to make; the sharper, the more of his speed is lost.
    const double turn = (MoveDirection().X * way.X + MoveDirection().Y * way.Y) / way.Length();
    const double power = GMath::Less(turn, 0) ? 1.5 : 2;
    // 0 when the way lies straight ahead or straight behind, 1 when it lies square to the
    // movement.
    const double sideways = GMath::Pow(1 - GMath::Pow(GMath::Abs(turn), power), 1 / power);

    // The part of the present speed that helps at the start. Straight ahead keeps all of it and a
    // turn about gives minus all of it; a cosine of 0.6 keeps 0.6 - 0.8 * 0.67, about 0.06.
    double step = turn * CurrentSpeed() - sideways * 0.67 * CurrentSpeed();
    int frames = 0;
    // Counts the frames of speeding up one by one. A negative step makes the way longer at first,
    // which is the cost of turning.
    while (GMath::Greater(left, 0) && GMath::Less(step, speed)) {
        // Each frame adds 30% of the full speed. From rest at speed 1 the steps are 0.3, 0.6, 0.9
        // and 1, so 2.8 is covered in 4 frames.
        step = GMath::Min(speed * 0.3 + step, speed);
        left = left - step;
        ++frames;
    }
    // The rest goes at full speed: of a way of 10 there are 7.2 left, so 8 more frames and 12 in
    // all. If the loop went past the point, the quotient lies between -1 and 0 and rounds up to 0.
    return frames + GMath::Ceil(left / speed);
}

bool Unit::isInTime(const Coords& waypoint, double speed, int frames) const {
    // Turning and speeding up only cost time.
    const double reach = speed * frames;
    // Compares squares, which spares the frame count for points that are out of reach even at full
    // speed.
    return Geometry::calcDistanceToCompare(coords, waypoint) <= reach * reach &&
           getTimeToPoint(waypoint, speed) <= frames;
}

void Unit::RoundToDigits() {
    coords.RoundToDigits();
    _unitSpeed.RoundToDigits();
    // A run still unfinished is worked out to its end here, before its points are rounded.
    _run.RoundToDigits();
}

}  // namespace engine
