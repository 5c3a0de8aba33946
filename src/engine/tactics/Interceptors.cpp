/*
 * Picks, for each team, who runs to the ball and where he meets it, then turns the choice into a
 * run, a block or a goalkeeper's jump. updateInterceptors settles the attack first, because the
 * defence compares its own meeting frame with the attacker's. The state they share is the
 * interceptor held for each team; SetInterceptor replaces it and takes the run from the former
 * one. If the attacker is earlier, cutOff may put another defender in his way; if the defence has
 * nobody to send, saveGoal tries the goalkeeper.
 */
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"
#include "engine/units/State.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

void runTo(FootballerOnField& footballer, const Coords& coords) {
    footballer.setTrajectoryToWaypoint(coords, RunningType::AVERAGE);
}

// Where the ball will end up; a ball that nobody ever sent stays where it is.
Coords lastPointOf(const Ball& ball) {
    return (ball.Trajectory().empty() ? ball.Coords() : ball.Trajectory().back().Point()).Coords2d();
}

}  // namespace

// Choosing the same footballer again leaves his waypoint alone. No run is given here, so a caller
// that wants him to move must also call runTo.
void TeamLogic::SetInterceptor(const std::optional<engine::Interceptor>& interceptor) {
    const auto former = std::exchange(_team.interceptor, interceptor);
    // Whom a script has taken over since then keeps the run that it gave him: to the ball, if he is to save it.
    if (former && !former->Footballer->isScripted && (!interceptor || interceptor->Footballer != former->Footballer))
        former->Footballer->ClearWaypoint();
}

// Searches twice: for the earliest point of the ball's path where somebody is in time, and failing
// that for the man nearest to the last point low enough to play. Empty if there is no such point
// or no such man.
std::optional<Interceptor> TeamLogic::getInterceptorFootballer() const {
    const Ball& ball = _generator.CurrentState().ball;
    const BallTrajectory& path = ball.Trajectory();
    const int now = ball.CurrentPointNumber(), frameNow = _generator.CurrentFrameNumber();
    const auto isReachable = [&](int i) { return GMath::LessOrEqual(path[i].Point().Z, Ball::REACHABLE_HEIGHT); };

    FootballerOnField* first = nullptr;
    // It shrinks with each success, so a later footballer wins only if he is strictly earlier; on
    // a tie the first in the list stays.
    int end = int(path.size());  // Only who is there before this point is better.
    for (FootballerOnField* footballer : _team.footballersOnField) {
        if (footballer->isScripted || footballer->SlowpokeCount() > 0 ||
            (footballer == _team.goalkeeper && !_team.goalkeeper->canInterceptBall(lastPointOf(ball), ball)))
            continue;
        const double speed = footballer->getSpeedByRunningType(RunningType::AVERAGE);
        for (int i = now; i < end; ++i) {
            // The ball needs i + 1 - now frames to point i: with now = 4 and i = 9 that is 6, and
            // the same count is added to frameNow below.
            if (!isReachable(i) || !footballer->isInTime(path[i].Point().Coords2d(), speed, i + 1 - now)) continue;
            first = footballer;
            end = i;
        }
    }
    if (first) return engine::Interceptor{first, path[end].Point().Coords2d(), frameNow + end + 1 - now};

    // Nobody is in time, so the nearest runs to where the ball can be met last.
    int last = int(path.size()) - 1;
    while (last >= now && !isReachable(last)) --last;
    if (last < now) return std::nullopt;
    const Coords point = path[last].Point().Coords2d();
    first = Geometry::getNearestFootballerTo(_team.footballersOnField, point, true, true, nullptr);
    if (!first) return std::nullopt;
    const double way = Geometry::calcDistance(first->coords, point);
    const int frames = first->SlowpokeCount() + GMath::Ceil(way / first->getSpeedByRunningType(RunningType::AVERAGE));
    return engine::Interceptor{first, point, frameNow + std::min(frames, int(path.size()))};
}

