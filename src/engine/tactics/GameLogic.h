#pragma once

#include "engine/core/Signal.h"
#include "engine/tactics/Decision.h"
#include "engine/tactics/TeamLogic.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {

class CurrentStateOnField;
class TriggersMultsManager;

// Open play: who attacks, who runs to the ball, and what a footballer does with it.
// Draws come from the match's random stream in a fixed order, so the order of steps must not change.
class GameLogic {
public:
    GameLogic(CurrentStateOnField& currentState, TriggersMultsManager& scriptManager);
    ~GameLogic();

    // GameLogic.cpp: the frame, and possession

    Signal<TeamType> accuratePassEvent;  // The receiver is the next to touch the ball.
    Signal<TeamType> interceptEvent;     // Somebody else is.

    TeamOnField* TeamAttack() const { return _teamAttackLogic ? &_teamAttackLogic->Team() : nullptr; }
    int TouchBallFrame() const { return _touchBallFrame; }  // The number of the frame of the last touch.

    void iterate();
    void updateUnitsInstantStates();
    void thinkUnitsByLogic();
    // Sets both teams anew even when possession does not change.
    void setAttackTeam(TeamType teamType);
    void setPenaltyTeam(TeamType teamType);  // Changes nothing else.
    void inverseBackLines();
    void touchBall();
    void onMatchSuspended();
    void updateStateBeforeMakeDecision(FootballerOnField& footballerWithBall);
    bool isTeammateToLastPass(FootballerOnField& teammate);

    // Interceptors.cpp: who runs to a free ball

    void updateInterceptors();
    void removeInterceptors();
    void jumpToBall(FootballerOnField& footballer);

    // BallDecision.cpp: the choice

    void makeDecisionWithBall(FootballerOnField& footballerWithBall);
    void dribblingTo(FootballerOnField& footballer, const DribblingDecision& decision);

    // Dribbling.cpp

    DribblingDecision calcDribblingDecision(FootballerOnField& footballer, int dribblingDuration);
    Coords getBestOpeningCoords(FootballerOnField& comrade, const Coords& circleCoords, double radius);

    // Aiming.cpp

    // The best window for a shot, as two angles in the script frame, and how open it is (0 to 1).
    Pair<Coords, double> calcBestScatter(FootballerOnField& footballer);
    // activeSprinter: candidates may use their perk for it, which draws.
    FootballerList getFootballersForCross(FootballerOnField& crossExecutor, bool activeSprinter);

    // PassExecution.cpp

    void passTo(FootballerOnField& passExecutor, FootballerOnField& passReceiver, bool interceptable);
    void makeReliablePass(FootballerOnField& footballer);
    void crossTo(FootballerOnField& passExecutor, FootballerOnField& crossReceiver, double z);
    void crossTo(FootballerOnField& passExecutor, const Coords3d& crossCoords);

private:
    using EvaluatingFunction = double (GameLogic::*)(PassPoint& passPoint);

    // GameLogic.cpp
    TeamLogic& logicOf(const FootballerOnField& footballer);
    bool checkSpecialConditionsForFootballer(FootballerOnField& footballerWithBall);
    // Adds to what the points already hold.
    void getPotentialInterceptorsToPoints(std::span<PassPoint> allPassPoints, const FootballerList& enemies);
    bool isPotentialInterceptor(FootballerOnField& comrade);
    void calcVoronoiForAllField();  // Of those who defend, into the attacking team's logic.

    // BallDecision.cpp
    Decision getDecisionWithBall(FootballerOnField& footballer, int dribblingDuration);
    ShotDecision calcShotDecision(FootballerOnField& footballer);
    std::optional<CrossDecision> calcCrossDecision(FootballerOnField& footballer);
    bool checkOneOnOneConditions(FootballerOnField& footballerWithBall);

    // PassSearch.cpp
    PassDecision calcPassDecision(FootballerOnField& footballer);
    std::optional<PassDecision> getPassByEvaluatingFunction(FootballerOnField& ballOwner, EvaluatingFunction rate,
                                                            int numberOfPassRating);
    FootballerList getPassAvailableComradesForPass(const FootballerOnField& ballOwner);
    void getAllPassPoints(const FootballerList& comradesToPass, std::vector<PassPoint>& points);
    void getAvailablePointsForOpening(const FootballerOnField& footballer, std::vector<Coords>& points);

    // PassRating.cpp
    double ratePassPointBySmartEvaluator(PassPoint& passPoint);
    double ratePassPointByReliability(PassPoint& passPoint);
    double ratePassPointByDistanceToGate(PassPoint& passPoint);
    static double getDistanceToGateSummand(const Coords& coords, const TeamOnField& teamAttack);
    static double ratePointByDistance(double distToGatesRatio, double penalty);

    // Dribbling.cpp
    double rateDribblingPoint(FootballerOnField& footballer, const Coords& dribblingPoint, int dribblingTime);
    double rateOpeningPoint(const Coords& openingPoint, const FootballerOnField& comrade);

    // Aiming.cpp
    bool canFootballerShoot(const FootballerOnField& footballer);
    bool canFootballerCross(const FootballerOnField& footballer);

    // PassExecution.cpp
    void passTo(FootballerOnField& passExecutor, const PassDecision& passDecision, bool interceptable);
    void addInaccuracyInPass(FootballerOnField& passExecutor, const FootballerOnField& passReceiver,
                             double passDistance, Coords& target);
    double getSuccessPassProbability(const FootballerOnField& passExecutor, double passDistance);
    void tryActiveEnemyInterceptorPerk();

    CurrentStateOnField& _currentState;
    TriggersMultsManager& _scriptManager;
    TeamLogic _teamHomeLogic;
    TeamLogic _teamGuestLogic;
    TeamLogic* _teamAttackLogic = nullptr;
    TeamLogic* _teamDefendLogic = nullptr;
    FootballerOnField* _passReceiver = nullptr;  // Of the pass on its way.
    int _touchBallFrame = 0;
    std::vector<PassPoint> _passPoints;  // Kept for their room, like the following.
    std::vector<Coords> _points;
};

}  // namespace engine
