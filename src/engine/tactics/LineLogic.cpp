/*
 * Places one line of a defending team between the back and front lines and shares out the enemies
 * in its zone. The depth share is fixed at construction; requiredX and the zone come from the two
 * update methods, and getFreeEnemies needs the zone to be set before it. coverEnemies takes as
 * many enemies as it has free defenders, pairs them by least total distance and hands back the
 * rest.
 */
#include "engine/tactics/LineLogic.h"

#include "engine/algorithms/Hungarian.h"
#include "engine/algorithms/StableSort.h"
#include "engine/math/Geometry.h"
#include "engine/tactics/TeamLogic.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <algorithm>

namespace engine {

namespace {

// Where a line stands between the back line (0) and the front line (1), and how much a fully attacking tactic adds.
struct LineMod {
    double slope;
    double offset;
};
// Indexed by the value of LineType, so the rows must keep its order. With a tactic of 50 the
// fourth row gives 0.5 * 0.5 + 0.368 = 0.618; with 100 the last row gives exactly 1, the front
// line itself.
constexpr LineMod LINE_MODS[] = {{0, 0}, {0.3, 0.084}, {0.4, 0.203}, {0.5, 0.368}, {0.4, 0.6}};

bool isCovering(const FootballerOnField& defender, const FootballerOnField& enemy) {
    return enemy.coveredBy == &defender && defender.State()->Type() == StateType::COVERING;
}

}  // namespace

LineLogic::LineLogic(const FootballerList& footballers, LineType line, int generalTactic, TeamLogic& teamLogic)
    : _footballers(footballers), _line(line),
      _lineShiftInDefend(generalTactic / 100.0 * LINE_MODS[size_t(line)].slope + LINE_MODS[size_t(line)].offset),
      _teamLogic(teamLogic) {}

void LineLogic::updateRequiredLineInDefence(double backLine, double frontLine) {
    // Works in both directions of play: from -30 to 10 a share of 0.618 gives -5.28, and from 30
    // to -10 it gives 5.28.
    requiredX = (frontLine - backLine) * _lineShiftInDefend + backLine;
    for (FootballerOnField* footballer : _footballers) footballer->tacticPositions.defendCoords.X = requiredX;
}

void LineLogic::updateActiveZone(double beginX, double endX) {
    _beginX = beginX;
    _endX = endX;
}

FootballerList LineLogic::getFreeEnemies(const FootballerList& allEnemies) const {
    FootballerList free;
    for (FootballerOnField* enemy : allEnemies) {
        // The zone begins at the own goal, so on the right side it ends at the smaller x.
        const double x = enemy->coords.X;
        // Comparing the two answers serves both sides. From -50 to -20, x = -30 gives true and
        // true; from 50 to 20, x = 30 gives false and false. Both times he is inside.
        if (!enemy->IsInterceptor() && GMath::Greater(x, _beginX) == GMath::Less(x, _endX)) free.push_back(enemy);
    }
    return free;
}

FootballerList LineLogic::coverEnemies(const FootballerList& enemies) {
    if (_footballers.empty() || _line == LineType::FORWARDS) return {};

    FootballerList defenders;
    for (FootballerOnField* footballer : _footballers)
        if (!footballer->isScripted && !footballer->IsInterceptor()) defenders.push_back(footballer);

    FootballerList byDanger = enemies;
    const Coords goal = _teamLogic.Team().Gates().Center;
    stableSort(byDanger, [&](const FootballerOnField* a, const FootballerOnField* b) {
        return GMath::Less(Geometry::calcDistanceToCompare(a->coords, goal),
                           Geometry::calcDistanceToCompare(b->coords, goal));
    });

    // With three free defenders and five enemies, the three nearest to the own goal are covered
    // and two are returned.
    FootballerList covered, uncovered;
    for (FootballerOnField* enemy : byDanger)
        (covered.size() < defenders.size() ? covered : uncovered).push_back(enemy);
    setCoveringDefenders(defenders, covered);
    return uncovered;
}

void LineLogic::setCoveringDefenders(const FootballerList& defenders, const FootballerList& enemies) {
    if (enemies.empty()) return;

    const size_t size = std::max(defenders.size(), enemies.size());
    Hungarian assignment(int(size), [&](size_t defender, size_t enemy) {
        // Pads the table to a square; a pair with a made-up partner weighs 0. Real distances are
        // negative, so the greatest total weight means the shortest total distance.
        if (defender >= defenders.size() || enemy >= enemies.size()) return 0;
        return -GMath::Floor(Geometry::calcDistanceToCompare(defenders[defender]->coords, enemies[enemy]->coords));
    });
    const auto enemyOf = assignment.KuhnMunkres();

    for (size_t i = 0; i < defenders.size(); ++i) {
        // His partner is only padding, so he keeps the state he has.
        if (size_t(enemyOf[i]) >= enemies.size()) continue;
        FootballerOnField& defender = *defenders[i];
        FootballerOnField& enemy = *enemies[enemyOf[i]];
        // A pair that already stands is left alone, because setCovering would start the covering
        // state afresh.
        if (!isCovering(defender, enemy)) setCovering(defender, enemy);
    }
}

void LineLogic::setCovering(FootballerOnField& defender, FootballerOnField& enemy) {
    // A state is not replaced by one of its own kind, and whoever he marked before is free now.
    for (FootballerOnField* former : enemy.team.footballersOnField)
        if (former->coveredBy == &defender) former->coveredBy = nullptr;
    defender.setState(SimpleState());
    defender.setState(CoveringState(defender, enemy));
}

}  // namespace engine
