/*
 * Holds the state of the pitch during one time and answers questions about it: who attacks, how
 * late it is, who stands where, and how likely a goal is. The attacking team is kept by GameLogic
 * and the kind of time by the time record, so the answers change with those two. Figures are
 * tested by turning points into the script frame, which depends on the attacking side and on
 * cornerSideUp. Scripts reach footballers through getFootballerByName.
 */
#include "engine/pitch/CurrentStateOnField.h"

#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/PitchGeometry.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"
#include "engine/units/State.h"

#include <limits>

namespace engine {

// Members are initialised in the order of their declaration, and _generator comes after ball and
// referee, so these two have to use the parameter. The teams are still null when this ends.
CurrentStateOnField::CurrentStateOnField(TimeGenerator& generator)
    : ball(generator.Config().ballPhysics), referee(generator), _generator(generator) {
    referee.setState(RefereeBehavior(ball, referee));
}

CurrentStateOnField::~CurrentStateOnField() = default;

void CurrentStateOnField::SetMatchIsRunning(bool running) {
    // Set before the signal is raised, so that listeners already read the new value.
    _matchIsRunning = running;
    (running ? matchRun : matchSuspended).Raise();
}

TeamOnField* CurrentStateOnField::TeamAttack() const { return _generator.GameLogic().TeamAttack(); }

TeamOnField* CurrentStateOnField::TeamLastTouch() const {
    const FootballerOnField* toucher = ball.LastTouchPlayer();
    return toucher ? &toucher->team : nullptr;
}

FootballerOnField* CurrentStateOnField::lastToucher() const {
    FootballerOnField* toucher = ball.LastTouchPlayer();
    return toucher ? toucher : TeamAttack()->closestToBall;
}

int CurrentStateOnField::getCurrentMatchSecond() const {
    // Counted in deciseconds and divided last: 125 deciseconds into a time that begins at minute
    // 45 give (27000 + 125) / 10 = 2712.
    return (TimeType::getBeginMinute(_generator.TimeRecord().TimeNumber()) * 600 + timeDeciseconds) / 10;
}

int CurrentStateOnField::getCurrentMatchMinute() const {
    return TimeType::getBeginMinute(_generator.TimeRecord().TimeNumber()) + timeDeciseconds / 600;
}

int CurrentStateOnField::getTimeDuration() const {
    const TimeRecord& record = _generator.TimeRecord();
    const int minutes = TimeType::getTimeDurationInMinutes(record.TimeNumber());
    // The clock is not set back between the halves of extra time. So the first half ends at half
    // of the minutes, and the second at all of them: with 30 minutes and none added, at 9000 and
    // then at 18000.
    return ((isFirstExtraTime(record) ? minutes / 2 : minutes) + record.AddedMinutes()) * 600;
}

bool CurrentStateOnField::isFirstExtraTime(const TimeRecord& timeRecord) {
    // The time number is checked first, because the cast is valid for a record of extra time
    // alone.
    return timeRecord.TimeNumber() == TimeNumber::EXTRA_TIME &&
           static_cast<const ExtraTimeRecord&>(timeRecord).IsFirstExtraTime;
}

bool CurrentStateOnField::IsEndGame() const {
    const TimeRecord& record = _generator.TimeRecord();
    if (record.TimeNumber() == TimeNumber::FIRST_TIME) return false;
    // A level playoff match goes on; any other match ends with this time, whatever the score.
    return record.Stats.Scores.Home != record.Stats.Scores.Guest || record.MatchType() != MatchType::PLAYOFF;
}

// Mirrors for a team on the right, which attacks towards -x. Doing it twice gives the old value,
// which is why inverseCoords works in both directions.
double CurrentStateOnField::inverseX(double x) const { return TeamAttack()->IsRight() ? -x : x; }

double CurrentStateOnField::inverseY(double y) const { return cornerSideUp ? y : -y; }

bool CurrentStateOnField::isCoordsInFigure(const Figure& figure, const Coords& coords) const {
    return figure.isCoordsIn(inverseCoords(coords));
}

FootballerList CurrentStateOnField::getFootballersInsideFigure(const Figure& figure,
                                                               const FootballerList& allFootballers,
                                                               const Unit* exceptFootballer) const {
    FootballerList inside;
    for (FootballerOnField* footballer : allFootballers)
        if (footballer != exceptFootballer && isCoordsInFigure(figure, footballer->coords))
            inside.push_back(footballer);
    return inside;
}

FootballerOnField* CurrentStateOnField::getRandomFootballerInsideFigure(const Figure& figure,
                                                                        const FootballerList& allFootballers,
                                                                        const Unit* exceptFootballer) const {
    const FootballerList inside = getFootballersInsideFigure(figure, allFootballers, exceptFootballer);
    // The draw depends on the order of allFootballers, which the inside list keeps.
    if (!inside.empty()) return inside[_generator.Random().Next(int(inside.size()))];

    FootballerOnField* nearest = nullptr;
    double nearestDistance = std::numeric_limits<double>::max();
    for (FootballerOnField* footballer : allFootballers) {
        if (footballer == exceptFootballer) continue;
        // Compared in the script frame, where the figure lies. Mirroring changes no distances, so
        // the nearest here is also the nearest on the pitch.
        const Coords coords = inverseCoords(footballer->coords);
        const double distance = Geometry::calcDistanceToCompare(coords, figure.getNearestPoint(coords));
        if (!GMath::Less(distance, nearestDistance)) continue;
        nearest = footballer;
        nearestDistance = distance;
    }
    // Still nullptr if the list holds nobody besides exceptFootballer.
    return nearest;
}

Coords CurrentStateOnField::pushOutCoordsFromFigure(const Figure& figure, const Coords& coords,
                                                    const Coords& directionCoords) const {
    // coords is turned into the script frame and the result back onto the pitch, but
    // directionCoords is handed on as it is.
    return inverseCoords(figure.pushOut(inverseCoords(coords), directionCoords));
}

FootballerOnField* CurrentStateOnField::getFootballerByName(MultFunctionsEnum name) const {
    using enum MultFunctionsEnum;
    // While no attacking team is set, the home team stands in for it.
    const TeamOnField& attack = TeamAttack() ? *TeamAttack() : *teamHome;
    const TeamOnField& defend = *attack.enemyTeam;
    const Coords ballCoords = ball.Coords().Coords2d();

    switch (name) {
        case GoalkeeperAttack:
            return attack.goalkeeper;
        case GoalkeeperDefend:
            return defend.goalkeeper;
        case CaptainAttack:
            return attack.captain;
        case CaptainDefend:
            return defend.captain;
        case CornerPlayer:
            return attack.getCornerExecutor(ballCoords.Y);
        case StandartsPlayer:
            return attack.getFreekickExecutor(ballCoords.Y);
        case PenaltyPlayer:
            return attack.penalty;
        case TacklingPlayer:
            return defend.closestToBall;
        case Forward:
            return attack.getForward();
        case PlayerWithBall:
            return attack.closestToBall;
        case NearestToBallAttack:
            return attack.getNearestFootballerTo(ballCoords, attack.goalkeeper);
        case NearestToBallDefend:
            return defend.getNearestFootballerTo(ballCoords, defend.goalkeeper);
        case SecondNearestToBallAttack: {
            const FootballerList nearest = attack.getNearestFootballersTo(ballCoords, 3);
            // The second nearest outfield player. A goalkeeper in either of the first two places
            // moves the choice to the third: A, goalkeeper, B gives B. The attacking team needs at
            // least three footballers for this.
            return nearest[nearest[0]->isGoalkeeper() || nearest[1]->isGoalkeeper() ? 2 : 1];
        }
        case SecondNearestToBallDefend: {
            // A goalkeeper who is nearest of all counts here, so that this is then the nearest outfield player.
            const FootballerList nearest = defend.getNearestFootballersTo(ballCoords, 3);
            return nearest[nearest[1]->isGoalkeeper() ? 2 : 1];
        }
        case ScoredPlayer:
            // startGoal may have put the last touch on the rebounder before, and then this names
            // him.
            return ball.LastTouchPlayer();
        case OpponentWithBall:
            return opponents.First;
        case OpponentTackling:
            return opponents.Second;
        default:
            return nullptr;
    }
}

double CurrentStateOnField::getZbyBodyType(BallInteractionPartOfBody crossTo) const {
    switch (crossTo) {
        case BallInteractionPartOfBody::HAND:
            return 1.2;
        case BallInteractionPartOfBody::HEAD:
            return 2.0;
        case BallInteractionPartOfBody::UP_HAND:
            return 2.9;
        case BallInteractionPartOfBody::RANDOM:
            return 2 * _generator.Random().NextDouble(1.0);
        default:
            return 0;
    }
}

double CurrentStateOnField::calcMagicProbabilityFormula(double p0, double p_magic, double p_minus_magic, double value1,
                                                        double value2, double maxP, double minP) {
    // A value on or beyond its bound would make the logarithm below one of zero or of a negative
    // number. So it is moved 0.05 inside: a p_magic of 0.95 becomes 0.85 when maxP is 0.9. p0 is
    // not corrected and must lie strictly between minP and maxP.
    if (GMath::LessOrEqual(p_minus_magic, minP)) p_minus_magic = minP + 0.05;
    if (GMath::GreaterOrEqual(p_magic, maxP)) p_magic = maxP - 0.05;

    const double difference = value1 - value2;
    if (difference > GMath::EPSILON) {
        const double k = 10 / GMath::Log((maxP - p_magic) / (maxP - p0), 2);
        // The gap to maxP shrinks by the same share for every 10 points. With p0 0.5, p_magic 0.7
        // and maxP 0.9 the gap of 0.4 halves each time: 0.7 at a difference of 10, 0.8 at 20.
        return maxP - (maxP - p0) * GMath::Pow(2, difference / k);
    }
    const double k = -10 / GMath::Log((p_minus_magic - minP) / (p0 - minP), 2);
    // The same towards minP. With p0 0.5, p_minus_magic 0.3 and minP 0.1 a difference of -10 gives
    // 0.3, and one of -20 gives 0.2. Equal values give p0.
    return (p0 - minP) * GMath::Pow(2, difference / k) + minP;
}

double CurrentStateOnField::getGoalProbability(bool fromTrigger) const {
    const FootballerOnField* shooter = TeamAttack()->closestToBall;
    if (!shooter) return 0;

    const bool isTerrible = shooter->perkMods.isActive(Perk::TERRIBLE_SHOT);
    const double sure = isTerrible ? 20 : 5;
    const double hopeless = isTerrible ? 35 : 25;
    const double exponent = fromTrigger ? 0.4 : shooter->team.getPlayStyleModificator();
    const double distance = Geometry::clamp(
        Geometry::getDistanceToGates(shooter->coords, shooter->team.enemyTeam->Gates()), sure, hopeless);
    // Falls from 1 at the sure distance to 0 at the hopeless one. At 15 m an ordinary shooter gets
    // (15 - 25) / (5 - 25) = 0.5, which the exponent 0.4 lifts to about 0.76. A terrible shot from
    // there is still certain, as 15 is clamped to 20.
    return GMath::Pow((distance - hopeless) / (sure - hopeless), exponent);
}

void CurrentStateOnField::RoundToDigits() {
    ball.RoundToDigits();
    referee.RoundToDigits();
    teamHome->RoundToDigits();
    teamGuest->RoundToDigits();
}

}  // namespace engine