void GameLogic::removeInterceptors() {
    for (TeamLogic* logic : {&_teamHomeLogic, &_teamGuestLogic}) {
        // Needed besides SetInterceptor, which spares the run of a scripted footballer; here he is
        // stopped too.
        if (const auto& present = logic->Interceptor()) present->Footballer->ClearWaypoint();
        logic->SetInterceptor(std::nullopt);
    }
}

void GameLogic::updateInterceptors() {
    if (!_currentState.MatchIsRunning()) return;
    updateAttackInterceptor();

    // Read again after SetInterceptor below, where it has to show the new choice, so the code
    // counts on a reference to the stored value.
    const auto& defender = _teamDefendLogic->Interceptor();
    // Keeps the run and the meeting point that tryActiveEnemyInterceptorPerk has set; a new choice
    // would overwrite them.
    if (defender && defender->Footballer->perkMods.isActive(Perk::INTERCEPTOR_MASTER)) return;
    _teamDefendLogic->SetInterceptor(_teamDefendLogic->getInterceptorFootballer());
    if (!defender) {
        saveGoal();
        return;
    }

    const auto& attacker = _teamAttackLogic->Interceptor();
    if (attacker && !attacker->Footballer->isScripted) {
        if (!defender->Footballer->hasSimpleState()) defender->Footballer->setState(SimpleState());
        if (_scriptManager.IsTriggerRunning()) return;
        // Only a strictly earlier attacker is cut off: at frames 120 against 123 the defence
        // blocks him, at 120 against 120 the defender goes for the ball.
        if (attacker->InterceptionFrame < defender->InterceptionFrame && !_currentState.ball.MovingToPassPoint()) {
            cutOff(*attacker->Footballer);
            return;
        }
        if (defender->Footballer->Waypoint() == defender->InterceptionCoords) return;
    }
    runTo(*defender->Footballer, defender->InterceptionCoords);
}

void GameLogic::updateAttackInterceptor() {
    const Ball& ball = _currentState.ball;
    if (const auto& present = _teamAttackLogic->Interceptor()) {
        FootballerOnField& footballer = *present->Footballer;
        // The pass has come to where he should have been.
        if (footballer.coords != present->InterceptionCoords && ball.Coords().Coords2d() == present->InterceptionCoords)
            footballer.isPassReceiver = false;
        // Whoever touched the ball last, or is to receive the pass, stays chosen until his frame
        // comes; this is what protects the choice made by passTo. In other cases the search below
        // runs again on each call.
        if ((&footballer == ball.LastTouchPlayer() || footballer.isPassReceiver) &&
            present->InterceptionFrame > _currentState.Generator().CurrentFrameNumber())
            return;
    }
    _teamAttackLogic->SetInterceptor(_teamAttackLogic->getInterceptorFootballer());
    if (const auto& next = _teamAttackLogic->Interceptor()) runTo(*next->Footballer, next->InterceptionCoords);
}

// Nobody can reach the ball: if it flies into the goal, the goalkeeper tries to.
void GameLogic::saveGoal() {
    const TeamOnField& team = _teamDefendLogic->Team();
    const Ball& ball = _currentState.ball;
    if (!team.goalkeeper->isScripted && Geometry::segmentsIntersection(ball.Coords().Coords2d(), lastPointOf(ball),
                                                                       team.Gates().Post_top, team.Gates().Post_bottom))
        jumpToBall(*team.goalkeeper);
}

