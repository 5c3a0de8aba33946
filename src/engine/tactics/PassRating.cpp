/*
 * Gives candidate passes a number by which they can be compared. A rating first throws out what is
 * not playable, then weighs progress towards the goal, length and whether an enemy can meet the
 * ball. The smart evaluator balances all of these with the team's style, while the other two serve
 * makeReliablePass, which accepts only ratings above zero. The enemies are gathered once, in the
 * constructor.
 */
#include "engine/tactics/PassRating.h"

#include "engine/config/Configuration.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/PassPoint.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>

namespace engine {
namespace {

constexpr double SHORTEST_IN_PLAY = 5, SHORTEST_BY_SCRIPT = 9;
constexpr double FIELD_LENGTH = 2 * Pitch::GOAL_LINE;

// The receiver is there in time, and the ball is on its way long enough for a pass.
bool isPlayable(const PassPoint& pass, double shortest) {
    // deltaTime up to 1 is what the PassPoint constructor can still make up for by changing the
    // ball's speed.
    return !GMath::Less(pass.distance, shortest) && pass.deltaTime <= 1 && pass.iterations > 2;
}

// What the team's style of passing adds to passes of this length.
double getStyleBonus(PassStyle style, double distance) {
    struct Bonus {
        double from;  // Metres.
        double shortStyle, midStyle, longStyle;
    };
    // Must run from long to short, since the first row that the distance exceeds is used. A pass
    // of 25 metres takes the row of 20, one of exactly 20 the row of 10.
    static constexpr Bonus BONUSES[] = {{40, -0.2, -0.2, 0.05}, {30, -0.15, -0.1, 0.05}, {20, -0.1, 0, 0},
                                        {10, 0.05, 0, -0.05},   {5, 0.1, -0.1, -0.1},    {0, 0.1, -0.1, -0.2}};
    for (const Bonus& bonus : BONUSES) {
        if (!GMath::Greater(distance, bonus.from)) continue;
        switch (style) {
            case PassStyle::SHORT:
                return bonus.shortStyle;
            case PassStyle::MID:
                return bonus.midStyle;
            case PassStyle::LONG:
                return bonus.longStyle;
        }
    }
    return 0;
}

}  // namespace

PassRating::PassRating(const CurrentStateOnField& currentState, const TeamOnField& team, bool canIntercept)
    : _currentState(currentState), _team(team) {
    // Leaves the list of enemies empty, and isInterceptable then answers false for every pass.
    if (!canIntercept) return;
    for (const FootballerOnField* enemy : team.enemyTeam->footballersOnField)
        _enemies.push_back({enemy, enemy->getSpeedByRunningType(RunningType::AVERAGE)});
}

double PassRating::ratePassPointBySmartEvaluator(PassPoint& pass) const {
    if (!isPlayable(pass, SHORTEST_IN_PLAY)) return 0;
    const bool interceptable = isInterceptable(pass);
    const double ground = getPassRating(pass, interceptable, 0.4, 0);
    if (!pass.passByAir) return ground;

    const double air = getPassRating(pass, interceptable, 0.1, 0.15);
    // On a tie the ball stays on the ground. The flag is changed in the caller's pass, so that it
    // is played the way it was rated.
    if (GMath::Greater(air, ground)) return air;
    pass.passByAir = false;
    return ground;
}

double PassRating::ratePassPointByReliability(PassPoint& pass) const {
    constexpr double UNPLAYABLE = -105, TOO_CLOSE_TO_GOAL = 20;
    if (!isPlayable(pass, SHORTEST_BY_SCRIPT) || GMath::Less(pass.distanceToGate, TOO_CLOSE_TO_GOAL) ||
        _currentState.isCoordsInOffside(pass.coords))
        return UNPLAYABLE;
    // An interceptable pass is at least 20 metres from the goal here, so it rates -20 or lower and
    // makeReliablePass refuses it. Among free passes the shortest wins.
    return isInterceptable(pass) ? -pass.distanceToGate : FIELD_LENGTH - pass.distance;
}

double PassRating::ratePassPointByDistanceToGate(PassPoint& pass) const {
    if (!isPlayable(pass, SHORTEST_BY_SCRIPT) || _currentState.isCoordsInOffside(pass.comradeToPass->coords)) return 0;
    return (FIELD_LENGTH - pass.distanceToGate) * 0.5 * 45;
}

double PassRating::getPassRating(const PassPoint& pass, bool isInterceptable, double interceptorsPenalty,
                                 double bonus) const {
    // Runs from 0 at a full pitch length to 1.5 at the goal. Halfway it is 0.75: about 0.57 for a
    // free point, and 0.51 less the penalty for one that can be intercepted.
    const double ratio = (FIELD_LENGTH - getDistanceToGateSummand(pass.coords, _team)) * 1.5 / FIELD_LENGTH;
    double rating = isInterceptable ? ratePointByDistance(ratio, interceptorsPenalty) : rateFreePoint(ratio) + bonus;
    if (pass.comradeToPass->isGoalkeeper()) rating *= 0.5;
    rating += getStyleBonus(_team.order.Tactic.PassStyle, pass.distance);
    return pass.deltaTime == 1 ? rating * 0.5 : rating;
}

bool PassRating::isInterceptable(const PassPoint& pass) const {
    if (_enemies.empty()) return false;
    const auto isMet = [&](const Coords3d& point, int frames) {
        return GMath::LessOrEqual(point.Z, Ball::REACHABLE_HEIGHT) &&
               std::ranges::any_of(_enemies, [&](const EnemyInfo& info) {
                   return info.enemy->isInTime(point.Coords2d(), info.speed, frames);
               });
    };
    const Coords3d ball(_currentState.ball.Coords().Coords2d());
    return _currentState.Generator().Config().ballPhysics.anyOfFlight(ball, Coords3d(pass.coords), pass.iterations,
                                                                      isMet);
}

double getDistanceToGateSummand(const Coords& coords, const TeamOnField& teamAttack) {
    constexpr double NEAR_GOAL = 25;
    // Far out only the depth counts, so the wings rate like the centre. Nearer, the way to the
    // goal itself counts: 10 metres from the line but 30 from the goal gives 30.
    const double distance = Geometry::getDistanceToLineX(coords, teamAttack.EndFieldLine());
    return GMath::Greater(distance, NEAR_GOAL) ? distance
                                               : Geometry::getDistanceToGates(coords, teamAttack.enemyTeam->Gates());
}

double rateFreePoint(double ratio) { return GMath::Less(ratio, 0.85) ? ratio * (0.65 / 0.85) : 0.65; }

double ratePointByDistance(double ratio, double penalty) {
    if (GMath::Less(ratio, 0.25)) return 0;
    if (GMath::Less(ratio, 0.5)) return (ratio - 0.25) * 1.2 - penalty;
    // Meets its neighbours without a jump: 0.3 at a ratio of 0.5 and 0.6 at 0.85, before the
    // penalty. With a penalty of 0.4 the result at 0.5 is -0.1, so ratings can be negative.
    if (GMath::Less(ratio, 0.85)) return (ratio * 0.3 - 0.045) / 0.35 - penalty;
    return 0.6 - penalty;
}

}  // namespace engine
