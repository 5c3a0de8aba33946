/*
 * Builds one team from its order and answers questions about it: who stands where, who is nearest,
 * how far the lines reach, who can stop a shot. The constructor fixes the sequence: men are
 * created and put in lines, then roles are dealt, then opening styles, sorting and side follow.
 * Men are owned by _everybody, while the lines, the roles and footballersOnField only point at
 * them. Methods that look at the opponent go through enemyTeam, which the constructor leaves null,
 * so it must be linked before they are called.
 */
#include "engine/pitch/TeamOnField.h"

#include "engine/ball/Ball.h"
#include "engine/config/Configuration.h"
#include "engine/core/MatchOrder.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/Goalkeeper.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr double GOAL_X = Pitch::GOAL_LINE;

// Takes its list by value, so the sort works on a copy and the lists of the order keep their own
// sequence.
std::vector<FootballerPtr> sortedById(std::vector<FootballerPtr> footballers) {
    std::stable_sort(footballers.begin(), footballers.end(),
                     [](const FootballerPtr& a, const FootballerPtr& b) { return a->CompareTo(*b) < 0; });
    return footballers;
}

}  // namespace

// A numbered position is first reduced to its primary one, so men who share a position always fall
// in the same line. The result is also used as an index into _lines and into the columns of
// OPENINGS, so the order of LineType matters to both.
LineType getLineTypeByPosition(Positions position) {
    using enum Positions;
    switch (Position::GetPrimaryPosition(position)) {
        case LWD:
        case DM:
        case RWD:
            return LineType::DEFENDING_MIDFIELDERS;
        case LM:
        case CM:
        case RM:
            return LineType::MIDFIELDERS;
        case LW:
        case AM:
        case RW:
            return LineType::ATTACKING_MIDFIELDERS;
        case LF:
        case CF:
        case RF:
            return LineType::FORWARDS;
        default:
            return LineType::DEFENDERS;
    }
}

// The order is kept by reference and read again later, for the tactic and the team type, so it
// must outlive the team.
TeamOnField::TeamOnField(TimeGenerator& generator, const Order& order, Side side, int substitutionsRemains)
    : order(order), _generator(generator), _substitutionsRemains(substitutionsRemains) {
    substitutes = sortedById(order.Substitutes);

    for (const FootballerPtr& footballer : sortedById(order.FirstTeam)) {
        FootballerOnField& added = addFootballer(footballer);
        if (added.isGoalkeeper())
            goalkeeper = static_cast<Goalkeeper*>(&added);
        else
            addFootballerToLine(added);
    }

    // The lists hold pointers to men on the pitch, so they can be filled only after the loop
    // above. setRoles then takes the first man out of each list.
    initRoles(order.PenaltyList, _penaltyList);
    initRoles(order.LeftFreekickList, _leftFreekickList);
    initRoles(order.RightFreekickList, _rightFreekickList);
    initRoles(order.LeftCornerList, _leftCornerList);
    initRoles(order.RightCornerList, _rightCornerList);
    setRoles();
    setMaxOpeningStyleToFootballers();
    // Comes after setRoles, which therefore still sees the men by identifier. That decides which
    // of two equally skilled men becomes captain.
    sortFootballersOnField();
    setSide(side);
}

// Defined here because the header only declares FootballerOnField, and destroying the unique_ptrs
// in _everybody needs the complete type.
TeamOnField::~TeamOnField() = default;

engine::TeamType TeamOnField::TeamType() const { return order.TeamType; }

// _everybody owns the new man through a unique_ptr, so the returned reference and the raw pointers
// elsewhere stay valid when that vector grows.
FootballerOnField& TeamOnField::addFootballer(FootballerPtr footballer) {
    // Copied into the record before the pointer is moved away below.
    _generator.TimeRecord().Cast.push_back(footballer);
    // Only while the team has no goalkeeper does a man in goal become a Goalkeeper; one added
    // later is a plain FootballerOnField.
    if (!goalkeeper && footballer->CurrentPositionOnField() == Positions::GK)
        _everybody.push_back(std::make_unique<Goalkeeper>(_generator, *this, std::move(footballer)));
    else
        _everybody.push_back(std::make_unique<FootballerOnField>(_generator, *this, std::move(footballer)));
    footballersOnField.push_back(_everybody.back().get());
    return *_everybody.back();
}

