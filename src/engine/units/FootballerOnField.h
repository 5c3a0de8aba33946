#pragma once

#include "engine/ball/Ball.h"
#include "engine/math/LastResult.h"
#include "engine/units/PerksMods.h"
#include "engine/units/SkillsInfo.h"
#include "engine/units/Unit.h"

#include <optional>

namespace engine {

class TeamOnField;
struct DribblingDecision;

// Where a footballer belongs by his team's tactic.
struct TacticPositions {
    Coords attackCoords;  // Its x and that of defendCoords are moved each frame, with the team's lines.
    Coords defendCoords;
    Coords startAttackCoords;  // At a kick-off that his team takes.
    Coords startDefendCoords;
    Coords shiftFromPositionCoords;
    bool tryOpening = false;  // Whether he tries to get free for a pass, and how far he strays for it.
    double openningCoef = 0;

    void RoundToDigits();
};

// A footballer during one time: a unit with his record, his team, his skills in this lineup, his perks and stamina.
// Lives until the time ends, also when he has left the pitch.
class FootballerOnField : public Unit {
public:
    FootballerOnField(TimeGenerator& generator, TeamOnField& team, FootballerPtr footballer);

    const FootballerPtr footballer;
    TeamOnField& team;
    TacticPositions tacticPositions;
    Positions position;      // With index and count where his team holds it more than once.
    bool isInjured = false;  // Carries a minor injury.
    SkillsInfo skills;
    PerksMods perkMods;
    Coords oldCoords;                        // Before the last move.
    FootballerOnField* coveredBy = nullptr;  // The enemy who marks him.
    bool isPassReceiver = false;             // Until the next touch of the ball.
    double stamina;                          // Never below 0.05.

    FootballerOnField* asFootballer() override { return this; }
    virtual bool isGoalkeeper() const { return false; }  // By class, not by position.
    bool IsInterceptor() const;                          // His team's man on the way to the ball.

    // The angle of his step. Standing, he faces the end that he attacks, or he could shoot at only one of the goals.
    double Heading() const;

    // What every rating reads: less at a wrong position or with an injury, never below 1.
    double getCurrentSkill(Skill skill) const;
    double getSpeedMod() const;
    double getSpeedByRunningType(RunningType runningType) const;
    double StaminaLossPerSecond();  // Fixed at its first use in the time.

    void setRunningType(RunningType runningType, double mod = 1) override;
    void setRunningSpeed(double share, double mod = 1) override;
    void move() override;
    void RoundToDigits() override;

    // He has got the ball, and decides at once what to do with it.
    virtual void captureBall(Ball& ball);
    virtual void UpdateStamina(int deciseconds);

    // How many frames a decision with the ball lasts. One draw.
    int getNewDecisionCountValue(int minCount);
    // The point where he takes the ball in this frame.
    std::optional<Coords> canCaptureBall(const Ball& ball, double captureRadius) const;
    void setTowardWaypoint(int duration);
    void setShockRatio(double shockCountRatio);
    void knockBallAway(Ball& ball);  // Two draws.
    void dribblingTo(Ball& ball, const DribblingDecision& decision);
    void tryActiveSprinter(Ball& ball);
    void setSprinterState(double skillsMod);
    Coords getDribbleKickCoords(int time) const;
    // Whether he runs towards the goal that the enemy defends.
    bool isRunningToDefendingGates() const;
    CurveType getRequiredCurveType(const Coords3d& crossCoords) const;
    int getGoalsScored() const;  // In this match; own goals don't count.

private:
    void checkSprinter();

    // The two factors of his speed modifier: powers, which every run and every rating asks for.
    mutable LastResult _speedByAthleticism;
    mutable LastResult _speedByStamina;
    double _staminaLossPerSecond = 0;  // 0: not yet known.
};

}  // namespace engine
