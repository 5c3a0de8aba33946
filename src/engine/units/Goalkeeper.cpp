/*
 * Gives the player in goal his own way of choosing a state, standing ready, taking the ball and
 * tiring. What he does depends on which team the current state names as defending, so the same
 * call can end differently once possession changes. Interception and capture share activeZone as
 * the test of where he may act.
 */
#include "engine/units/Goalkeeper.h"

#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/State.h"

namespace engine {

namespace {

constexpr double REACHABLE_HEIGHT = 3.2;
// Compared with a squared distance: 41 * 41 = 1681, so the radius is 41.
constexpr double ALERT_DISTANCE_SQUARED = 1681;
constexpr double SHARE_OF_TIRING = 0.25;

}  // namespace

Rectangle Goalkeeper::activeZone() const {
    // Configured at the right end of the pitch.
    Rectangle zone = _generator.Config().PenaltyArea();
    if (team.IsLeft()) {
        zone.x1 = -zone.x1;
        zone.x2 = -zone.x2;
    }
    return zone;
}

bool Goalkeeper::canInterceptBall(const Coords& interceptCoords, const Ball& ball) const {
    // This is the height that the ball has now, not the one that it will have at interceptCoords.
    if (!GMath::Less(ball.Coords().Z, REACHABLE_HEIGHT)) return false;
    const double goalLine = team.Gates().Center.X;
    // A point past his own goal line counts even outside the area; for the left team that is an X
    // below the line's.
    const bool isBehindLine =
        team.IsLeft() ? GMath::Less(interceptCoords.X, goalLine) : GMath::Greater(interceptCoords.X, goalLine);
    return isBehindLine || activeZone().isCoordsIn(interceptCoords);
}

void Goalkeeper::setState(const AnyState& newState) {
    // Only a request for SimpleState is replaced, and only if his team defends at the moment of
    // the call. Other states pass unchanged.
    const bool guards =
        std::holds_alternative<SimpleState>(newState) && _generator.CurrentState().TeamDefend() == &team;
    Unit::setState(guards ? DefendingGateState(_generator, *this) : newState);
}

void Goalkeeper::move() {
    FootballerOnField::move();

    const CurrentStateOnField& pitch = _generator.CurrentState();
    // The base move comes first, so the state tested here is the one that this frame ended with.
    if (InstantState() != InstantUnitState::STAND || pitch.TeamDefend() != &team || !pitch.MatchIsRunning()) return;
    // Scaling from the middle of the pitch puts the point beyond the goal. With the goal at X 50
    // it lies at 65, so a ball straight in front alerts him from X 24 on, 26 away from the goal.
    const Coords behindGoal = team.Gates().Center * 1.3;
    if (GMath::Less(Geometry::calcDistanceToCompare(behindGoal, pitch.ball.Coords().Coords2d()),
                    ALERT_DISTANCE_SQUARED))
        _instantState = InstantUnitState::GK_PREPARE;
}

void Goalkeeper::captureBall(Ball& ball) {
    const CurrentStateOnField& pitch = _generator.CurrentState();
    if (activeZone().isCoordsIn(ball.Coords().Coords2d()) && &pitch.lastToucher()->team != &team) {
        ball.SetOwnerUnit(this);
        ball.SetOwnType(BallOwnType::HAND);
        SetInstantState(InstantUnitState::CAUGHT_BALL);
    }
    // A script plays what follows, also after a pass back that he may not take in his hands.
    _generator.GameLogic().setAttackTeam(team.TeamType());
    // Comes after the change of attacking team, so that the script starts with his team in
    // possession.
    _generator.ScriptManager().startTriggerAndIterate(_generator.Config().CommonTriggers().goalkeeperThrowInTrigger);
}

void Goalkeeper::UpdateStamina(int deciseconds) {
    // The division by -10 turns deciseconds into seconds and the loss into a subtraction. A loss
    // of 0.001 per second over 600 deciseconds gives -0.06, of which he takes a quarter, -0.015.
    // Stamina stops falling at 0.05.
    stamina = GMath::Max(0.05, stamina + StaminaLossPerSecond() * deciseconds / -10 * SHARE_OF_TIRING);
}

}  // namespace engine
