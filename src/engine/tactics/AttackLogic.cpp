/*
 * Places a team's footballers while it attacks. Each iterate first spreads the lines between a
 * back and a front line, writing the result into the footballers' attackCoords, and then sends the
 * idle ones to waypoints derived from these places, so the two steps can't be swapped.
 */
#include "engine/tactics/AttackLogic.h"

#include "engine/config/Configuration.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/GameLogic.h"
#include "engine/tactics/ShiftRatios.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

NewAttackLogic::NewAttackLogic(TeamLogic& teamLogic, CurrentStateOnField& currentState)
    : _teamLogic(teamLogic), _currentState(currentState) {
    const Configuration& config = currentState.Generator().Config();
    const TeamOnField& team = teamLogic.Team();
    const double depth = config.MaxAttacking_attack - config.MaxDefensive_attack;
    // A tactic of 0 gives the most defensive line and 100 the most attacking: between -30 and 10,
    // a tactic of 25 gives -20. The right team gets the mirrored 20.
    _backLineInAttack = config.MaxDefensive_attack + depth * team.order.Tactic.GeneralTactic / 100;
    if (team.IsRight()) inverseBackLine();
}

void NewAttackLogic::inverseBackLine() { _backLineInAttack = -_backLineInAttack; }

void NewAttackLogic::iterate() {
    updateRequiredLinesInAttacking();
    sendFootballersToAttack();
}

void NewAttackLogic::updateRequiredLinesInAttacking() {
    const TeamOnField& team = _teamLogic.Team();
    const double front = team.getFrontLine(_currentState.ball);
    const double back = team.getBackLine(_backLineInAttack, front);
    // Signed, so the same formula serves a team that attacks towards -x. From -20 to 40 with a
    // ratio of 0.5 the step is 30, and the lines stand at -20, 10 and 40.
    const double step = (front - back) * _currentState.Generator().Config().AttackingLineRatio;

    // A line without footballers keeps its place.
    for (size_t i = 0; i < team.Lines().size(); ++i)
        for (FootballerOnField* footballer : team.Lines()[i])
            footballer->tacticPositions.attackCoords.X = step * double(i) + back;
}

void NewAttackLogic::sendFootballersToAttack() {
    const TeamOnField& team = _teamLogic.Team();
    const Coords ball = _currentState.ball.Coords().Coords2d();
    const ShiftRatioKeeper& keeper = getShiftByBall(ATTACK_SHIFT_RATIOS, team, ball);

    for (FootballerOnField* footballer : _teamLogic.getIdleFootballers()) {
        if (footballer->IsInterceptor() || footballer->isPassReceiver) {
            // The choice is made afresh, and the man it yields is the one sent to the ball. If it
            // yields nobody, this footballer gets an ordinary waypoint below.
            _teamLogic.SetInterceptor(_teamLogic.getInterceptorFootballer());
            if (const auto& interceptor = _teamLogic.Interceptor()) {
                interceptor->Footballer->setTrajectoryToWaypoint(interceptor->InterceptionCoords, RunningType::AVERAGE);
                continue;
            }
        }
        footballer->setTrajectoryToWaypoint(getAttackWaypoint(*footballer, ball, keeper), RunningType::AVERAGE);
    }
}

Coords NewAttackLogic::getAttackWaypoint(FootballerOnField& footballer, const Coords& ball,
                                         const ShiftRatioKeeper& keeper) const {
    const TacticPositions& places = footballer.tacticPositions;
    if (footballer.position == Positions::GK) {
        // Mirrored for the right team, so that negative means the own half: the goalkeeper stays
        // at his defending place until the ball reaches the middle line.
        const double ballX = _teamLogic.Team().IsLeft() ? ball.X : -ball.X;
        return GMath::Less(ballX, 0) ? places.defendCoords : places.attackCoords;
    }
    // An opening point is returned as it comes, without the shift, the field limits and the
    // offside correction below.
    if (places.tryOpening)
        return _currentState.Generator().GameLogic().getBestOpeningCoords(footballer, footballer.coords, 10);

    Coords waypoint = keeper.shift(footballer.position, places.attackCoords, ball);
    // The shift may carry him off the pitch, so the limits come first and the offside correction
    // works on a point within them.
    Geometry::putCoordsToFieldLimits(waypoint);
    _currentState.moveCoordsFromOffside(waypoint);
    return waypoint;
}

}  // namespace engine
