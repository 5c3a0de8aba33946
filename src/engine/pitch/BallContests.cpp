/*
 * Decides in each frame who gets a loose ball and what he does with it. The footballer closest to
 * the ball in each team is tested, and either one of them is chosen or a script settles the duel.
 * The chosen one goes through captureBall, where the ball bounces off him, is dribbled on at once
 * or is simply held. A bounce is remembered in _rebounder and _reboundFrame, which startGoal reads
 * later to find the scorer.
 */
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

namespace {

constexpr double CAPTURE_RADIUS = 0.8;
constexpr double TIGHT_CAPTURE_RADIUS = 0.4;
// The square of 0.8 m, because it is compared with calcDistanceToCompare.
constexpr double CONTEST_DISTANCE_SQUARED = 0.64;
constexpr double AERIAL_HEIGHT = 1.2;
constexpr double FALLING_SPEED = -0.45;  // In a physics step.
constexpr double SURE_CONTROL = 0.6;     // The share of balls that never bounce off.
constexpr int TOUCH_LOCK = 3;            // Frames after a touch in which nobody else gets the ball.

}  // namespace

void CurrentStateOnField::checkCollisionWithBall() {
    // Done before the early return, because closestToBall is also read elsewhere, as by
    // lastToucher and getGoalProbability, when no contest takes place.
    teamHome->calcClosestFootballersToBall();
    teamGuest->calcClosestFootballersToBall();

    TriggersMultsManager& scripts = _generator.ScriptManager();
    // After a touch in frame 100 the ball can first be won in frame 103.
    if (!_matchIsRunning || scripts.IsTriggerRunning() ||
        _generator.CurrentFrameNumber() - _generator.GameLogic().TouchBallFrame() < TOUCH_LOCK)
        return;

    FootballerOnField& attacker = *TeamAttack()->closestToBall;
    FootballerOnField& defender = *TeamDefend()->closestToBall;
    const auto attackerPoint = attacker.canCaptureBall(ball, CAPTURE_RADIUS);
    const auto defenderPoint = defender.canCaptureBall(ball, CAPTURE_RADIUS);
    const CommonTriggers& triggers = _generator.Config().CommonTriggers();

    // The attacker has the first claim. It is contested below only if the defender reaches the
    // ball too and the attacker is no TARGET_MAN.
    FootballerOnField* chosen = attackerPoint ? &attacker : defenderPoint ? &defender : nullptr;
    if (attackerPoint && defenderPoint && !attacker.perkMods.isActive(Perk::TARGET_MAN)) {
        if (defender.perkMods.isActive(Perk::INTERCEPTOR_MASTER)) {
            chosen = &defender;
        } else if (GMath::LessOrEqual(Geometry::calcDistanceToCompare(attacker.coords, defender.coords),
                                      CONTEST_DISTANCE_SQUARED)) {
            const bool isAerial = attacker.isStanding() && defender.isStanding() &&
                                  GMath::Greater(ball.OldCoords().Z, AERIAL_HEIGHT) &&
                                  ball.LastTouchPlayer() != &attacker && ball.LastTouchPlayer() != &defender;
            // The script settles the duel, so nobody is given the ball here.
            scripts.startTriggerAndIterate(isAerial ? triggers.struggleTrigger : triggers.tacklingTrigger);
            return;
        } else {
            // Too far apart for a duel: whoever meets the ball earlier on its way through this
            // frame gets it. A tie goes to the defender.
            const Coords from = ball.OldCoords().Coords2d();
            const bool attackerFirst = GMath::Less(Geometry::calcDistanceToCompare(from, *attackerPoint),
                                                   Geometry::calcDistanceToCompare(from, *defenderPoint));
            chosen = attackerFirst ? &attacker : &defender;
        }
    }

    if (chosen && chosen != ball.LastTouchPlayer()) {
        const FootballerOnField* passer = ball.LastTouchPlayer();
        // Cutting out an opponent's pass is left to a script. An INTERCEPTOR_MASTER skips it and
        // takes the ball directly, as does anyone who gets a ball from his own team.
        if (ball.MovingToPassPoint() && passer && &passer->team != &chosen->team &&
            !chosen->perkMods.isActive(Perk::INTERCEPTOR_MASTER))
            scripts.startTriggerAndIterate(triggers.interceptTrigger);
        else
            captureBall(*chosen);
        return;
    }

    // Who touched the ball last gets it again only from close by.
    if (attacker.canCaptureBall(ball, TIGHT_CAPTURE_RADIUS))
        captureBall(attacker);
    else if (defender.canCaptureBall(ball, TIGHT_CAPTURE_RADIUS))
        captureBall(defender);
}

void CurrentStateOnField::captureBall(FootballerOnField& footballer) {
    ball.MoveBallInFrontOfUnit(footballer);

    // His step is that of a frame, the ball's that of a third of it.
    const Coords step = footballer.Speed();
    const double relativeSpeed = (step - ball.Speed().Coords2d()).Length();
    const double skill = footballer.getCurrentSkill(Skill::TECHNICAL) - footballer.team.getAverageMasterySkill() + 1;
    // Half of his lead over the team's average plus one, and 0 if that is negative. With 14
    // against an average of 10, skill is 5 and tolerance 2.5. At a step of 2 and a relative speed
    // of 5 the ball can bounce off, since 2 <= 5 - 2.5; with skill 7 it cannot, since 5 - 3.5 is
    // just 1.5.
    const double tolerance = skill + GMath::EPSILON >= 0 ? skill * 0.5 : 0;

    // Drawn before the other conditions are looked at, so each capture uses up this number
    // whatever comes of it.
    const double luck = _generator.Random().NextDouble();
    if (!GMath::Less(luck, SURE_CONTROL) && step.Length() - GMath::EPSILON <= relativeSpeed - tolerance &&
        !footballer.perkMods.isActive(Perk::TARGET_MAN) && !footballer.perkMods.isActive(Perk::INTERCEPTOR_MASTER)) {
        captureBallAndRebound(footballer);
        return;
    }

    if (GMath::Greater(ball.Coords().Z, AERIAL_HEIGHT) || GMath::Less(ball.Speed().Z, FALLING_SPEED))
        captureBallAndDribble(footballer);
    else
        footballer.captureBall(ball);
}

void CurrentStateOnField::captureBallAndRebound(FootballerOnField& footballer) {
    ball.rebound(footballer, _generator.Random().NextDouble() * (2 * GMath::PI));
    // startGoal compares this frame with that of the last touch, so both fields must be set
    // together.
    _rebounder = &footballer;
    _reboundFrame = _generator.CurrentFrameNumber();
    footballer.SetInstantState(InstantUnitState::TRY_HANDLE_BALL);
    // He runs after it, to be there when it comes to rest.
    const BallTrajectory& trajectory = ball.Trajectory();
    footballer.setTrajectoryToDirectWaypoint(trajectory.back().Point().Coords2d(), int(trajectory.size()),
                                             RunningType::AVERAGE);
}

void CurrentStateOnField::captureBallAndDribble(FootballerOnField& footballer) {
    GameLogic& logic = _generator.GameLogic();
    // Brings the state up to date first, since the decision below is calculated from it.
    logic.updateStateBeforeMakeDecision(footballer);
    const int duration = footballer.getNewDecisionCountValue(7);
    logic.dribblingTo(footballer, logic.calcDribblingDecision(footballer, duration));
}

}  // namespace engine
