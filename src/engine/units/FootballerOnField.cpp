/*
 * Runs a footballer through the frames of a time: his effective skills and speed, his stamina, his
 * sprints and what he does with the ball. move() has to come before canCaptureBall in a frame, as
 * it leaves the step from oldCoords to coords that the capture is judged by. Skills at the place
 * he holds feed the speed modifier, which replaces any modifier that callers hand in. A sprint
 * ties together three things, the speed state, the perk and the skill modifiers.
 */
#include "engine/units/FootballerOnField.h"

#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/State.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr double MIN_STAMINA = 0.05;
constexpr int SPRINT_FRAMES = 15;

}  // namespace

void TacticPositions::RoundToDigits() {
    attackCoords.RoundToDigits();
    defendCoords.RoundToDigits();
}

// The parameter has been moved from once the member is set, so everything after it reads
// this->footballer. This relies on footballer being declared before the members that use it.
FootballerOnField::FootballerOnField(TimeGenerator& generator, TeamOnField& team, FootballerPtr footballer)
    : Unit(generator), footballer(std::move(footballer)), team(team),
      position(this->footballer->CurrentPositionOnField()), skills(*this->footballer, team.order),
      perkMods(*this->footballer, generator.Random()), stamina(this->footballer->Stamina()) {
    const auto& injured = generator.TimeRecord().Stats.MinorInjuredFootballers;
    // Compared as men, not by address, since the list may hold another copy of the record.
    isInjured = std::any_of(injured.begin(), injured.end(),
                            [&](const FootballerPtr& other) { return other->Compare(*this->footballer); });
}

bool FootballerOnField::IsInterceptor() const { return team.interceptor && team.interceptor->Footballer == this; }

double FootballerOnField::Heading() const { return Speed() == Coords{} && team.IsRight() ? GMath::PI : Angle(); }

double FootballerOnField::getCurrentSkill(Skill skill) const {
    // By the place that he holds now: a substitute's record doesn't know it.
    const Positions held = Position::GetPrimaryPosition(position);
    // The combination position counts as his own. A skill of 3 at a wrong position and with an
    // injury would be 3 - 2 - 2 = -1, and is raised to 1.
    const bool atHome = held == footballer->Position() || held == footballer->CombinationPosition();
    const double value =
        skills.getCurrentSkill(skill) - (atHome ? 0 : Footballer::PENALTY_WRONG_POSITION) - (isInjured ? 2 : 0);
    return Geometry::clamp(value, 1, std::numeric_limits<double>::max());
}

double FootballerOnField::getSpeedMod() const {
    const SpeedMods& mods = _generator.Config().speedMods;
    const double mod =
        _speedByAthleticism.of(getCurrentSkill(Skill::ATHLETICISM), SpeedMods::getSpeedModByCurrentSkill) *
        _speedByStamina.of(stamina, [&](double value) { return mods.getSpeedModByStamina(value); });
    // Kept out of the two remembered factors, because the perk may come and go while skill and
    // stamina stay the same.
    return mod * (perkMods.isActive(Perk::INTERCEPTOR_MASTER) ? 1.3 : 1);
}

double FootballerOnField::getSpeedByRunningType(RunningType runningType) const {
    return _unitSpeed.getSpeedByRunningType(runningType, getSpeedMod());
}

double FootballerOnField::StaminaLossPerSecond() {
    // The enemies' average is taken at the first call, so later substitutions don't change the
    // loss.
    if (GMath::Compare(_staminaLossPerSecond, 0))
        _staminaLossPerSecond = _generator.Config().speedMods.getStaminaLossPerSecond(
            getCurrentSkill(Skill::ATHLETICISM), team.enemyTeam->getAverageCurrentSkill(Skill::ATHLETICISM));
    return _staminaLossPerSecond;
}

void FootballerOnField::UpdateStamina(int deciseconds) {
    // The loss is per second and the time in tenths: 0.002 a second over 50 deciseconds takes off
    // 0.01.
    stamina = GMath::Max(MIN_STAMINA, stamina + StaminaLossPerSecond() * deciseconds / -10);
}

