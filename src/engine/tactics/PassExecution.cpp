/*
 * Carries out passes and crosses: it works out the meeting point and the frames, sends the ball
 * and sets the receiver running. The short passTo and makeReliablePass both end in the long
 * passTo, which kicks, restores the receiver's run and only then records him as receiver and
 * interceptor of the attack. Enemies with the interceptor perk come last, as they need the new
 * path of the ball. The crosses send the ball directly and record no receiver.
 */
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <algorithm>

namespace engine {
namespace {

constexpr double CROSS_SPEED = 4;     // Metres in a frame.

// Metres in a frame. A slower ball, or one that goes his own way hardly faster than he runs, stays at the foot of him
// who played it.
bool leavesPasser(const Coords& ballSpeed, const FootballerOnField& passer) {
    // Both limits must be met. A ball at 1 metre a frame leaves a standing passer, but not one who
    // runs the same way at 0.8, since only 0.2 is left between them.
    constexpr double WEAKEST_PASS = 0.8, PARTING = 0.3;
    return ballSpeed.Length() >= WEAKEST_PASS && (ballSpeed - passer.Speed()).Length() >= PARTING;
}

}  // namespace

void GameLogic::passTo(FootballerOnField& passExecutor, const PassDecision& passDecision, bool interceptable) {
    Ball& ball = _currentState.ball;
    const PassPoint& pass = passDecision.PassPoint;
    FootballerOnField& receiver = *pass.comradeToPass;
    // A ball that is above the ground now goes by air even if the pass was planned along it, so
    // the frames must be those of the flight.
    const bool byAir = pass.passByAir || GMath::Greater(ball.Coords().Z, 0);
    int frames = byAir ? pass.iterations : pass.groundIterations;
    Coords target = pass.coords;

    receiver.setTrajectoryToDirectWaypoint(target, frames, RunningType::AVERAGE);
    // The kick tells others that the ball is free, and they may send him elsewhere.
    const UnitTrajectory receiverRun = receiver.Trajectory();

    const bool isPlaymaker = passExecutor.perkMods.isActive(Perk::PLAYMAKER);
    const bool isTargetMan = receiver.perkMods.isActive(Perk::TARGET_MAN);
    if (isPlaymaker) {
        reportPerk(passExecutor, Perk::PLAYMAKER);
        receiver.skills.Mods().enableMods(10, 5);
    }
    if (isTargetMan) {
        reportPerk(receiver, Perk::TARGET_MAN);
        receiver.perkMods.activate(Perk::TARGET_MAN, 20);
        receiver.skills.Mods().enableMods(20, 5);
    }
    if (isPlaymaker || isTargetMan) {
        // A perk pass goes to where his run really ends, and the ball takes at least as long as he
        // does. It also skips the inaccuracy here and the enemies' perk at the end.
        frames = std::max(frames, int(receiverRun.size()) - 1);
        target = receiverRun.back().Coords;
    } else if (interceptable && !receiver.isGoalkeeper()) {
        addInaccuracyInPass(passExecutor, receiver, pass.distance, target);
        // If the miss would leave the ball too slow to get away from the passer, the planned
        // target is used after all. In either case the receiver keeps running to the planned
        // point.
        if (!leavesPasser((target - ball.Coords().Coords2d()) / frames, passExecutor)) target = pass.coords;
    }

    if (ball.OwnerUnit() && ball.OwnType() == BallOwnType::HAND)
        ball.OwnerUnit()->SetInstantState(InstantUnitState::PASS_FROM_HAND);
    else
        passExecutor.SetInstantState(pass.passByAir ? InstantUnitState::CROSS_KICK : InstantUnitState::PASS);

    if (byAir)
        ball.sendByAirTo(&passExecutor, Coords3d(target), Frames{frames}, CurveType::DIRECT, interceptable,
                         BallSendType::Pass);
    else if (ball.OwnerUnit() || GMath::Less(pass.distance, PassPoint::LONGEST_ALONG_GROUND))
        ball.sendByGroundTo(&passExecutor, target, Frames{frames}, interceptable, BallSendType::Pass);
    else
        ball.sendWithBounceTo(&passExecutor, Coords3d(target), Frames{frames}, interceptable, BallSendType::Pass);

    _passReceiver = &receiver;
    receiver.isPassReceiver = true;
    receiver.setTrajectory(receiverRun);
    const int frameNow = _currentState.Generator().CurrentFrameNumber();
    // Holds the target after the miss, not the end of his run. Until this frame
    // updateAttackInterceptor leaves him in place; if the ball gets there without him, it takes
    // the receiver flag away.
    _teamAttackLogic->SetInterceptor(Interceptor{&receiver, target, frameNow + frames});

    if (passExecutor.isStanding()) passExecutor.setShock(3);
    if (!isPlaymaker && !isTargetMan) tryActiveEnemyInterceptorPerk();
}

void GameLogic::passTo(FootballerOnField& passExecutor, FootballerOnField& passReceiver, bool interceptable) {
    const Coords ball = _currentState.ball.Coords().Coords2d();
    const double ballSpeed = Configuration::getPassSpeedByDistance(Geometry::calcDistance(passReceiver.coords, ball));
    const double speed = passReceiver.getSpeedByRunningType(RunningType::AVERAGE);
    const Coords meeting = Geometry::getCrossCoordsWithUnit(passReceiver, speed, ballSpeed, ball).Coords2d();
    PassPoint pass(ball, meeting, passReceiver);
    // The ball waits for him, not he for the ball: he may have to turn first.
    const int runTime = int(passReceiver.calcFastTrajectory(meeting, speed).size()) - 1;
    // If the flight was reckoned at 12 frames and his run has 16 points, the ball takes 15. Both
    // counts are raised, as passTo picks one of them later.
    pass.iterations = std::max(pass.iterations, runTime);
    pass.groundIterations = std::max(pass.groundIterations, runTime);
    passTo(passExecutor, PassDecision{pass, interceptable}, interceptable);
}

void GameLogic::makeReliablePass(FootballerOnField& footballer) {
    calcVoronoiForAllField();
    // The order matters: the first rating is positive only for passes that no enemy can meet, the
    // second ignores enemies and looks at closeness to the goal. With no positive rating from
    // either, the ball is knocked away.
    for (const EvaluatingFunction rate :
         {&PassRating::ratePassPointByReliability, &PassRating::ratePassPointByDistanceToGate}) {
        const auto pass = getPassByEvaluatingFunction(footballer, rate, PassChoice::BEST);
        if (!pass || !GMath::Greater(pass->Rating(), 0)) continue;
        passTo(footballer, *pass, false);
        return;
    }
    footballer.knockBallAway(_currentState.ball);
}

void GameLogic::addInaccuracyInPass(const FootballerOnField& passExecutor, const FootballerOnField& passReceiver,
                                    double passDistance, Coords& target) {
    Random& random = _currentState.Generator().Random();
    if (GMath::Less(random.NextDouble(), getSuccessPassProbability(passExecutor, passDistance))) return;

    // Too long or too short, as the receiver sees it.
    const double miss = random.NextDouble() + 3.2 + Geometry::calcDistance(passReceiver.coords, target);
    target = Geometry::getCircleAndLineFromCenterIntersection(passReceiver.coords, target, miss);
}

double GameLogic::getSuccessPassProbability(const FootballerOnField& passExecutor, double passDistance) const {
    const double skill =
        CurrentStateOnField::calcMagicProbabilityFormula(0.4, 0.8, 0.2, passExecutor.getCurrentSkill(Skill::PASSING),
                                                         passExecutor.team.enemyTeam->getAverageSkill(Skill::TACKLING));
    // Distance adds 0.4 at 15 metres, nothing at 45, and takes away beyond that. With a skill part
    // of 0.3, a pass of 15 metres succeeds with 0.7.
    return Geometry::clamp((passDistance / -45 + 1) * 0.6 + skill, 0, 1);
}

void GameLogic::tryActiveEnemyInterceptorPerk() {
    if (_scriptManager.IsTriggerRunning()) return;
    const BallTrajectory& path = _currentState.ball.Trajectory();
    const int frameNow = _currentState.Generator().CurrentFrameNumber();
    for (FootballerOnField* enemy : _teamDefendLogic->Team().footballersOnField) {
        if (!enemy->perkMods.tryActive(Perk::INTERCEPTOR_MASTER)) continue;
        const double speed = enemy->getSpeedByRunningType(RunningType::AVERAGE) * 1.3;
        // The first point counts as one frame away, the same count as in getInterceptorFootballer.
        // The earliest point that he can make at 1.3 times his speed is taken.
        for (int frames = 1; frames <= int(path.size()); ++frames) {
            const Coords3d& point = path[frames - 1].Point();
            const Coords ground = point.Coords2d();
            if (GMath::Greater(point.Z, Ball::REACHABLE_HEIGHT) || !enemy->isInTime(ground, speed, frames)) continue;

            // One frame longer than the run: for a ball met in 8 frames the perk lasts 9, and
            // meanwhile updateInterceptors does not choose anybody else.
            enemy->perkMods.activate(Perk::INTERCEPTOR_MASTER, frames + 1);
            enemy->setTrajectoryToDirectWaypoint(ground, frames, RunningType::AVERAGE);
            reportPerk(*enemy, Perk::INTERCEPTOR_MASTER);
            _teamDefendLogic->SetInterceptor(Interceptor{enemy, ground, frameNow + frames});
            if (!enemy->hasSimpleState()) enemy->setState(SimpleState());
            return;
        }
    }
}

void GameLogic::reportPerk(const FootballerOnField& footballer, Perk perk) {
    _scriptManager.createGameEvent({.type = GameEventType::PERK, .footballer = footballer.footballer, .perk = perk});
}

void GameLogic::crossTo(FootballerOnField& passExecutor, FootballerOnField& crossReceiver, double z,
                        double speedShare) {
    Ball& ball = _currentState.ball;
    const double speed = crossReceiver.getSpeedByRunningType(RunningType::AVERAGE);
    const double ballSpeed = CROSS_SPEED * speedShare;
    Coords3d target = Geometry::getCrossCoordsWithUnit(crossReceiver, speed, ballSpeed, ball.Coords().Coords2d());
    target.Z = z;
    crossReceiver.setTrajectoryToWaypoint(target.Coords2d(), RunningType::AVERAGE);
    // The ball waits for him, not he for the ball.
    const int frames = std::max(ball.getIterationsToPoint(target, ballSpeed), int(crossReceiver.Trajectory().size()));
    ball.sendByAirTo(&passExecutor, target, Frames{frames}, passExecutor.getRequiredCurveType(target), false,
                     BallSendType::Cross);
}

void GameLogic::crossTo(FootballerOnField& passExecutor, const Coords3d& crossCoords) {
    _currentState.ball.sendByAirTo(&passExecutor, crossCoords, AverageSpeed{CROSS_SPEED},
                                   passExecutor.getRequiredCurveType(crossCoords), false, BallSendType::Cross);
}

}  // namespace engine