void TeamOnField::setMaxOpeningStyleToFootballers() {
    struct Opening {
        bool tries;
        double coef;
    };
    // By the general tactic, from defence to attack, and by line.
    static constexpr Opening OPENINGS[5][5] = {
        {{false, 6.0}, {false, 6.0}, {true, 3.0}, {true, 3.0}, {true, 1.0}},
        {{false, 4.5}, {false, 4.5}, {true, 2.0}, {true, 2.0}, {true, 0.5}},
        {{false, 3.0}, {false, 3.0}, {true, 1.0}, {true, 1.0}, {true, 0.1}},
        {{false, 3.0}, {true, 3.0}, {true, 0.7}, {true, 0.7}, {true, 0.0}},
        {{true, 3.0}, {true, 3.0}, {true, 0.5}, {true, 0.5}, {true, 0.0}},
    };
    const int tactic = order.Tactic.GeneralTactic;
    // Five bands with upper limits 20, 40, 60 and 80. A tactic of 50 gives band 2, where a forward
    // tries openings with 0.1 and a defender does not, with 3.0.
    const int band = tactic < 21 ? 0 : tactic < 41 ? 1 : tactic < 61 ? 2 : tactic < 81 ? 3 : 4;

    for (FootballerOnField* footballer : footballersOnField) {
        const Opening& opening = OPENINGS[band][size_t(getLineTypeByPosition(footballer->position))];
        footballer->tacticPositions.tryOpening = opening.tries;
        footballer->tacticPositions.openningCoef = opening.coef;
    }
}

void TeamOnField::sortFootballersOnField() {
    // The list is rebuilt from the goalkeeper and the lines, so a man who stands in no line would
    // drop out of it.
    footballersOnField = {goalkeeper};
    for (const FootballerList& line : _lines)
        for (FootballerOnField* footballer : line) footballersOnField.push_back(footballer);
}

// The side has to be stored first, since IsLeft here and IsRight in updateTacticPositions read it.
// The places of all men are then worked out anew.
void TeamOnField::setSide(Side side) {
    _side = side;
    const double x = IsLeft() ? -GOAL_X : GOAL_X;
    _gates = {{x, 0}, {x, Pitch::POST}, {x, -Pitch::POST}};
    _endFieldLine = -x;
    for (FootballerOnField* footballer : footballersOnField) updateTacticPositions(*footballer);
}

void TeamOnField::updateTacticPositions(FootballerOnField& footballer) const {
    // Configured for a team on the left.
    const PositionsCoords& places = _generator.Config().getPositionsCoordsByPosition(footballer.position);
    // Both coordinates change sign for a team on the right, which is a half turn about the centre
    // spot: (-30, 10) becomes (30, -10).
    const double turn = IsRight() ? -1 : 1;
    TacticPositions& own = footballer.tacticPositions;
    own.attackCoords = places.Attack * turn;
    own.defendCoords = places.Defend * turn;
    own.startAttackCoords = places.StartAttack * turn;
    own.startDefendCoords = places.StartDefend * turn;
}

// Numbers the men who share a primary position from 1, in the order of footballersOnField, and
// refreshes their places. A man left alone gets the bare position back. Call it after the list has
// changed, so that it counts exactly those who are there.
void TeamOnField::updateFootballersPositionOnField(Positions position) {
    FootballerList sharing;
    for (FootballerOnField* footballer : footballersOnField)
        if (Position::GetPrimaryPosition(footballer->position) == position) sharing.push_back(footballer);

    const int count = int(sharing.size());
    for (int i = 0; i < count; ++i) {
        sharing[i]->position = count == 1 ? position : Position::Generate(position, i + 1, count);
        updateTacticPositions(*sharing[i]);
    }
}