// The modifier passed in is ignored in favour of his own.
void FootballerOnField::setRunningType(RunningType runningType, double) {
    Unit::setRunningType(runningType, getSpeedMod());
}

void FootballerOnField::setRunningSpeed(double share, double) { Unit::setRunningSpeed(share, getSpeedMod()); }

// Perks and skill modifiers count down first, so the step is made with what is still in force.
// oldCoords must be saved before the step.
void FootballerOnField::move() {
    perkMods.Update();
    skills.Mods().tick();
    checkSprinter();
    oldCoords = coords;
    Unit::move();
}

void FootballerOnField::checkSprinter() {
    // Speed and skill modifiers end together, or he would keep the sprint's skills at normal pace.
    if (!_unitSpeed.checkRemoveSprinter()) return;
    skills.Mods().disableMods();
    _unitSpeed.removeSprinterState();
}

int FootballerOnField::getNewDecisionCountValue(int minCount) {
    const double skill = CurrentStateOnField::calcMagicProbabilityFormula(
        0.66, 0.83, 0.5, getCurrentSkill(Skill::TECHNICAL), team.enemyTeam->getAverageMasterySkill());
    // The better his technique against the enemies, the lower the upper bound: 0.5 gives 5, 0.75
    // gives 3. It is raised to minCount if it falls below, so the range is never reversed.
    return _generator.Random().Next(minCount, GMath::Max(minCount, GMath::Floor(skill * -6 + 8)));
}

void FootballerOnField::setTowardWaypoint(int duration) {
    // Where his present pace takes him in that many frames, kept on the pitch. While the slowpoke
    // count is not 0, he is neither counted as idle nor offered a pass.
    Coords target = coords + MoveDirection() * (RunningSpeed() * duration);
    Geometry::putCoordsToFieldLimits(target);
    setTrajectoryToWaypoint(target, RunningType::AVERAGE);
    SetSlowpokeCount(duration);
}

std::optional<Coords> FootballerOnField::canCaptureBall(const Ball& ball, double captureRadius) const {
    // A ball that is closed to others can still be taken by the man it is meant for, but not out
    // of a hand or above 2 m.
    if (ShockCount() >= 1 || isScripted || Geometry::isCoordsOutOfField(coords) ||
        ball.OwnType() == BallOwnType::HAND || !(ball.Interceptable() || isPassReceiver) ||
        !GMath::LessOrEqual(ball.Coords().Z, 2))
        return std::nullopt;

    // Compares both paths over the whole frame, so a fast ball can't slip past between two
    // positions. Between 1.2 and 2 m high it must also fly at least 45 degrees off his heading.
    const auto point = Geometry::canCaptureBall(oldCoords, coords, ball.OldCoords().Coords2d(),
                                                ball.Coords().Coords2d(), captureRadius);
    // Nobody takes a high ball that flies with him.
    if (point && GMath::Greater(ball.Coords().Z, 1.2) &&
        GMath::Greater(GMath::Cos(Heading() - ball.getGamma()), GMath::Sqrt(2) * 0.5))
        return std::nullopt;
    return point;
}

void FootballerOnField::setShockRatio(double shockCountRatio) {
    // Uses the skill in his record, so a wrong position or an injury doesn't lengthen the shock. A
    // ratio of 10 with skill 10 gives 10 / 1.105 = 9.05, so 9.
    const double technique = GMath::Pow(1.01, footballer->getSkill(Skill::TECHNICAL));
    setShock(GMath::Floor(GMath::Round(shockCountRatio / technique)));
}

void FootballerOnField::captureBall(Ball&) { _generator.GameLogic().makeDecisionWithBall(*this); }

