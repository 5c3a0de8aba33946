/*
 * Runs open play frame by frame and keeps track of who has the ball. Two pointers name the
 * attacking and the defending team; they are set together, and one of the setters must have run
 * before the first frame. Each frame resets the units' momentary states, lets both teams' tactics
 * give orders while the match is running, and then updates every unit's state. Touches of the ball
 * end the pass on its way and report whether it reached its receiver.
 */
#include "engine/tactics/GameLogic.h"

#include "engine/algorithms/Voronoi.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/units/Goalkeeper.h"
#include "engine/units/State.h"

namespace engine {

GameLogic::GameLogic(CurrentStateOnField& currentState, TriggersMultsManager& scriptManager)
    : _currentState(currentState), _scriptManager(scriptManager),
      _teamHomeLogic(currentState.Generator(), *currentState.teamHome),
      _teamGuestLogic(currentState.Generator(), *currentState.teamGuest) {
    // The handler keeps the address of this object, and the team pointers later point at its own
    // members, so it must not be copied or moved.
    currentState.matchSuspended.Add([this] { onMatchSuspended(); });
}

GameLogic::~GameLogic() = default;

TeamLogic& GameLogic::logicOf(const FootballerOnField& footballer) {
    return &footballer.team == &_teamHomeLogic.Team() ? _teamHomeLogic : _teamGuestLogic;
}

void GameLogic::iterate() {
    updateUnitsInstantStates();
    if (_currentState.MatchIsRunning()) {
        _teamAttackLogic->iterate();
        _teamDefendLogic->iterate();
    }
    // Runs even when the match does not, so units keep acting on their states. It follows the
    // tactics so that this frame's orders take effect at once.
    thinkUnitsByLogic();
}

void GameLogic::updateUnitsInstantStates() {
    const bool isRunning = _currentState.MatchIsRunning();
    for (FootballerOnField* footballer : _teamAttackLogic->Team().footballersOnField)
        footballer->resetInstantState(false);
    for (FootballerOnField* footballer : _teamDefendLogic->Team().footballersOnField)
        footballer->resetInstantState(isRunning);
    _currentState.referee.resetInstantState(isRunning);
}

void GameLogic::thinkUnitsByLogic() {
    // Attackers go before defenders. Swapping them would change the order of the random draws.
    for (const TeamLogic* logic : {_teamAttackLogic, _teamDefendLogic})
        for (FootballerOnField* footballer : logic->Team().footballersOnField) footballer->State()->update();
    _currentState.referee.State()->update();
}

void GameLogic::setAttackTeam(TeamType teamType) {
    TeamLogic& attack = teamType == TeamType::HOME ? _teamHomeLogic : _teamGuestLogic;
    // Has to be asked before the pointers are swapped below. Waypoints are dropped only by a team
    // that was defending until now; one that keeps the ball keeps its runs.
    if (_teamDefendLogic == &attack)
        for (FootballerOnField* footballer : attack.Team().footballersOnField) footballer->ClearWaypoint();

    setPenaltyTeam(teamType);
    _teamAttackLogic->setAttackLogic();
    _teamDefendLogic->setDefenceLogic();

    for (FootballerOnField* footballer : attack.Team().footballersOnField)
        if (!footballer->hasSimpleState()) footballer->setState(SimpleState());
    Goalkeeper& goalkeeper = *_teamDefendLogic->Team().goalkeeper;
    // Set anew on each call, also when possession has not changed, unlike the attackers' states,
    // which are replaced only if they are not simple.
    goalkeeper.setState(DefendingGateState(_currentState.Generator(), goalkeeper));
}

void GameLogic::setPenaltyTeam(TeamType teamType) {
    _teamAttackLogic = teamType == TeamType::HOME ? &_teamHomeLogic : &_teamGuestLogic;
    _teamDefendLogic = teamType == TeamType::HOME ? &_teamGuestLogic : &_teamHomeLogic;
}

void GameLogic::inverseBackLines() {
    _teamHomeLogic.inverseBackLine();
    _teamGuestLogic.inverseBackLine();
}

void GameLogic::touchBall() {
    _touchBallFrame = _currentState.Generator().CurrentFrameNumber();
    if (!_passReceiver) return;

    FootballerOnField* toucher = _currentState.ball.LastTouchPlayer();
    // The event carries the team of whoever touched the ball. A comrade other than the receiver
    // therefore raises interceptEvent with the passing team's type. Without a toucher the pass
    // ends with no event. Listeners run before the receiver is cleared.
    if (toucher) (toucher == _passReceiver ? accuratePassEvent : interceptEvent).Raise(toucher->team.TeamType());
    _passReceiver->isPassReceiver = false;
    _passReceiver = nullptr;
}

void GameLogic::onMatchSuspended() {
    // A stoppage ends the pass without raising either event, so it counts neither as accurate nor
    // as intercepted.
    if (_passReceiver) _passReceiver->isPassReceiver = false;
    _passReceiver = nullptr;
    removeInterceptors();
}

void GameLogic::updateStateBeforeMakeDecision(FootballerOnField& footballerWithBall) {
    const TeamOnField& team = footballerWithBall.team;
    // Also true before any team has been set, as TeamAttack is then null. The test spares a team
    // that keeps the ball the full reset of setAttackTeam.
    if (&team != TeamAttack()) setAttackTeam(team.TeamType());
}

bool GameLogic::checkSpecialConditionsForFootballer(FootballerOnField& footballerWithBall) {
    if (!_currentState.MatchIsRunning() || !checkOneOnOneConditions(footballerWithBall)) return false;
    _scriptManager.startTriggerAndIterate(_currentState.Generator().Config().CommonTriggers().oneOnOneTrigger);
    return true;
}

bool GameLogic::isTeammateToLastPass(FootballerOnField& teammate) const {
    if (_currentState.isCoordsInOffside(teammate.coords)) return false;

    const Coords ball = _currentState.ball.Coords().Coords2d();
    // Positive means towards the goal that the team attacks, whichever side it plays on.
    const double ahead = (teammate.coords.X - ball.X) * (TeamAttack()->IsRight() ? -1 : 1);
    const double aside = GMath::Abs(teammate.coords.Y - ball.Y);
    const bool isInFreeSpace =
        GMath::Greater(ahead, -4) && GMath::Less(ahead, 5) && GMath::Greater(aside, 5) && GMath::Less(aside, 15);
    // True when he is on the inner side of the ball: with the ball at Y 10, a teammate at 3 passes
    // and one at 18 does not.
    const bool isTowardsMiddle = GMath::Less(ball.Y, teammate.coords.Y) == GMath::Less(ball.Y, 0);
    return isInFreeSpace && isTowardsMiddle &&
           PassRating(_currentState, teammate.team, true).isInterceptable({ball, teammate.coords, teammate});
}

void GameLogic::calcVoronoiForAllField() {
    const FootballerList& enemies = _teamDefendLogic->Team().footballersOnField;
    FixedList<Coords, 64> sites;
    for (const FootballerOnField* enemy : enemies) sites.push_back(enemy->coords);
    // Edges of this diagram lie equally far from two defenders, so they mark the gaps between
    // them. They are stored with the attacking team, whose searches need them, and hold only until
    // the defenders move.
    generateVoronoi({sites.begin(), sites.size()}, -43, 43, -28, 28, _teamAttackLogic->voronoiEdges);
}

}  // namespace engine
