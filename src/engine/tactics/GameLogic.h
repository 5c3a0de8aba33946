#pragma once

#include "engine/core/Signal.h"
#include "engine/tactics/Decision.h"
#include "engine/tactics/PassRating.h"
#include "engine/tactics/TeamLogic.h"

#include <optional>
#include <vector>

namespace engine {

class Circle;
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
    bool isTeammateToLastPass(FootballerOnField& teammate) const;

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
    Pair<Coords, double> calcBestScatter(const FootballerOnField& footballer) const;
    // activeSprinter: candidates may use their perk for it, which draws.
    FootballerList getFootballersForCross(const FootballerOnField& crossExecutor, bool activeSprinter);

    // PassExecution.cpp

    void passTo(FootballerOnField& passExecutor, FootballerOnField& passReceiver, bool interceptable);
    void makeReliablePass(FootballerOnField& footballer);
    void crossTo(FootballerOnField& passExecutor, FootballerOnField& crossReceiver, double z, double speedShare = 1);
    void crossTo(FootballerOnField& passExecutor, const Coords3d& crossCoords);

private:
    using EvaluatingFunction = double (PassRating::*)(PassPoint& passPoint) const;
    enum class PassChoice { BEST, SECOND_BEST };

    // GameLogic.cpp
    TeamLogic& logicOf(const FootballerOnField& footballer);
    bool checkSpecialConditionsForFootballer(FootballerOnField& footballerWithBall);
    void calcVoronoiForAllField();  // Of those who defend, into the attacking team's logic.

    // Interceptors.cpp
    void updateAttackInterceptor();
    void cutOff(const FootballerOnField& attacker);
    void saveGoal();

    // BallDecision.cpp
    Decision getDecisionWithBall(FootballerOnField& footballer, int dribblingDuration);
    ShotDecision calcShotDecision(FootballerOnField& footballer);
    std::optional<CrossDecision> calcCrossDecision(FootballerOnField& footballer);
    bool checkOneOnOneConditions(const FootballerOnField& footballerWithBall) const;

    // PassSearch.cpp
    PassDecision calcPassDecision(FootballerOnField& footballer);
    // None: there is nobody to pass to.
    std::optional<PassDecision> getPassByEvaluatingFunction(const FootballerOnField& ballOwner, EvaluatingFunction rate,
                                                            PassChoice choice);
    FootballerList getPassAvailableComradesForPass(const FootballerOnField& ballOwner) const;
    void getAllPassPoints(const FootballerList& comradesToPass, std::vector<PassPoint>& points);
    void getAvailablePointsForOpening(const FootballerOnField& footballer, std::vector<Coords>& points) const;
    // Free places between the enemies: ends of gaps within reach, and where gaps cross a circle.
    void addPointsInGaps(const Coords& center, double reachOfEnds, double radius, std::vector<Coords>& points) const;

    // Dribbling.cpp
    double rateDribblingPoint(FootballerOnField& footballer, const Coords& dribblingPoint, int dribblingTime);
    double rateOpeningPoint(const Coords& openingPoint, const FootballerOnField& comrade) const;

    // Aiming.cpp
    bool canFootballerShoot(const FootballerOnField& footballer) const;
    bool canFootballerCross(const FootballerOnField& footballer) const;
    Circle getPassZoneForComrade(FootballerOnField& comrade, bool activeSprinter);

    // PassExecution.cpp
    void passTo(FootballerOnField& passExecutor, const PassDecision& passDecision, bool interceptable);
    void addInaccuracyInPass(const FootballerOnField& passExecutor, const FootballerOnField& passReceiver,
                             double passDistance, Coords& target);
    double getSuccessPassProbability(const FootballerOnField& passExecutor, double passDistance) const;
    void tryActiveEnemyInterceptorPerk();
    void reportPerk(const FootballerOnField& footballer, Perk perk);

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