void FootballerOnField::knockBallAway(Ball& ball) {
    constexpr double SPEED = 5;  // In a frame.
    Random& random = _generator.Random();
    // Up to 15 degrees to either side of the line to the goal. This draw comes before the one for
    // the elevation; swapping them would change the match.
    const double direction =
        Geometry::getAngleToGates(coords, team.enemyTeam->Gates()) + GMath::PI / 6 * (random.NextDouble() - 0.5);
    // 22.5 degrees, give or take 9, so between 13.5 and 31.5.
    const double elevation = GMath::PI * 0.125 + (random.NextDouble() * GMath::PI / 10 + GMath::PI / -20);
    const double along = GMath::Cos(elevation) * SPEED;
    const Coords3d speed(along * GMath::Cos(direction), along * GMath::Sin(direction), GMath::Sin(elevation) * SPEED);

    // Read before the ball is sent off, while it still shows who holds it and how.
    const bool fromHand = position == Positions::GK && ball.OwnerUnit() == this && ball.OwnType() == BallOwnType::HAND;
    SetInstantState(fromHand ? InstantUnitState::GOAL_KICK_FROM_HAND : InstantUnitState::CROSS_KICK);
    ball.sendByAirTo(this, speed, true, BallSendType::KnockAway);
}

void FootballerOnField::dribblingTo(Ball& ball, const DribblingDecision& decision) {
    tryActiveSprinter(ball);
    setTrajectoryToDirectWaypoint(decision.CoordsToDribbling, 0, RunningType::WITH_BALL);
    SetInstantState(InstantUnitState::DRIBBLING);
}

void FootballerOnField::tryActiveSprinter(Ball& ball) {
    // Only with 5 m free ahead of the ball.
    const double ahead = team.IsLeft() ? 5 : -5;
    const Coords ballCoords = ball.Coords().Coords2d();
    // A square of 5 m that starts at the ball and reaches 2.5 m to each side. From (10, 0) it
    // spans x from 10 to 15 for the left team and from 5 to 10 for the right one.
    const Rectangle inTheWay(ballCoords.X, ballCoords.Y + ahead / 2, ballCoords.X + ahead, ballCoords.Y - ahead / 2);
    for (const FootballerOnField* enemy : team.enemyTeam->footballersOnField)
        if (inTheWay.isCoordsIn(enemy->coords)) return;

    if (perkMods.tryActive(Perk::SPRINTER)) setSprinterState(3);
}

void FootballerOnField::setSprinterState(double skillsMod) {
    if (!_generator.CurrentState().MatchIsRunning()) return;
    _generator.ScriptManager().createGameEvent(
        {.type = GameEventType::PERK, .footballer = footballer, .perk = Perk::SPRINTER});
    // Perk and skill modifiers get the same number of frames; checkSprinter waits for the speed
    // state to end.
    _unitSpeed.setSprinterState();
    perkMods.activate(Perk::SPRINTER, SPRINT_FRAMES);
    skills.Mods().enableMods(SPRINT_FRAMES, skillsMod);
}

Coords FootballerOnField::getDribbleKickCoords(int time) const {
    // A time beyond the end gives the last point. The trajectory must hold at least one.
    return Trajectory()[std::min(size_t(time), Trajectory().size() - 1)].Coords;
}

bool FootballerOnField::isRunningToDefendingGates() const {
    // Less than 90 degrees between his heading and the way to that goal.
    return GMath::Greater(GMath::Cos(Geometry::getAngleToGates(coords, team.enemyTeam->Gates()) - Heading()), 0);
}

CurveType FootballerOnField::getRequiredCurveType(const Coords3d& crossCoords) const {
    const double turn = GMath::Atan2(crossCoords.Y - coords.Y, crossCoords.X - coords.X) - Heading();
    // Up to 0.2 radians, about 11 degrees, counts as straight ahead.
    if (GMath::Less(GMath::Abs(turn), 0.2)) return CurveType::DIRECT;
    return GMath::Greater(GMath::Sin(turn), 0) ? CurveType::RIGHT : CurveType::LEFT;
}

int FootballerOnField::getGoalsScored() const {
    const auto& events = _generator.TimeRecord().Stats.GameEvents;
    // From the latest event back, because each goal carries the scorer's count so far, and his
    // last one holds the total.
    for (auto event = events.rbegin(); event != events.rend(); ++event) {
        const auto* goal = (*event)->As<GoalEventParams>();
        if (goal && goal->GoalType != GameEventType::AUTOGOAL && goal->Footballer->Compare(*footballer))
            return goal->GoalsScored;
    }
    return 0;
}

void FootballerOnField::RoundToDigits() {
    Unit::RoundToDigits();
    oldCoords.RoundToDigits();
    tacticPositions.RoundToDigits();
}

}  // namespace engine
