/*
 * Finds and rates places on the field, both for the footballer who dribbles and for a comrade who
 * opens up for a pass. Each search fills the shared list of points with spots in the gaps between
 * enemies plus some fixed directions, rates them one by one and keeps the best. Both clear and
 * reuse that list, so neither may run while the other is walking through it. The gaps must have
 * been computed for the current positions beforehand.
 */
#include "engine/algorithms/Voronoi.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>
#include <limits>

namespace engine {
namespace {

constexpr double LOWEST = std::numeric_limits<double>::lowest();

// How far a direction turns away from another, in radians.
double getTurn(double direction, double other) {
    // Directions come from Atan2, so the plain difference can go the long way round. For 3 and -3
    // it is 6, while the real turn is 2 * PI - 6, about 0.28.
    const double turn = GMath::Abs(direction - other);
    return GMath::Min(turn, 2 * GMath::PI - turn);
}

double getDirection(const Coords& from, const Coords& to) { return GMath::Atan2(to.Y - from.Y, to.X - from.X); }

double getGoalWeight(GameStyle style) {
    return style == GameStyle::SHOOT ? 0.9 : style == GameStyle::COMBO ? 0.85 : 0.7;
}

void addDribblingZone(DebugFrame& frame, const Coords& center, double radius, const std::vector<GraphEdge>& gaps) {
    frame.circles.push_back(center);
    frame.circlesRadiuses.push_back(radius);
    for (const GraphEdge& gap : gaps) frame.segments.insert(frame.segments.end(), {{gap.x1, gap.y1}, {gap.x2, gap.y2}});
}

}  // namespace

DribblingDecision GameLogic::calcDribblingDecision(FootballerOnField& footballer, int dribblingDuration) {
    // Where he can be with the ball by then: in the gaps between the enemies, towards the goal and all around.
    const Coords& center = footballer.coords;
    // The speed is the way covered in one frame, so this is how far he gets with the ball in the
    // given time.
    const double radius = footballer.getSpeedByRunningType(RunningType::WITH_BALL) * dribblingDuration;
    _points.clear();
    // A reach of 0 in effect leaves out the ends of the gaps, so what counts is where they cross
    // his circle.
    addPointsInGaps(center, 0, radius, _points);
    _points.push_back(Geometry::getCircleAndLineFromCenterIntersection(
        center, {_currentState.inverseX(Pitch::GOAL_LINE), 0}, radius));
    for (int i = 0; i < 8; ++i) {
        const double angle = GMath::PI * i * 0.25;
        _points.push_back(center + Coords{GMath::Cos(angle), GMath::Sin(angle)} * radius);
    }

    DebugFrame* frame = _currentState.Generator().CurrentDebugFrame();
    if (frame) addDribblingZone(*frame, center, radius, _teamAttackLogic->voronoiEdges);

    constexpr double NO_WAY_SQUARED = 0.0225;
    // If every point is dropped, for instance because the radius is below 0.15, this start value
    // is returned, and its rating loses to any real one.
    DribblingDecision best{center, dribblingDuration, LOWEST};
    for (Coords& point : _points) {
        Geometry::putCoordsToFieldLimits(point);
        // Checked after the point was pulled back into the field, because a spot beyond the
        // sideline may end up almost where he already stands.
        if (GMath::Less(Geometry::calcDistanceToCompare(point, center), NO_WAY_SQUARED)) continue;
        const double rating = rateDribblingPoint(footballer, point, dribblingDuration);
        if (frame) frame->openingPoints.push_back({point, rating});
        // Only a strictly better point replaces the best, so among equals the one added first
        // wins: gaps, then the goal, then the eight directions.
        if (!GMath::Greater(rating, best.Rating)) continue;
        best.CoordsToDribbling = point;
        best.Rating = rating;
    }

    // Nobody dribbles before his own goal with an enemy near.
    constexpr double OWN_GOAL_AREA = 73, NEAR_SQUARED = 64;
    const FootballerOnField* enemy = footballer.team.enemyTeam->closestToBall;
    if (GMath::Greater(Geometry::getDistanceToLineX(center, footballer.team.EndFieldLine()), OWN_GOAL_AREA) &&
        GMath::Less(Geometry::calcDistanceToCompare(center, enemy->coords), NEAR_SQUARED))
        best.Rating = 0;
    // Only the rating was lowered. Point and frames stay usable, because getDecisionWithBall falls
    // back on dribbling when neither shot nor pass wins.
    return best;
}

double GameLogic::rateDribblingPoint(FootballerOnField& footballer, const Coords& dribblingPoint, int dribblingTime) {
    const double direction = getDirection(footballer.coords, dribblingPoint);
    const UnitTrajectory& run =
        footballer.calcTrajectory(dribblingPoint, footballer.getSpeedByRunningType(RunningType::WITH_BALL));

    int earliest = std::numeric_limits<int>::max();
    for (const FootballerOnField* enemy : footballer.team.enemyTeam->footballersOnField) {
        const int time = Geometry::getInterceptTime(run, *enemy);
        if (time >= earliest) continue;
        earliest = time;
        const bool isInTheWay =
            GMath::Less(getTurn(direction, getDirection(footballer.coords, enemy->coords)), GMath::PI / 4);
        // An enemy within 45 degrees to either side of the run, who is the earliest so far and
        // gets there in time, makes the point worthless at once.
        if (time <= dribblingTime && isInTheWay) return 0;
    }

    // Turns the way to the goal into a share: a summand of 18 gives 72 / 90 = 0.8, and above 90
    // the ratio is negative. A point whose run can be cut off in time is then rated by the
    // stricter of two cases, as not free.
    const double ratio = (90 - getDistanceToGateSummand(dribblingPoint, footballer.team)) / 90;
    return earliest <= dribblingTime ? ratePointByDistance(ratio, 0) : rateFreePoint(ratio);
}

Coords GameLogic::getBestOpeningCoords(FootballerOnField& comrade, const Coords& circleCoords, double radius) {
    _points.clear();
    addPointsInGaps(circleCoords, radius, radius, _points);
    // Gap points in offside are dropped, while the two points ahead are moved out of it instead.
    // So at least two candidates remain even when there are no gaps.
    std::erase_if(_points, [&](const Coords& point) { return _currentState.isCoordsInOffside(point); });
    const double goalX = _currentState.inverseX(Pitch::GOAL_LINE);
    for (const Coords& ahead : {Coords{goalX, comrade.coords.Y}, Coords{goalX, 0}}) {
        _points.push_back(Geometry::getCircleAndLineFromCenterIntersection(circleCoords, ahead, radius));
        _currentState.moveCoordsFromOffside(_points.back());
    }

    Coords best;
    double bestRating = LOWEST;
    for (const Coords& point : _points) {
        const double rating = rateOpeningPoint(point, comrade);
        if (!GMath::Greater(rating, bestRating)) continue;
        best = point;
        bestRating = rating;
    }
    return best;
}

double GameLogic::rateOpeningPoint(const Coords& openingPoint, const FootballerOnField& comrade) const {
    // Far from the enemies and from his comrades, near the goal, and not too far from his place.
    const TeamOnField& team = comrade.team;
    // Comrades count by where they are heading, so that two of them do not choose the same spot;
    // enemies count by where they stand. He himself is left out of the search.
    const FootballerOnField* mate = team.getNearestFootballerByWaypointTo(openingPoint, &comrade);
    const FootballerOnField* enemy = team.enemyTeam->getNearestFootballerTo(openingPoint, nullptr);
    const double toMate = Geometry::calcDistance(openingPoint, mate->Waypoint()) / 10;
    const double toEnemy = Geometry::calcDistance(openingPoint, enemy->coords);
    const double toGoal = getDistanceToGateSummand(openingPoint, team);
    const double toPlace = Geometry::calcDistance(openingPoint, comrade.tacticPositions.attackCoords);

    // A penalty for a comrade closer than 10: none from 10 on, -7.5 at 5 (0.25 * 100 - 100, times
    // 0.1), and -10 on the same spot.
    const double crowding = (GMath::Min(1.0, toMate * toMate) * 100 - 100) * 0.1;
    // The way to the goal usually outweighs the rest: an enemy 10 away adds 1, while a goal
    // summand of 20 at weight 0.9 takes off 18. Ratings are therefore often negative, which is why
    // the search starts from LOWEST and not from 0.
    return ((toEnemy * 0.1 - toGoal * getGoalWeight(team.order.Tactic.GameStyle)) + crowding) -
           toPlace * comrade.tacticPositions.openningCoef;
}

}  // namespace engine