// The line is ordered by the y of each man's defending place, smallest first. On a later addition
// that place must already be set by updateTacticPositions, or he is sorted by a stale value.
void TeamOnField::addFootballerToLine(FootballerOnField& footballer) {
    FootballerList& line = _lines[size_t(getLineTypeByPosition(footballer.position))];
    line.push_back(&footballer);

    // From right to left. While the team is built nobody has a place yet, so a line begins in the order of identifiers.
    const auto y = [&](size_t i) { return line[i]->tacticPositions.defendCoords.Y; };
    for (size_t i = 0; i < line.size(); ++i)
        for (size_t j = i + 1; j < line.size(); ++j)
            if (GMath::Greater(y(i), y(j))) std::swap(line[i], line[j]);
}

// Searches all lines and stops at the first hit, so a man who stands in no line changes nothing.
void TeamOnField::removeFootballerFromLine(FootballerOnField& footballer) {
    for (FootballerList& line : _lines)
        if (line.remove(&footballer)) return;
}

FootballerList TeamOnField::getNearestFootballersTo(const Coords& coords, int unitsCount) const {
    return Geometry::getNearestFootballersTo(footballersOnField, coords, unitsCount);
}

FootballerOnField* TeamOnField::getNearestFootballerTo(const Coords& coords,
                                                       const FootballerOnField* exceptUnit) const {
    return Geometry::getNearestFootballerTo(footballersOnField, coords, false, false, exceptUnit);
}

FootballerOnField* TeamOnField::getNearestFootballerByWaypointTo(const Coords& coords,
                                                                 const FootballerOnField* exceptUnit) const {
    FootballerOnField* nearest = nullptr;
    double nearestDistance = std::numeric_limits<double>::max();
    for (FootballerOnField* footballer : footballersOnField) {
        if (footballer == exceptUnit) continue;
        const double distance = Geometry::calcDistanceToCompare(coords, footballer->Waypoint());
        // A tie keeps the man found earlier, so the order of footballersOnField decides between
        // equals.
        if (!GMath::Less(distance, nearestDistance)) continue;
        nearest = footballer;
        nearestDistance = distance;
    }
    return nearest;
}

void TeamOnField::calcClosestFootballersToBall() {
    // The height of the ball is dropped: a high ball counts as being at the spot below it.
    closestToBall = getNearestFootballerTo(_generator.CurrentState().ball.Coords().Coords2d(), nullptr);
}

FootballerOnField* TeamOnField::getForward() const {
    return getNearestFootballerTo(enemyTeam->Gates().Center, nullptr);
}

double TeamOnField::getLastDefenderX() const {
    // Starts from the worst value for the side, so the first outfield player replaces it. For a
    // team on the left the last man has the smallest x, on the right the largest. Without outfield
    // players the starting value itself is returned.
    double last = IsRight() ? std::numeric_limits<double>::lowest() : std::numeric_limits<double>::max();
    for (const FootballerOnField* footballer : footballersOnField) {
        if (footballer->position == Positions::GK) continue;
        const double x = footballer->coords.X;
        if (IsRight() ? GMath::Greater(x, last) : GMath::Less(x, last)) last = x;
    }
    return last;
}

double TeamOnField::getFrontLine(const Ball& ball) const {
    // 2 m short of the last defender, but never behind the ball.
    const double lastDefender = enemyTeam->getLastDefenderX();
    const double ballX = ball.Coords().X;
    // With the last defender at 30, a ball at 10 gives 28 and a ball at 35 gives 35. The other
    // side is the mirror image.
    if (IsLeft()) return GMath::Greater(lastDefender, ballX) ? lastDefender - 2 : ballX;
    return GMath::Less(lastDefender, ballX) ? lastDefender + 2 : ballX;
}

