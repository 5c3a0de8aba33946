#pragma once

#include "engine/ball/Ball.h"
#include "engine/core/Frame.h"
#include "engine/core/Signal.h"
#include "engine/pitch/TeamOnField.h"
#include "engine/scripts/MultFunctionsEnum.h"
#include "engine/units/Unit.h"

#include <memory>

namespace engine {

class ExtraTimeRecord;
class Figure;
class TimeRecord;
struct Trigger;

// The pitch during one time: ball, referee, both teams, the clock, and the rules that judge them in each frame.
//
// Scripts, zones and figures are written for one orientation, the script frame: the attacking team attacks towards +x
// and the corner side is +y. inverseCoords takes a point from the pitch into that frame, and just as well back.
class CurrentStateOnField {
public:
    explicit CurrentStateOnField(TimeGenerator& generator);
    ~CurrentStateOnField();

    Signal<> matchSuspended;  // Both at every setting, also when nothing changes.
    Signal<> matchRun;

    int timeDeciseconds = 0;  // Since the time began.
    Ball ball;
    Unit referee;
    std::unique_ptr<TeamOnField> teamHome;  // Both are put here by the time generator.
    std::unique_ptr<TeamOnField> teamGuest;
    TeamType teamBeginsTime = TeamType::HOME;
    bool generationProcess = true;  // The time goes on.
    bool slowMode = false;
    bool fadeMode = false;     // Frames are not kept.
    bool cornerSideUp = true;  // Which side of the pitch is +y in the script frame.
    bool timeIsRunning = false;
    CameraMode cameraMode = CameraMode::BALL;
    const Footballer* unitFollowedByCamera = nullptr;
    // The last contest for the ball: who had it, and who wanted it.
    Pair<FootballerOnField*, FootballerOnField*> opponents;

    bool MatchIsRunning() const { return _matchIsRunning; }  // The ball is in play.
    void SetMatchIsRunning(bool running);

    TimeGenerator& Generator() const { return _generator; }
    TeamOnField* TeamAttack() const;  // nullptr only while the time is being set up.
    TeamOnField* TeamDefend() const { return TeamAttack()->enemyTeam; }
    TeamOnField* TeamLastTouch() const;  // nullptr before the first touch.
    TeamOnField& Team(TeamType team) const { return team == TeamType::HOME ? *teamHome : *teamGuest; }
    // For restarts, goals and catches: before the first touch the attacker closest to the ball counts.
    FootballerOnField* lastToucher() const;

    int getCurrentMatchSecond() const;
    int getCurrentMatchMinute() const;
    int getTimeDuration() const;  // Deciseconds, with the added minutes; in extra time up to the end of this half.
    static bool isFirstExtraTime(const TimeRecord& timeRecord);
    bool IsEndGame() const;  // Nothing can follow this time.

    double inverseX(double x) const;
    double inverseY(double y) const;
    Coords inverseCoords(const Coords& coords) const { return {inverseX(coords.X), inverseY(coords.Y)}; }
    Coords3d inverseCoords(const Coords3d& coords) const { return {inverseX(coords.X), inverseY(coords.Y), coords.Z}; }

    // Points and footballers stand on the pitch, figures in the script frame.
    bool isCoordsInFigure(const Figure& figure, const Coords& coords) const;
    FootballerList getFootballersInsideFigure(const Figure& figure, const FootballerList& allFootballers,
                                              const Unit* exceptFootballer) const;
    // One draw; none when nobody stands inside: then the nearest one.
    FootballerOnField* getRandomFootballerInsideFigure(const Figure& figure, const FootballerList& allFootballers,
                                                       const Unit* exceptFootballer) const;
    Coords pushOutCoordsFromFigure(const Figure& figure, const Coords& coords, const Coords& directionCoords) const;

    // Whom a role word of the scripts names; nullptr for words that name nobody.
    FootballerOnField* getFootballerByName(MultFunctionsEnum name) const;
    // At which height the ball comes to a part of the body. RANDOM draws once.
    double getZbyBodyType(BallInteractionPartOfBody crossTo) const;

    // The engine's probability curve: p0 for equal values, p_magic when value1 is 10 above value2, p_minus_magic when
    // it is 10 below, and never outside of minP to maxP.
    static double calcMagicProbabilityFormula(double p0, double p_magic, double p_minus_magic, double value1,
                                              double value2, double maxP = 0.9, double minP = 0.1);
    // Of a shot by the attacker closest to the ball.
    double getGoalProbability(bool fromTrigger) const;

    void iterate();  // One frame of the rules.

    // Where an attacker would stand.
    bool isCoordsInOffside(const Coords& coords) const;
    void moveCoordsFromOffside(Coords& coords) const;

    // For the shoot-out. true: it is decided, and the winner is the attacking team.
    bool checkPenaltyShootoutEnds(bool teamHomeBegins, int teamBeginsShootoutLeft, int teamEndsShootoutLeft);
    void setCurrentLeftTeam(TeamOnField& currentAttackTeam, bool penaltyToLeftGate);
    void setCurrentPenaltist(PenaltyTakers& takers, TeamOnField& currentAttackTeam, bool penaltyToLeftGate);

    void RoundToDigits();

private:
    void setCornerSide();
    void moveUnitsToWaypoints();
    void checkGoalOrOut();
    bool checkOut(const Coords& firstCorner, const Coords& secondCorner);
    bool checkFrontLineCrossing(const Coords& firstCorner, const Coords& secondCorner);
    void startOut();
    void startOutTrigger(const Trigger* trigger);
    void startGoal();
    void incDeciseconds();
    void checkTimeEnd();
    bool isDangerousAttack() const;
    void startSecondExtra(ExtraTimeRecord& timeRecord);

    // Who gets a loose ball.
    void checkCollisionWithBall();
    void captureBall(FootballerOnField& footballer);
    void captureBallAndRebound(FootballerOnField& footballer);
    void captureBallAndDribble(FootballerOnField& footballer);

    TimeGenerator& _generator;
    bool _matchIsRunning = false;
    FootballerOnField* _rebounder = nullptr;  // Whom the ball last bounced off, which is not a touch.
    int _reboundFrame = -1;
};

}  // namespace engine
