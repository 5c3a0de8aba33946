/*
 * Finds a pass for the man with the ball. The search gathers the comrades who may be passed to,
 * lays candidate points round the place where each is heading, rates them with the function it is
 * given and takes the best or the second best. Candidates come from the Voronoi edges in the
 * team's attack logic, read as they stand at the call, and from six fixed places round each
 * comrade. The buffers _passPoints and _points are cleared and filled again as the search goes on,
 * so nothing in them outlasts the next one.
 */
#include "engine/algorithms/Voronoi.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>

namespace engine {
namespace {

// In metres, from the ball to the point, not to the comrade who is to run there.
constexpr double LONGEST_PASS = 45;

Coords clampedToField(Coords coords) {
    Geometry::putCoordsToFieldLimits(coords);
    return coords;
}

// Forward passes of about 20 m suit a target man best.
double getTargetManRateMod(const PassPoint& pass) {
    // From 0 at 10 m backwards to 1 at 10 m forwards. A pass of 30 m that gains 5 m gets 0.75 here
    // and 0.5 for its length, so 0.75 * 0.5 * 0.75 = 0.28.
    const double forward = Geometry::clamp(pass.passDistX / 20 + 0.5, 0, 1);
    const double length = Geometry::clamp(GMath::Abs(pass.distance - 20) / -20 + 1, 0, 1);
    return forward * length * 0.75;
}

// Whether a footballer on the move sees a comrade: before him, or close behind.
bool isInView(const FootballerOnField& ballOwner, const FootballerOnField& comrade) {
    constexpr double CLOSE_BEHIND = 10;
    const Coords way = comrade.coords - ballOwner.coords;
    // The cosine of the angle between his heading and the way to the comrade, so angles need no
    // wrapping. Below -0.71 the comrade is within 45 degrees of straight behind; one between 90
    // and 135 degrees off is not seen, however near.
    const double ahead = GMath::Cos(GMath::Atan2(way.Y, way.X) - ballOwner.Angle());
    return GMath::Greater(ahead, 0) ||
           (GMath::Less(ahead, GMath::Sqrt(2) * -0.5) &&
            GMath::Less(Geometry::calcDistance(ballOwner.coords, comrade.coords), CLOSE_BEHIND));
}

}  // namespace

PassDecision GameLogic::calcPassDecision(FootballerOnField& footballer) {
    PassChoice choice = PassChoice::BEST;
    // The coin is tossed only if the perk does not come on. A playmaker gets the best pass; anyone
    // else gets the second best half of the time.
    if (footballer.perkMods.tryActive(Perk::PLAYMAKER))
        footballer.perkMods.activate(Perk::PLAYMAKER, 1);
    else if (!_currentState.Generator().Random().NextBool())
        choice = PassChoice::SECOND_BEST;
    return getPassByEvaluatingFunction(footballer, &PassRating::ratePassPointBySmartEvaluator, choice)
        .value_or(PassDecision{});
}

std::optional<PassDecision> GameLogic::getPassByEvaluatingFunction(const FootballerOnField& ballOwner,
                                                                   EvaluatingFunction rate, PassChoice choice) {
    // best and second point into this buffer, so it must not grow once the search for them has
    // begun. The decision holds a copy.
    std::vector<PassPoint>& points = _passPoints;
    getAllPassPoints(getPassAvailableComradesForPass(ballOwner), points);
    if (points.empty()) return std::nullopt;

    const bool isPlaymaker = ballOwner.perkMods.isActive(Perk::PLAYMAKER);
    const PassRating rating(_currentState, ballOwner.team, !isPlaymaker);
    DebugFrame* frame = _currentState.Generator().CurrentDebugFrame();
    for (PassPoint& point : points) {
        point.rating = (rating.*rate)(point);
        // Recorded before the target man's bonus, so the debug frame shows the plain rating.
        if (frame) frame->openingPoints.push_back({point.coords, point.rating});
        if (point.comradeToPass->perkMods.isActive(Perk::TARGET_MAN)) point.rating += getTargetManRateMod(point);
    }

    // Of equally good points the one nearer to the goal. The nearest of all stands in both places until it is beaten.
    const auto isNearer = [](const PassPoint& a, const PassPoint& b) {
        return GMath::Less(a.distanceToGate, b.distanceToGate);
    };
    const auto isBetter = [&](const PassPoint& a, const PassPoint& b) {
        return GMath::Greater(a.rating, b.rating) || (GMath::Compare(a.rating, b.rating) && isNearer(a, b));
    };
    const PassPoint* best = &*std::min_element(points.begin(), points.end(), isNearer);
    // If the nearest point also has the highest rating, nothing replaces it in either place, and
    // the second best is then the best itself.
    const PassPoint* second = best;
    for (const PassPoint& point : points) {
        // With ratings 5 (the nearest), 7 and 6 in this order, 7 pushes 5 down to second, then 6
        // takes second from it.
        if (isBetter(point, *best)) {
            second = best;
            best = &point;
        } else if (&point != best && isBetter(point, *second)) {
            second = &point;
        }
    }

    // A second choice below 0 gives way only to a best above 0: with 0.4 and -0.2 the best is
    // played, with -0.1 and -0.3 the second stays.
    const bool isSecondBad = GMath::Less(second->rating, 0) && GMath::Greater(best->rating, 0);
    PassDecision decision{choice == PassChoice::BEST || isSecondBad ? *best : *second};
    const bool isTargetMan = decision.PassPoint.comradeToPass->perkMods.isActive(Perk::TARGET_MAN);
    // A target man who was only second still carries the best rating, so whoever compares the
    // decision with others sees no loss.
    if (isTargetMan) decision.PassPoint.rating = best->rating;
    decision.Interceptable = !isPlaymaker && !isTargetMan;
    return decision;
}

FootballerList GameLogic::getPassAvailableComradesForPass(const FootballerOnField& ballOwner) const {
    FootballerList available;
    // A man who stands can turn to anybody, so the view limits only one on the move.
    for (FootballerOnField* comrade : ballOwner.team.footballersOnField)
        if (comrade != &ballOwner && comrade->SlowpokeCount() == 0 &&
            !_currentState.isCoordsInOffside(comrade->coords) &&
            (ballOwner.isStanding() || isInView(ballOwner, *comrade)))
            available.push_back(comrade);
    return available;
}

void GameLogic::getAllPassPoints(const FootballerList& comradesToPass, std::vector<PassPoint>& points) {
    points.clear();
    const Coords ball = _currentState.ball.Coords().Coords2d();
    for (FootballerOnField* comrade : comradesToPass) {
        // Has to come before the rating, which reads whether the perk is active.
        if (comrade->perkMods.tryActive(Perk::TARGET_MAN)) comrade->perkMods.activate(Perk::TARGET_MAN, 1);
        getAvailablePointsForOpening(*comrade, _points);
        for (const Coords& point : _points)
            if (GMath::LessOrEqual(Geometry::calcDistance(ball, point), LONGEST_PASS))
                points.emplace_back(ball, point, *comrade);
    }
}

void GameLogic::getAvailablePointsForOpening(const FootballerOnField& footballer, std::vector<Coords>& points) const {
    // Where he will be when the ball comes: on his way, and the further the more he runs away from it.
    const Coords ball = _currentState.ball.Coords().Coords2d();
    // A twentieth of the way from the ball to him: 1 m when he is 20 m off.
    const Coords away = (footballer.coords - ball) * 0.05;
    const double turn = Geometry::vectorDotProduct(Geometry::vectorNormalize(away), footballer.MoveDirection());
    // Six times his speed when he runs straight away from the ball, three times when he runs
    // straight towards it.
    const Coords run = footballer.Speed() * 1.5 * (turn + 3);
    Coords shift = away + run;
    // The two parts may not add up beyond the longer one: 1 m and 3 m in the same direction give 3
    // m, not 4.
    const double longest = GMath::Max(away.Length(), run.Length());
    if (GMath::Greater(shift.Length(), longest)) shift = Geometry::vectorNormalize(shift) * longest;

    const Coords center = footballer.coords + shift;
    // Grows with the distance from the ball and when he runs away from it. At 20 m and a turn of 0
    // it is 5 * 30 * 0.035 = 5.25 m, and the radius 2.63 m.
    const double reach = (turn + 5) * ((Geometry::calcDistance(center, ball) + 10) * 0.035);
    const double radius = reach * 0.5;

    points.clear();
    addPointsInGaps(center, reach, radius, points);
    const double goalX = _currentState.inverseX(Pitch::GOAL_LINE);
    // One point straight ahead of him and one towards the middle of the goal, both on the circle.
    for (const Coords& ahead : {Coords{goalX, footballer.coords.Y}, Coords{goalX, 0}})
        points.push_back(clampedToField(Geometry::getCircleAndLineFromCenterIntersection(center, ahead, radius)));
    // Puts the four diagonal points on the same circle, as a step of this size along both axes is
    // one radius long.
    const double diagonal = radius * GMath::Sqrt(0.5);
    for (const Coords& aside : {Coords{diagonal, diagonal}, Coords{-diagonal, diagonal}, Coords{-diagonal, -diagonal},
                                Coords{diagonal, -diagonal}})
        points.push_back(clampedToField(center + aside));
}

void GameLogic::addPointsInGaps(const Coords& center, double reachOfEnds, double radius,
                                std::vector<Coords>& points) const {
    // Tells whether the end is within reach, also when it was there already: edges that meet share
    // an end, which must be listed once.
    const auto addEnd = [&](const Coords& end) {
        if (!GMath::Less(Geometry::calcDistanceToCompare(end, center), reachOfEnds * reachOfEnds)) return false;
        if (std::find(points.begin(), points.end(), end) == points.end()) points.push_back(end);
        return true;
    };
    for (const GraphEdge& edge : _teamAttackLogic->voronoiEdges) {
        const Coords start{edge.x1, edge.y1}, end{edge.x2, edge.y2};
        const bool isStartInside = addEnd(start), isEndInside = addEnd(end);
        // An edge with at least one end out of reach gives the points where it crosses the smaller
        // circle, beside the end that may have been added.
        if (isStartInside && isEndInside) continue;
        for (const Coords& crossing : Geometry::getCircleAndSegmentIntersection(start, end, center, radius))
            points.push_back(crossing);
    }
}

}  // namespace engine
