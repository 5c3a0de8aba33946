#pragma once

#include "engine/ball/Ball.h"
#include "engine/core/GameEvents.h"
#include "engine/core/Signal.h"
#include "engine/scripts/Mult.h"
#include "engine/scripts/MultIEnumerators.h"

#include <map>
#include <memory>
#include <string>

namespace engine {

class CurrentStateOnField;
class Figure;
class Line;
class Random;
class TimeGenerator;
class Unit;
struct Trigger;

using UnitList = FixedList<Unit*, 64>;

// What a sleeping script waits for. Several of these may hold at once.
struct SleepConditions {
    int sleepCount = -1;  // Frames left; -1: does not count.
    Unit* unitSleepUntilStop = nullptr;
    bool isSleepUntilAllStop = false;
    bool isSleepUntilBallScripted = false;

    bool checkSleep() const {
        return sleepCount > 0 || unitSleepUntilStop || isSleepUntilAllStop || isSleepUntilBallScripted;
    }
};

// Plays set pieces and stoppages: runs the current trigger's script, command by command, lets it sleep and wakes it,
// and chooses what follows. Without a current trigger play is open.
// A command may end its own script or start another trigger, so nothing of a script may be used after such a call.
class TriggersMultsManager {
public:
    explicit TriggersMultsManager(TimeGenerator& generator);
    ~TriggersMultsManager();

    Signal<const std::string&> triggerEvent;  // The name of each trigger that becomes the current one.
    Signal<const RaisedEvent&> gameEvent;
    Signal<TeamType, bool> struggleEvent;  // (defending team, whether it won)
    Signal<TeamType, bool> tacklingEvent;  // The same.
    Signal<TeamType, bool> injuryEvent;    // (team, whether it is serious)

    // The running trigger

    const Trigger* CurrentTrigger() const { return _currentTrigger; }
    bool IsTriggerRunning() const { return _currentTrigger != nullptr; }
    // Ignored while a trigger of higher priority runs. Its script starts with the next step.
    void startTrigger(const Trigger* trigger);
    // Takes a step at once, also when the trigger was refused: then the running script takes one more in this frame.
    void startTriggerAndIterate(const Trigger* trigger);
    void stopTrigger();
    void beginFrame() { _triggersInFrame = 0; }  // Triggers that start each other without end are an error.
    void iterateTrigger();                       // One step; only while a trigger is current.

    // Events

    void createGameEvent(const RaisedEvent& event) { gameEvent.Raise(event); }
    void createGoalEvent();  // By the pitch's lastToucher, with the ball's assistant.

    // What script commands work with. Points in arguments and figures are in the script frame.

    TimeGenerator& Generator() const { return _generator; }
    CurrentStateOnField& CurrentState() const;
    engine::Random& Random() const;
    engine::SleepConditions& SleepConditions() { return _sleepConditions; }
    MultIEnumerators& MultEnumerators() { return _multEnumerators; }
    const FootballerList& OthersAttack() const { return _othersAttack; }  // Who has no role in this script yet.
    const FootballerList& OthersDefend() const { return _othersDefend; }

    // nullptr: the name names nobody. "NextOther..." words take the next one.
    FootballerOnField* getFootballerByName(const MultFunctionParameters& name);
    Unit* getUnitByName(const MultFunctionParameters& name);
    UnitList getUnitsByRole(const MultFunctionParameters& name);
    // The same, but a script error when there is nobody.
    FootballerOnField& requireFootballer(const MultFunctionParameters& name);
    Unit& requireUnit(const MultFunctionParameters& name);

    // He is scripted from now on, and no longer one of the others.
    void updateUserRoles(const std::string& name, FootballerOnField& footballer);
    void removeFromOthersAttack(FootballerOnField& footballer, bool updateEnumerators);
    void removeFromOthersDefend(FootballerOnField& footballer, bool updateEnumerators);

    void updateFiguresDictionary(const std::string& name, std::shared_ptr<Figure> figure);
    std::shared_ptr<Figure> findFigure(const MultFunctionParameters& name) const;  // nullptr: no such figure.
    std::shared_ptr<Figure> requireFigure(const MultFunctionParameters& name) const;
    // Puts the figure beside the unit, figure or ball that the second argument names.
    void createDynamicFigure(MultArguments args, Figure& newFigure);

    // Where a command line sends a unit: a point of a figure, a place, or where two units meet. On the pitch.
    Coords getNewWaypoint(MultArguments args);
    // "Random[10; 30]": whole degrees from 10 to 29, in radians. One draw.
    double getRandomAngle(const std::string& randomString);
    static BallInteractionPartOfBody getBallControlTypeEnum(MultFunctionsEnum word);
    // To the footballer or into the figure that the second argument names.
    void sendBall(FootballerOnField& sender, MultArguments args, double sendSpeed, CurveType crossType, bool sendByAir,
                  bool interceptable, BallSendType sendType);

private:
    void setCurrentTrigger(const Trigger* trigger);
    void startNextTrigger();
    void startMult(const Mult& mult);
    void iterateMult();
    void executeMultFunctions();
    void endMult();
    bool isAllStop() const;

    TimeGenerator& _generator;
    std::map<std::string, FootballerOnField*> _userRoles;
    std::map<std::string, std::shared_ptr<Figure>> _figures;
    FootballerList _othersAttack;
    FootballerList _othersDefend;
    MultIEnumerators _multEnumerators;
    engine::SleepConditions _sleepConditions;
    size_t _currentMultFunctionNum = 0;
    const Mult* _currentMult = nullptr;
    int _multRun = 0;  // Tells a script from the same one begun anew.
    const Trigger* _currentTrigger = nullptr;
    bool _isMultStarted = false;
    int _triggersInFrame = 0;
};

}  // namespace engine
