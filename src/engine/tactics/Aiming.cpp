/*
 * Judges chances to shoot and to cross. For a shot, GoalView turns the goal into a range of angles
 * seen by the shooter, and each enemy multiplies the share of shots that pass through the part he
 * covers; calcBestScatter fills it and takes the most open window. For a cross,
 * getFootballersForCross keeps the comrades whose pass zone touches the header zone. Pitch
 * coordinates go through inverseCoords before they are compared with anything in the script frame.
 */
#include "engine/algorithms/StableSort.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"

#include <algorithm>

namespace engine {
namespace {

// What a shooter sees of the goal. All points are in the script frame, where the goal lies at +x: there angles compare.
class GoalView {
public:
    explicit GoalView(const Coords& shooter)
        : _shooter(shooter), _posts(Geometry::getGatesPostAngles(shooter, Geometry::GOAL_IN_SCRIPT_FRAME)) {
        // The walk in getOpenness starts at a border, so the top post needs one with a neutral
        // factor even when nobody blocks.
        _borders.push_back({_posts.X, 1});
    }

    // An enemy who reaches so far to both sides lets this share of the shots through.
    void addBlocker(const Coords& enemy, double radius, double share) {
        Coords covered = Geometry::getBlockingAngles(_posts.X, _posts.Y, _shooter, enemy, radius);
        if (covered == Coords{}) {
            // He covers nothing of the goal, or all of it.
            const double toEnemy = GMath::Atan2(enemy.Y - _shooter.Y, enemy.X - _shooter.X);
            // Half the angle he covers: a radius of 1 at a distance of 10 gives about 0.1 radians.
            // If the top post is further than that from his direction, he is beside the goal;
            // otherwise he hides all of it.
            const double half = GMath::Atan2(radius, Geometry::calcDistance(_shooter, enemy));
            if (GMath::Greater(GMath::Abs(_posts.X - toEnemy), half)) return;
            covered = _posts;
        }
        // The share applies from the upper angle and is undone at the lower one: 0.4 and then 2.5
        // multiply back to 1. Where blockers overlap their shares multiply, and a share of zero is
        // not allowed because of the division.
        _borders.push_back({covered.X, share});
        _borders.push_back({covered.Y, 1 / share});
    }

    // The most open window of this width, and how open it is. Of equally open ones the first: downwards from the top
    // post and from each border, then upwards from the bottom post and from each border.
    Pair<Coords, double> getBestScatter(double width) {
        // getOpenness relies on this order, so it must not be called before the sort.
        stableSort(_borders, [](const Border& a, const Border& b) { return GMath::Greater(a.angle, b.angle); });
        const auto [top, bottom] = _posts;
        // What lies below the bottom post counts as closed: a free goal 0.2 wide seen through a
        // window of 0.25 is 0.8 open.
        if (GMath::Greater(width, top - bottom)) return {_posts, getOpenness(top, top - width) / width};

        Pair<Coords, double> best;
        const auto tryWindow = [&](double from, double to) {
            const double openness = getOpenness(GMath::Max(from, to), GMath::Min(from, to)) / width;
            // Must be strictly greater, so that the first of equal windows stays. The pair keeps
            // the direction of the search: windows tried upwards have the lower angle first.
            if (GMath::Greater(openness, best.Second)) best = {{from, to}, openness};
        };
        // Openness changes linearly while no edge of the window crosses a border, so it is enough
        // to try windows with an edge on a border or a post. Those that would stick out of the
        // goal are left out.
        for (const Border& border : _borders)
            if (GMath::GreaterOrEqual(border.angle - width, bottom)) tryWindow(border.angle, border.angle - width);
        tryWindow(bottom, bottom + width);
        for (size_t i = _borders.size(); i-- > 0;)
            if (const double from = _borders[i].angle; GMath::LessOrEqual(from + width, top))
                tryWindow(from, from + width);
        return best;
    }

private:
    // Here, going down, something begins or ends to cover the goal.
    struct Border {
        double angle;
        double factor;
    };

