/*
 * Places the lines of a defending team for each frame and hands out the work. The required back
 * and front lines are derived from the ball and from the enemy's last defender, every line takes
 * its position between them, and the field is then cut into one zone for each line. Lines mark
 * attackers from their own goal outwards, and whoever is still idle runs to his shifted tactical
 * place. Each step builds on the results of the one before.
 */
#include "engine/tactics/DefenceLogic.h"

#include "engine/config/Configuration.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/ShiftRatios.h"
#include "engine/tactics/TeamLogic.h"
#include "engine/units/FootballerOnField.h"

namespace engine {

namespace {

constexpr double BACK_LINE_LIMIT = 44.6;

}  // namespace

NewDefenceLogic::NewDefenceLogic(TeamLogic& teamLogic, CurrentStateOnField& currentState)
    : _teamLogic(teamLogic), _currentState(currentState) {
    const Configuration& config = currentState.Generator().Config();
    const TeamOnField& team = teamLogic.Team();
    const int generalTactic = team.order.Tactic.GeneralTactic;
    const double depth = config.MaxAttacking_defend - config.MaxDefensive_defend;
    // Interpolates between the two configured limits: with -40 and -10 a tactic of 50 gives -40 +
    // 30 * 50 / 100 = -25. The limits are meant for the left side, so a team on the right keeps
    // 25.
    _backLineInDefend = config.MaxDefensive_defend + depth * generalTactic / 100;
    if (team.IsRight()) inverseBackLine();

    // Empty lines are skipped, but the others keep the type of their original index. The order,
    // from the own goal outwards, is what the zones and the marking rely on.
    for (size_t i = 0; i < team.Lines().size(); ++i)
        if (!team.Lines()[i].empty()) _lineLogics.emplace_back(team.Lines()[i], LineType(i), generalTactic, teamLogic);
}

// Must run once for each change of ends, since a second call undoes the first. The other methods
// here ask the team for its side anew.
void NewDefenceLogic::inverseBackLine() { _backLineInDefend = -_backLineInDefend; }

void NewDefenceLogic::iterate() {
    const double backLine = getRequiredBackLine();
    const double frontLine = getRequiredFrontLine();
    for (LineLogic& line : _lineLogics) line.updateRequiredLineInDefence(backLine, frontLine);
    updateActiveZones();
    coverEnemies();
    sendFootballersToDefence();
}

double NewDefenceLogic::getRequiredBackLine() const {
    const double ballX = _currentState.ball.Coords().X;
    // The line follows the ball but stays within its limits. For a left team with a limit of -20,
    // a ball at 10 gives -20, one at -30 gives -30 and one at -50 gives -44.6.
    return _teamLogic.Team().IsLeft() ? Geometry::clamp(ballX, -BACK_LINE_LIMIT, _backLineInDefend)
                                      : Geometry::clamp(ballX, _backLineInDefend, BACK_LINE_LIMIT);
}

double NewDefenceLogic::getRequiredFrontLine() const {
    const TeamOnField& team = _teamLogic.Team();
    const double distance = team.order.Tactic.Pressing ? 5 : 12;
    // Stays short of the enemy's last defender: with him at 30, a left team stops at 25 when
    // pressing and at 18 otherwise.
    double line = team.enemyTeam->getLastDefenderX() + (team.IsLeft() ? -distance : distance);
    Geometry::putCoordXToFieldLimits(line);
    return line;
}

void NewDefenceLogic::updateActiveZones() {
    const TeamOnField& team = _teamLogic.Team();
    const double beyondLastLine = _currentState.Generator().Config().DistanceBetweenLines * (team.IsLeft() ? 1 : -1);

    double begin = team.Gates().Center.X;
    for (size_t i = 0; i < _lineLogics.size(); ++i) {
        const double line = _lineLogics[i].requiredX;
        // Zones meet halfway between neighbouring lines, and each begins where the last one ended,
        // so they leave no hole. Lines at -30, -10 and 10 with a distance of 15 give borders at
        // -20, 0 and 25. For a right team begin is greater than end.
        const double end =
            i + 1 < _lineLogics.size() ? (line + _lineLogics[i + 1].requiredX) * 0.5 : line + beyondLastLine;
        _lineLogics[i].updateActiveZone(begin, end);
        begin = end;
    }
}

void NewDefenceLogic::coverEnemies() {
    const FootballerList& attackers = _teamLogic.Team().enemyTeam->footballersOnField;
    FootballerList enemies;  // Whom one line leaves free, the next takes over.
    for (LineLogic& line : _lineLogics) {
        for (FootballerOnField* enemy : line.getFreeEnemies(attackers)) enemies.push_back(enemy);
        // What comes back replaces the list, so an attacker already marked is not offered again.
        // Those left after the last line stay unmarked.
        enemies = line.coverEnemies(enemies);
    }
}

void NewDefenceLogic::sendFootballersToDefence() {
    const TeamOnField& team = _teamLogic.Team();
    const Coords ball = _currentState.ball.Coords().Coords2d();
    const ShiftRatioKeeper& keeper = getShiftByBall(DEFENCE_SHIFT_RATIOS, team, ball);

    for (FootballerOnField* footballer : _teamLogic.getIdleFootballers())
        if (!footballer->isGoalkeeper() && !footballer->IsInterceptor())
            footballer->setTrajectoryToWaypoint(
                keeper.shift(footballer->position, footballer->tacticPositions.defendCoords, ball),
                RunningType::AVERAGE);
}

}  // namespace engine
