/*
 * Runs one frame of the match and applies the rules: throw-ins, corners, goal kicks, goals,
 * offside, the clock and the shoot-out. Units and ball move first, then the ball's way from its
 * old to its new point is checked against the lines, then loose balls and the time are dealt with.
 * A decision is carried out by setting the attacking team in GameLogic and then starting a script.
 * The order matters, since the attacking side fixes the script frame in which scripts are written.
 */
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/Geometry3d.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>

namespace engine {

namespace {

constexpr Coords LEFT_TOP{-Pitch::GOAL_LINE, Pitch::TOUCH_LINE};
constexpr Coords LEFT_BOTTOM{-Pitch::GOAL_LINE, -Pitch::TOUCH_LINE};
constexpr Coords RIGHT_TOP{Pitch::GOAL_LINE, Pitch::TOUCH_LINE};
constexpr Coords RIGHT_BOTTOM{Pitch::GOAL_LINE, -Pitch::TOUCH_LINE};
// The line at 30 m becomes 30.75 m.
constexpr double THROWER_OUTSIDE = 1.025;  // Whoever throws in stands a little behind the line.

}  // namespace

// The corner side is taken from where the ball lies before it moves. Lines are judged before
// captures, so that a ball that has gone out is not won first. The clock moves on before
// checkTimeEnd, which thus sees the end in the frame in which it is reached.
void CurrentStateOnField::iterate() {
    setCornerSide();
    moveUnitsToWaypoints();
    ball.move();
    checkGoalOrOut();
    checkCollisionWithBall();
    incDeciseconds();
    checkTimeEnd();
}

// A ball exactly on the middle line counts as up. checkFrontLineCrossing sets the side anew when
// the ball leaves over a goal line.
void CurrentStateOnField::setCornerSide() {
    // A script keeps the orientation that it began with.
    if (!_generator.ScriptManager().IsTriggerRunning()) cornerSideUp = GMath::GreaterOrEqual(ball.Coords().Y, 0);
}

void CurrentStateOnField::moveUnitsToWaypoints() {
    // By index: what a unit does when it stops may be up to a script.
    for (const TeamOnField* team : {TeamAttack(), TeamDefend()})
        for (size_t i = 0; i < team->footballersOnField.size(); ++i) team->footballersOnField[i]->move();
    referee.move();
}

void CurrentStateOnField::checkGoalOrOut() {
    // Judged once, in the frame in which the ball leaves.
    if (!_matchIsRunning || !Geometry::isCoordsOutOfField(ball.Coords().Coords2d()) ||
        Geometry::isCoordsOutOfField(ball.OldCoords().Coords2d()))
        return;

    // The side lines are asked first, so a ball that leaves exactly through a corner is a
    // throw-in. The first check that applies starts its script and ends the chain.
    if (checkOut(LEFT_TOP, RIGHT_TOP) || checkOut(LEFT_BOTTOM, RIGHT_BOTTOM) ||
        checkFrontLineCrossing(LEFT_TOP, LEFT_BOTTOM) || checkFrontLineCrossing(RIGHT_TOP, RIGHT_BOTTOM))
        return;

    // The frame before ended beyond a side line by less than the tolerance, so this one crossed nothing.
    ball.setStoredCoords({ball.OldCoords().X, (ball.Coords().Y > 0 ? LEFT_TOP : LEFT_BOTTOM).Y * THROWER_OUTSIDE, 0});
    startOut();
}

bool CurrentStateOnField::checkOut(const Coords& firstCorner, const Coords& secondCorner) {
    const auto crossing = Geometry::segmentsIntersection(ball.OldCoords().Coords2d(), ball.Coords().Coords2d(),
                                                         firstCorner, secondCorner);
    if (!crossing) return false;

    // Crossings are found from above, without regard to height, and the ball is put on the ground.
    // This happens before startOut, so that the script finds the ball at the place of the throw.
    ball.setStoredCoords({crossing->X, crossing->Y * THROWER_OUTSIDE, 0});
    startOut();
    return true;
}

void CurrentStateOnField::startOut() {
    // lastToucher may fall back on the attacking team, so it has to be asked before that team
    // changes.
    _generator.GameLogic().setAttackTeam(lastToucher()->team.enemyTeam->TeamType());
    _generator.ScriptManager().startTriggerAndIterate(_generator.Config().CommonTriggers().outTrigger);
}

bool CurrentStateOnField::checkFrontLineCrossing(const Coords& firstCorner, const Coords& secondCorner) {
    // Within about 15 cm of the line counts as crossing it.
    constexpr double NEAR_ENOUGH = 0.022495;

    // The third point lies 1 m above the first corner, which makes the plane stand upright on the
    // goal line. The crossing therefore has a height to compare with the crossbar.
    const auto [crossing, isCrossed] = Geometry::getIntersectionSegmentAndPlane(
        ball.OldCoords(), ball.Coords(),
        {Coords3d(firstCorner), Coords3d(secondCorner), {firstCorner.X, firstCorner.Y, 1}});
    if (!isCrossed && Geometry::calcDistanceToCompare(ball.OldCoords(), crossing) >= NEAR_ENOUGH &&
        Geometry::calcDistanceToCompare(ball.Coords(), crossing) >= NEAR_ENOUGH)
        return false;

    // All bounds are strict: a crossing at Y 3.5 and height 1 is a goal, one at height 2.5 is not.
    if (GMath::Greater(crossing.Y, -Pitch::POST) && GMath::Less(crossing.Y, Pitch::POST) &&
        GMath::Less(crossing.Z, Pitch::CROSSBAR)) {
        startGoal();
        return true;
    }

    // Set before the script starts, because setCornerSide leaves it alone while one is running.
    cornerSideUp = GMath::Greater(crossing.Y, 0);
    const bool isLeftLine = GMath::Less(crossing.X, 0);
    // A team on the left defends the left line. Off one of its men the ball gives a corner there,
    // off an opponent a goal kick.
    const bool byDefender = lastToucher()->team.IsLeft() == isLeftLine;
    const CommonTriggers& triggers = _generator.Config().CommonTriggers();
    startOutTrigger(byDefender ? triggers.cornerTrigger : triggers.goalKickTrigger);
    return true;
}

void CurrentStateOnField::startOutTrigger(const Trigger* trigger) {
    ball.releaseOwner();
    // Right for corners and goal kicks alike: the team that did not touch the ball last restarts.
    _generator.GameLogic().setAttackTeam(lastToucher()->team.enemyTeam->TeamType());
    _generator.ScriptManager().startTriggerAndIterate(trigger);
}

void CurrentStateOnField::startGoal() {
    TriggersMultsManager& scripts = _generator.ScriptManager();
    const bool isRightGoal = !GMath::Less(ball.Coords().X, 0);
    // A ball that a goalkeeper parried and that comes back off somebody else is that man's goal, or his own goal.
    if (lastToucher()->isGoalkeeper() && _reboundFrame > _generator.GameLogic().TouchBallFrame())
        ball.SetLastTouchPlayer(_rebounder);
    // Asked only after the last touch may have passed to the rebounder; before that it would be
    // the goalkeeper.
    FootballerOnField* scorer = lastToucher();

    // Whoever stands on the side of the goal that was hit has scored against his own team.
    if (scorer->team.IsRight() == isRightGoal) {
        scripts.createGameEvent({.type = GameEventType::AUTOGOAL, .player = scorer});
    } else {
        // A script may have reported this goal already.
        const Frame* last = _generator.TimeRecord().GetLastFrame();
        const bool isReported = last && std::any_of(last->GameEvents.begin(), last->GameEvents.end(),
                                                    [](const auto& e) { return e->EventType == GameEventType::GOAL; });
        if (!isReported) scripts.createGoalEvent();
    }

    // The scorers celebrate as the attacking team.
    _generator.GameLogic().setAttackTeam(teamHome->IsRight() == isRightGoal ? TeamType::GUEST : TeamType::HOME);
    // The attacking team was worked out from the sides and not from the scorer, so after an own
    // goal it is the opponents who celebrate.
    scripts.startTriggerAndIterate(_generator.Config().CommonTriggers().celebrationTrigger);
}

bool CurrentStateOnField::isCoordsInOffside(const Coords& coords) const {
    if (!_matchIsRunning) return false;

    // Offside needs all three: beyond the halfway line, the last defender and the ball. For a team
    // on the left with the ball at 20 and the last defender at 30, X 31 is offside, while 30 is
    // level and allowed.
    const double lastDefender = TeamDefend()->getLastDefenderX();
    const double ballX = ball.Coords().X;
    if (TeamAttack()->IsLeft())
        return GMath::Greater(coords.X, 0) && GMath::Greater(coords.X, lastDefender) && GMath::Greater(coords.X, ballX);
    return GMath::Less(coords.X, 0) && GMath::Less(coords.X, lastDefender) && GMath::Less(coords.X, ballX);
}

void CurrentStateOnField::moveCoordsFromOffside(Coords& coords) const {
    // Y stays as it is; points that are not offside are left untouched.
    if (isCoordsInOffside(coords)) coords.X = TeamAttack()->getFrontLine(ball);
}

void CurrentStateOnField::incDeciseconds() {
    const int duration = getTimeDuration();
    if (!timeIsRunning || timeDeciseconds >= duration) return;

    const Configuration& config = _generator.Config();
    const int step = slowMode ? config.DecisecondsInIterarionInSlowMode : config.DecisecondsInIterarion;
    const int before = timeDeciseconds;
    // The clock stops exactly at the end: with 27000 as the duration, 26998 and a step of 5 give
    // 27000, and stamina is charged for 2. It then stands still while a dangerous attack is played
    // out.
    timeDeciseconds = std::min(timeDeciseconds + step, duration);

    for (const TeamOnField* team : {teamHome.get(), teamGuest.get()})
        for (FootballerOnField* footballer : team->footballersOnField)
            footballer->UpdateStamina(timeDeciseconds - before);
}

void CurrentStateOnField::checkTimeEnd() {
    TimeRecord& record = _generator.TimeRecord();
    // Must come before the test of the duration, which includes the added minutes; otherwise the
    // time would end without them. The full minutes are compared here, so in extra time this waits
    // for the end of the second half.
    if (timeDeciseconds >= TimeType::getTimeDurationInMinutes(record.TimeNumber()) * 600 && !record.IsTimeCompensated())
        record.addCompensateMinutes();

    if (!timeIsRunning || _generator.ScriptManager().IsTriggerRunning() || timeDeciseconds < getTimeDuration() ||
        isDangerousAttack())
        return;

    if (isFirstExtraTime(record))
        startSecondExtra(static_cast<ExtraTimeRecord&>(record));
    else
        _generator.ScriptManager().startTrigger(_generator.Config().CommonTriggers().endTimeTrigger);
}

bool CurrentStateOnField::isDangerousAttack() const {
    // In the script frame the attack goes towards +x. Abs then folds both ends into one, so a ball
    // in either penalty area delays the end, as does one more than 10 m into the opponents' half.
    const double x = inverseX(ball.Coords().X);
    return _generator.Config().PenaltyArea().isCoordsIn({GMath::Abs(x), GMath::Abs(ball.Coords().Y)}) ||
           GMath::Greater(x, 10);
}

void CurrentStateOnField::startSecondExtra(ExtraTimeRecord& timeRecord) {
    timeIsRunning = false;
    // From now on getTimeDuration counts both halves, so the clock can run on from where it
    // stands.
    timeRecord.IsFirstExtraTime = false;

    // Worked out before either side is set, since teamHome->IsLeft() would answer differently
    // afterwards.
    const Side homeSide = teamHome->IsLeft() ? Side::Right : Side::Left;
    teamHome->setSide(homeSide);
    teamGuest->setSide(oppositeOf(homeSide));
    _generator.GameLogic().inverseBackLines();

    // The second half is begun by the team that did not begin the first.
    _generator.GameLogic().setAttackTeam(opponentOf(teamBeginsTime));
    _generator.ScriptManager().startTrigger(_generator.Config().CommonTriggers().startTrigger);
}

bool CurrentStateOnField::checkPenaltyShootoutEnds(bool teamHomeBegins, int teamBeginsShootoutLeft,
                                                   int teamEndsShootoutLeft) {
    // The cast requires that the current record is that of a shoot-out.
    const Scores& scores = static_cast<const PenaltyShootoutRecord&>(_generator.TimeRecord()).scores;
    const int homeLeft = teamHomeBegins ? teamBeginsShootoutLeft : teamEndsShootoutLeft;
    const int guestLeft = teamHomeBegins ? teamEndsShootoutLeft : teamBeginsShootoutLeft;

    // Decided once the other team cannot draw level with the kicks it has left: 3:1 with one guest
    // kick left is decided, with two it is not. A level score is never decided, even with no kicks
    // left.
    const bool homeWins = scores.Home > scores.Guest + guestLeft;
    if (!homeWins && scores.Guest <= scores.Home + homeLeft) return false;

    _generator.GameLogic().setPenaltyTeam(homeWins ? TeamType::HOME : TeamType::GUEST);
    _generator.ScriptManager().startTrigger(_generator.Config().CommonTriggers().penaltyShootoutEndTrigger);
    return true;
}

void CurrentStateOnField::setCurrentLeftTeam(TeamOnField& currentAttackTeam, bool penaltyToLeftGate) {
    _generator.GameLogic().setPenaltyTeam(currentAttackTeam.TeamType());
    // To shoot at the left goal the kicking team has to stand on the right.
    const Side side = penaltyToLeftGate ? Side::Right : Side::Left;
    currentAttackTeam.setSide(side);
    currentAttackTeam.enemyTeam->setSide(oppositeOf(side));
}

void CurrentStateOnField::setCurrentPenaltist(PenaltyTakers& takers, TeamOnField& currentAttackTeam,
                                              bool penaltyToLeftGate) {
    setCurrentLeftTeam(currentAttackTeam, penaltyToLeftGate);
    // getFootballerByName reads this field for PenaltyPlayer, so it must be set before a script
    // asks for him.
    currentAttackTeam.penalty = takers.takeNext();
}

}  // namespace engine