// The attacker will have the ball first, so somebody gets in his way: ahead of where he runs to now, or else between
// there and the goal.
void GameLogic::cutOff(const FootballerOnField& attacker) {
    constexpr double FRAMES_AHEAD = 3;
    const TeamOnField& team = _teamDefendLogic->Team();
    const double speed = attacker.getSpeedByRunningType(RunningType::AVERAGE);
    const auto timeOf = [](const FootballerOnField& footballer, const Coords& point) {
        return footballer.getTimeToPoint(point, footballer.getSpeedByRunningType(RunningType::AVERAGE));
    };
    const auto send = [&](FootballerOnField& footballer, const Coords& point) {
        const int frame = _currentState.Generator().CurrentFrameNumber() + timeOf(footballer, point);
        _teamDefendLogic->SetInterceptor(Interceptor{&footballer, point, frame});
        runTo(footballer, point);
    };

    // Three frames of running beyond his waypoint: at 0.2 metres a frame, 0.6 metres further on.
    Coords ahead = Geometry::extendSegmentOnLength(attacker.coords, attacker.Waypoint(), speed * FRAMES_AHEAD);
    Geometry::putCoordsToFieldLimits(ahead);
    FootballerOnField* nearest =
        Geometry::getNearestFootballerTo(team.footballersOnField, ahead, true, true, team.goalkeeper);
    if (!nearest) return;
    if (timeOf(*nearest, ahead) < timeOf(attacker, ahead)) {
        send(*nearest, ahead);
        return;
    }

    const Coords& goal = team.Gates().Center;
    FootballerOnField* first = nullptr;
    double firstTime = Geometry::NEVER;
    for (FootballerOnField* footballer : team.footballersOnField) {
        if (footballer == team.goalkeeper || footballer->isScripted || footballer->SlowpokeCount() > 0) continue;
        const double time = Geometry::getInterceptTime(attacker.Waypoint(), goal, speed, footballer->coords,
                                                       footballer->getSpeedByRunningType(RunningType::AVERAGE));
        if (!GMath::Greater(time, 0) || !GMath::Less(time, firstTime)) continue;
        first = footballer;
        firstTime = time;
    }
    // Same list, flags and excluded goalkeeper as in the search for nearest, which did find
    // somebody. send needs a footballer, so the two calls must stay alike.
    if (!first)
        first =
            Geometry::getNearestFootballerTo(team.footballersOnField, attacker.Waypoint(), true, true, team.goalkeeper);
    // The direction is taken from where the attacker stands now, but the distance is laid off from
    // his waypoint. The intercept times above only decide who goes, not where.
    Coords inTheWay = attacker.Waypoint() + Geometry::vectorNormalize(goal - attacker.coords) * (speed * FRAMES_AHEAD);
    Geometry::putCoordsToFieldLimits(inTheWay);
    send(*first, inTheWay);
}

void GameLogic::jumpToBall(FootballerOnField& footballer) {
    const BallTrajectory& path = _currentState.ball.Trajectory();
    const Gates& goal = footballer.team.Gates();
    const auto groundOf = [&](size_t i) { return path[i].Point().Coords2d(); };
    // The size is checked first, since the other tests read the first point of the path. A ball
    // that started closer to the goal than he stands is already behind him, so he just stops.
    if (path.size() < 2 || Geometry::isCoordsOutOfField(groundOf(0)) ||
        GMath::Less(Geometry::getDistanceToGates(groundOf(0), goal),
                    Geometry::getDistanceToGates(footballer.coords, goal))) {
        footballer.setTrajectory(footballer.calcStopTrajectory());
        return;
    }

    // To where the ball comes nearest to him.
    Coords target = footballer.coords;
    double distance = Geometry::NEVER;
    for (size_t i = 1; i < path.size(); ++i) {
        const Coords point = Geometry::getPointOnSegmentNearestToThis(groundOf(i - 1), groundOf(i), footballer.coords);
        const double next = Geometry::calcDistanceToCompare(point, footballer.coords);
        // Stops at the first stretch that brings the ball no nearer: with values 9, 4 and 6 the
        // point of the second is taken and later ones are not looked at.
        if (!GMath::Less(next, distance)) break;
        target = point;
        distance = next;
    }
    footballer.SetInstantState(InstantUnitState::GK_JUMP);
    const double speed = footballer.getSpeedByRunningType(RunningType::AVERAGE);
    footballer.setTrajectory(Geometry::getTrajectoryWithFixedSpeed(footballer.coords, target, speed));
}

}  // namespace engine