// Scales the back line's distance from its own goal line by the share of the pitch that the front
// line has covered. If GOAL_X were 50, a left team with both values at 0 would get 50 * 50 / 100 -
// 50 = -25; with the front line at 50 it would get the full 0.
double TeamOnField::getBackLine(double backLineInAttack, double frontLine) const {
    if (IsLeft()) return (backLineInAttack + GOAL_X) * (frontLine + GOAL_X) / (2 * GOAL_X) - GOAL_X;
    return GOAL_X - (GOAL_X - backLineInAttack) * (GOAL_X - frontLine) / (2 * GOAL_X);
}

// He must be free of shock and stand inside the triangle between the ball and the posts, each post
// moved outwards by 0.4.
bool TeamOnField::isGoalkeeperCanSave(const Coords& ballCoords) const {
    return goalkeeper->ShockCount() <= 0 &&
           Geometry::isPointInTriangle(goalkeeper->coords, ballCoords, _gates.Post_top + Coords{0, 0.4},
                                       _gates.Post_bottom - Coords{0, 0.4});
}

FootballerList TeamOnField::getDefendersCanSave(const Coords& ballCoords) const {
    // The tip of the triangle is not the ball, as it is for the goalkeeper, but the end of the
    // segment from the goal to the ball after its length is changed by -6.75.
    const Coords from = Geometry::extendSegmentOnLength(_gates.Center, ballCoords, -6.75);
    FootballerList defenders;
    for (FootballerOnField* footballer : footballersOnField)
        if (footballer != goalkeeper &&
            Geometry::isPointInTriangle(footballer->coords, from, _gates.Post_top + Coords{0, 0.4},
                                        _gates.Post_bottom - Coords{0, 0.4}))
            defenders.push_back(footballer);
    return defenders;
}

double TeamOnField::getPlayStyleShotDist(bool isTerribleShot) const {
    switch (order.Tactic.GameStyle) {
        case GameStyle::TECH:
            return isTerribleShot ? 30 : 13;
        case GameStyle::COMBO:
            return isTerribleShot ? 35 : 20;
        case GameStyle::SHOOT:
            return isTerribleShot ? 40 : 35;
        // Other styles shoot from the same distance whether or not the shot is terrible.
        default:
            return 20;
    }
}

double TeamOnField::getPlayStyleModificator() const {
    switch (order.Tactic.GameStyle) {
        case GameStyle::COMBO:
            return 0.75;
        case GameStyle::SHOOT:
            return 0.3;
        default:
            return 1;
    }
}

double TeamOnField::getTacklingStyleModificator() const { return order.Tactic.Pressing ? 1 : 0; }

// Men whose level is 0 are left out of the mean: 80, 0 and 60 give 140 / 2 = 70.
double TeamOnField::getAverageSkill(Skill skill) const {
    int sum = 0, count = 0;
    for (const FootballerOnField* footballer : footballersOnField) {
        const int level = footballer->footballer->getSkill(skill);
        sum += level;
        count += level != 0;
    }
    return count ? double(sum) / count : 0;
}

double TeamOnField::getAverageCurrentSkill(Skill skill) const {
    double sum = 0;
    int count = 0;
    for (const FootballerOnField* footballer : footballersOnField) {
        // The base level decides who counts, not the current one, so both averages cover the same
        // men.
        if (footballer->footballer->getSkill(skill) == 0) continue;
        sum += footballer->getCurrentSkill(skill);
        ++count;
    }
    return count ? sum / count : 0;
}

double TeamOnField::getAverageMasterySkill() const {
    double sum = 0;
    for (const FootballerOnField* footballer : footballersOnField) sum += footballer->skills.AverageSkill();
    // Needs a team that is not empty; removeFootballer refuses to go below two men.
    return sum / double(footballersOnField.size());
}

void TeamOnField::RoundToDigits() {
    for (FootballerOnField* footballer : footballersOnField) footballer->RoundToDigits();
}

}  // namespace engine
