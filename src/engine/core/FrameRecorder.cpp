/*
 * Copies the state of the simulated pitch at one moment into the frames that a viewer plays.
 * addDataToFrame fills the common part from _currentState, with scores and red cards from the
 * statistics of _timeRecord. The shootout variant calls it first and then adds the kicks. The
 * debug variant does not call it, so the common part of a DebugFrame has to come from elsewhere,
 * for instance from the Frame it is built from. GameEvents is left untouched by all of them.
 */
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Trigger.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

namespace {

// The values are matched by position, so their order must follow the members of UnitInfo. Stamina
// is passed in because players bring their own while the referee gets a fixed 1.
UnitInfo getUnitInfo(const Unit& unit, double stamina) {
    return {unit.coords, unit.InstantState(), stamina, unit.SightOnPoint()};
}

FootballerDebugInfo getDebugDataForFootballer(const FootballerOnField& player) {
    return {.waypoint = player.Waypoint(),
            .speed = player.Speed(),
            .maxSpeed = player.RunningSpeed(),
            .currentSpeed = player.CurrentSpeed(),
            .shockTime = player.ShockCount(),
            .slowpokeCount = player.SlowpokeCount(),
            .isScripted = player.isScripted,
            .attackLineX = player.tacticPositions.attackCoords.X,
            .defendLineX = player.tacticPositions.defendCoords.X};
}

std::string getTeamName(const TeamOnField* team) {
    return !team ? "null" : team->TeamType() == TeamType::HOME ? "HOME" : "GUEST";
}

std::string getOwnTypeName(BallOwnType type) {
    return type == BallOwnType::FOOT ? "FOOT" : type == BallOwnType::HAND ? "HAND" : "NONE";
}

std::string getOwnerName(Unit* owner) {
    if (!owner) return "null";
    const FootballerOnField* footballer = owner->asFootballer();
    return footballer ? std::to_string(footballer->footballer->Number()) : "";
}

}  // namespace

// Expects a fresh frame: Add appends, so a second call would list everybody twice.
void TimeGenerator::addDataToFrame(Frame& frame) const {
    const CurrentStateOnField& pitch = *_currentState;
    frame.FootballersInfo.Reserve(pitch.teamHome->footballersOnField.size() +
                                  pitch.teamGuest->footballersOnField.size());
    // Home before guest is the order FootballersInfo promises. addDebugDataToFrame walks the teams
    // the same way, so entry i there belongs to entry i here.
    for (const TeamOnField* team : {pitch.teamHome.get(), pitch.teamGuest.get()})
        for (const FootballerOnField* player : team->footballersOnField)
            frame.FootballersInfo.Add(player->footballer.get(), getUnitInfo(*player, player->stamina));

    frame.ballCoords = pitch.ball.Coords();
    frame.additionalBallCoords = pitch.ball.CoordsForViewer();
    // Swaps the axes for the viewer: a spin of (1, 2, 3) becomes (1, -3, 2).
    const Coords3d& spin = pitch.ball.Spin();
    frame.ballSpin = {spin.X, -spin.Z, spin.Y};
    frame.refereeInfo = getUnitInfo(pitch.referee, 1);
    frame.scores = _timeRecord->Stats.Scores;
    frame.redCards = _timeRecord->Stats.RedCards;
    frame.currentGameSeconds = pitch.getCurrentMatchSecond();
    // Otherwise the field keeps its nullptr, which tells the viewer that play is stopped or nobody
    // has touched the ball.
    if (pitch.MatchIsRunning() && pitch.ball.LastTouchPlayer())
        frame.FootballerWithBall = pitch.ball.LastTouchPlayer()->footballer.get();
    frame.cameraMode = pitch.cameraMode;
    frame.unitFollowedByCamera = pitch.unitFollowedByCamera;
    frame.isMatchRunning = pitch.MatchIsRunning();
}

void TimeGenerator::addDataToPenaltyShootoutFrame(PenaltyShootoutFrame& frame,
                                                  const PenaltyShootoutRecord& record) const {
    addDataToFrame(frame);
    frame.homeTeamAttempts = record.homeTeamAttempts;
    frame.guestTeamAttempts = record.guestTeamAttempts;
    frame.penaltyScores = record.scores;
}

void TimeGenerator::addDebugDataToFrame(DebugFrame& frame) const {
    const CurrentStateOnField& pitch = *_currentState;
    for (const TeamOnField* team : {pitch.teamHome.get(), pitch.teamGuest.get()})
        for (const FootballerOnField* player : team->footballersOnField)
            frame.TeamsDebugInfo.push_back(getDebugDataForFootballer(*player));

    frame.refereeWaypoint = pitch.referee.Waypoint();
    frame.refereeSpeed = pitch.referee.Speed();
    frame.refereeMaxSpeed = pitch.referee.RunningSpeed();
    frame.refereeCurrentSpeed = pitch.referee.Speed().Length();
    frame.matchIsRunning = pitch.MatchIsRunning();
    frame.teamAttack = getTeamName(pitch.TeamAttack());
    frame.teamLastTouch = getTeamName(pitch.TeamLastTouch());
    frame.ballOwnerUnit = getOwnerName(pitch.ball.OwnerUnit());
    frame.ballControlType = getOwnTypeName(pitch.ball.OwnType());
    frame.ballSpeed = pitch.ball.Speed();
    // Scripted here means that the ball cannot be intercepted at present.
    frame.ballIsScripted = !pitch.ball.Interceptable();
    // Between triggers there is none, and the name stays empty.
    if (const Trigger* trigger = _scriptManager->CurrentTrigger()) frame.currentTrigger = trigger->name;
}

}  // namespace engine