    // The part of a window through which shots pass.
    double getOpenness(double upper, double lower) const {
        // Adds up the sections between borders, each weighted with the product of the factors so
        // far. For a window from 0.3 to 0.1 with borders at 0.3 (factor 1) and 0.2 (factor 0.5)
        // this is 0.1 + 0.05 = 0.15, which the caller divides by the width 0.2 to get 0.75.
        double sum = 0, share = 1;
        for (size_t i = 0; i < _borders.size(); ++i) {
            share *= _borders[i].factor;
            const double end = i + 1 < _borders.size() ? _borders[i + 1].angle : _posts.Y;
            // Sections outside the window come out negative and count as zero.
            sum += share * std::max(std::min(_borders[i].angle, upper) - std::max(end, lower), 0.0);
        }
        return sum;
    }

    Coords _shooter;
    Coords _posts;
    // Two borders for each blocker: one for the top post, four for the goalkeeper's two circles
    // and 128 for 64 others.
    FixedList<Border, 2 * 64 + 5> _borders;
};

}  // namespace

bool GameLogic::canFootballerShoot(const FootballerOnField& footballer) const {
    constexpr double BESIDE_GOAL_X = 43.8;
    // Beyond the post and this close to the end line the angle is too narrow; absolute values make
    // it hold at both ends of the pitch.
    if (GMath::Greater(GMath::Abs(footballer.coords.Y), Pitch::POST) &&
        GMath::Greater(GMath::Abs(footballer.coords.X), BESIDE_GOAL_X))
        return false;

    constexpr double HIGH_BALL = 1.2, LONGEST_WITH_HIGH_BALL = 14;
    const TeamOnField& team = footballer.team;
    const double distance = Geometry::getDistanceToGates(footballer.coords, team.enemyTeam->Gates());
    const bool isTerrible = footballer.perkMods.isActive(Perk::TERRIBLE_SHOT);
    // The ball's height matters only from afar: at 1.5 high a shot from 15 is refused, while one
    // from 13 is judged by the play style's limit alone.
    if (GMath::Greater(distance, team.getPlayStyleShotDist(isTerrible)) ||
        (GMath::Greater(_currentState.ball.Coords().Z, HIGH_BALL) && GMath::Greater(distance, LONGEST_WITH_HIGH_BALL)))
        return false;
    return footballer.isRunningToDefendingGates();
}

Pair<Coords, double> GameLogic::calcBestScatter(const FootballerOnField& footballer) const {
    const Configuration& config = _currentState.Generator().Config();
    const TeamOnField& enemies = *footballer.team.enemyTeam;
    const Coords shooter = _currentState.inverseCoords(footballer.coords);
    GoalView view(shooter);

    const Coords goalkeeper = _currentState.inverseCoords(enemies.goalkeeper->coords);
    view.addBlocker(goalkeeper, config.GoalkeeperProtectionRadius, config.GoalkeeperCrossRate);
    // The inner circle lies within the outer one, whose share already applies there. With rates of
    // 0.5 outside and 0.1 inside the factor is 0.2, and 0.5 * 0.2 gives the 0.1 that is wanted.
    view.addBlocker(goalkeeper, config.GoalkeeperInnerProtectionRadius,
                    config.GoalkeeperInnerCrossRate / config.GoalkeeperCrossRate);
    for (const FootballerOnField* enemy : enemies.footballersOnField) {
        const Coords coords = _currentState.inverseCoords(enemy->coords);
        // The goalkeeper is already in, and men level with the shooter or behind him can't block.
        if (!enemy->isGoalkeeper() && GMath::Greater(coords.X, shooter.X))
            view.addBlocker(coords, config.FootballerProtectionRadius, config.FootballerCrossRate);
    }

    const bool isTerrible = footballer.perkMods.isActive(Perk::TERRIBLE_SHOT);
    const auto best = view.getBestScatter(isTerrible ? config.TerribleShotAngle : config.ShotAngle);
    if (DebugFrame* frame = _currentState.Generator().CurrentDebugFrame()) {
        const Line line = Geometry::getShotLineOnGoal(shooter, best.First, Geometry::GOAL_IN_SCRIPT_FRAME);
        const Coords ball = _currentState.ball.Coords().Coords2d();
        // Debug lines are stored as pairs of points in pitch coordinates, so each end is turned
        // back and preceded by the ball.
        for (const Coords& end : {Coords{line.x1, line.y1}, Coords{line.x2, line.y2}}) {
            frame->debugLines.push_back(ball);
            frame->debugLines.push_back(_currentState.inverseCoords(end));
        }
    }
    return best;
}

bool GameLogic::canFootballerCross(const FootballerOnField& footballer) const {
    constexpr double TOO_NEAR = 6, LONGEST_TO_END_LINE = 25;
    const Rectangle& crossZone = _currentState.Generator().Config().CrossZone();
    const Coords coords = _currentState.inverseCoords(footballer.coords);
    // The cross zone is in the script frame and needs the converted point, while the end line is
    // the team's own and takes the pitch coordinates. Exactly 6 from the zone or 25 from the line
    // is still allowed.
    return !crossZone.isCoordsIn(coords) && footballer.isRunningToDefendingGates() &&
           !GMath::Less(Geometry::calcDistance(coords, crossZone.getNearestPoint(coords)), TOO_NEAR) &&
           !GMath::Greater(Geometry::getDistanceToLineX(footballer.coords, footballer.team.EndFieldLine()),
                           LONGEST_TO_END_LINE);
}

FootballerList GameLogic::getFootballersForCross(const FootballerOnField& crossExecutor, bool activeSprinter) {
    const Rectangle& headerZone = _currentState.Generator().Config().CrossHeaderZone();
    FootballerList headers, others;
    for (FootballerOnField* comrade : crossExecutor.team.footballersOnField) {
        if (comrade == &crossExecutor || _currentState.isCoordsInOffside(comrade->coords)) continue;
        // Asked even for a man already in the zone, and with activeSprinter set it may use up his
        // perk.
        const Circle passZone = getPassZoneForComrade(*comrade, activeSprinter);
        const Coords center = _currentState.inverseCoords(Coords{passZone.x, passZone.y});
        const bool canReachZone =
            _currentState.isCoordsInFigure(headerZone, comrade->coords) ||
            GMath::LessOrEqual(Geometry::calcDistanceToCompare(center, headerZone.getNearestPoint(center)),
                               passZone.r * passZone.r);
        if (canReachZone) (comrade->perkMods.Contains(Perk::HEADER) ? headers : others).push_back(comrade);
    }
    // One reachable man with the HEADER perk is enough to drop all the others.
    return headers.empty() ? others : headers;
}

// Where he is before a ball that is sent there now.
Circle GameLogic::getPassZoneForComrade(FootballerOnField& comrade, bool activeSprinter) {
    constexpr double FAR_FROM_END_LINE = 65, MARGIN = 0.65;
    const Coords ball = _currentState.ball.Coords().Coords2d();
    const double distance = Geometry::calcDistance(ball, comrade.coords);
    // The perk is tried last, only for a man near enough to the end line, and before his speed is
    // read below.
    if (activeSprinter &&
        GMath::LessOrEqual(Geometry::getDistanceToLineX(comrade.coords, comrade.team.EndFieldLine()),
                           FAR_FROM_END_LINE) &&
        comrade.perkMods.tryActive(Perk::SPRINTER))
        comrade.setSprinterState(3);

    const double timesFaster =
        Configuration::getPassSpeedByDistance(distance) / comrade.getSpeedByRunningType(RunningType::AVERAGE);
    // The points he reaches before the ball form a circle whose centre lies beyond him, seen from
    // the ball. At a distance of 30 and a ball twice as fast, the centre is 30 / (4 - 1) = 10
    // behind him and the full radius 20, which the margin cuts to 13. The ball must be faster than
    // he is, since equal speeds would divide by zero.
    const double factor = distance / (timesFaster * timesFaster - 1);
    const Coords center = comrade.coords + Geometry::vectorNormalize(comrade.coords - ball) * factor;
    const double radius = timesFaster * factor * MARGIN;
    if (DebugFrame* frame = _currentState.Generator().CurrentDebugFrame()) {
        frame->circles.push_back(center);
        frame->circlesRadiuses.push_back(radius);
    }
    return {center.X, center.Y, radius};
}

}  // namespace engine
