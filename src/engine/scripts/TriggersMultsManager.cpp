/*
 * Steps through the script of the current trigger and decides which trigger follows.
 * iterateTrigger either begins the script or tests what it sleeps for, and executeMultFunctions
 * runs commands until one puts the script to sleep, ends it or replaces it. A script that has run
 * out leaves _currentMult null while _isMultStarted is still true, and that pair sends
 * iterateTrigger on to the next trigger in the same step. Commands are handed this object, so each
 * command call may change that state.
 */
#include "engine/scripts/TriggersMultsManager.h"

#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Trigger.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

// Counted since beginFrame: the hundredth trigger of a frame still starts, the next one throws.
constexpr int MAX_TRIGGERS_IN_FRAME = 100;

// What a command did wrong, with its place in the script. A command may run others, of which only the innermost counts.
class ScriptError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

void execute(TriggersMultsManager& manager, const Mult& mult, const MultFunction& function) {
    try {
        function.func(manager, function.parameters);
    } catch (const ScriptError&) { throw; } catch (const std::exception& error) {
        throw ScriptError("Script " + mult.name + ", line " + std::to_string(function.line) + ": " + function.text +
                          ": " + error.what());
    }
}

}  // namespace

TriggersMultsManager::TriggersMultsManager(TimeGenerator& generator) : _generator(generator) {}

TriggersMultsManager::~TriggersMultsManager() = default;

void TriggersMultsManager::startTrigger(const Trigger* trigger) {
    // An equal priority replaces the running trigger: against a current 5, another 5 starts and a
    // 4 is refused.
    if (!trigger || (_currentTrigger && trigger->priority < _currentTrigger->priority)) return;
    // Must come before the new trigger is set, because the old script's roles, figures and
    // scripted flags are dropped here.
    stopTrigger();
    setCurrentTrigger(trigger);
}

void TriggersMultsManager::startTriggerAndIterate(const Trigger* trigger) {
    startTrigger(trigger);
    if (_currentTrigger) iterateTrigger();
}

void TriggersMultsManager::stopTrigger() {
    if (!_currentTrigger) return;
    if (_isMultStarted) {
        // A cleared flag is how iterateTrigger, further up the call stack, learns that a command
        // stopped its script.
        _isMultStarted = false;
        endMult();
    }
    _currentTrigger = nullptr;
}

void TriggersMultsManager::setCurrentTrigger(const Trigger* trigger) {
    _currentTrigger = trigger;
    if (!trigger) return;
    if (++_triggersInFrame > MAX_TRIGGERS_IN_FRAME)
        throw std::runtime_error("Trigger " + trigger->name +
                                 " belongs to a ring of triggers that start each other without a pause");
    triggerEvent.Raise(trigger->name);
}

void TriggersMultsManager::iterateTrigger() {
    if (const Mult* mult = _currentTrigger->mult) {
        if (_isMultStarted)
            iterateMult();
        else
            startMult(*mult);
        // A command that started another trigger has ended this script, and then all that follows is settled.
        if (_currentMult || !_isMultStarted) return;
        // Without this the next trigger would resume a script that is over instead of starting its
        // own.
        _isMultStarted = false;
    }
    startNextTrigger();
}

void TriggersMultsManager::startNextTrigger() {
    // Trigger and script follow each other by recursion within one step, until a script sleeps or
    // no trigger is left.
    setCurrentTrigger(_currentTrigger->getNextTrigger(_generator, Random()));
    if (_currentTrigger)
        iterateTrigger();
    else
        _generator.GameLogic().updateInterceptors();
}

void TriggersMultsManager::startMult(const Mult& mult) {
    _isMultStarted = true;
    _currentMultFunctionNum = 0;
    _currentMult = &mult;
    ++_multRun;
    // Waits left over from a script that was stopped in its sleep must not hold up this one.
    _sleepConditions = {};
    _multEnumerators = {};
    _othersAttack = CurrentState().TeamAttack()->footballersOnField;
    _othersDefend = CurrentState().TeamDefend()->footballersOnField;
    _multEnumerators.setMultIEnumerators(CurrentState(), _othersAttack, _othersDefend);
    executeMultFunctions();
}

void TriggersMultsManager::executeMultFunctions() {
    // iterateMult may call this again after an earlier call has ended the script.
    if (!_currentMult) return;
    const Mult& mult = *_currentMult;
    const int run = _multRun;
    while (_currentMultFunctionNum < mult.functions.size()) {
        execute(*this, mult, mult.functions[_currentMultFunctionNum]);
        // The command may have ended this run, and even begun another one of the same script.
        if (!_currentMult || _multRun != run) return;
        // Moves on before the sleep test, so that waking continues with the next command instead
        // of repeating the one that slept.
        ++_currentMultFunctionNum;
        if (_sleepConditions.checkSleep()) return;
    }
    endMult();
}

// Each test sees what the script did after the one before, so several waits may pass in one frame.
void TriggersMultsManager::iterateMult() {
    engine::SleepConditions& sleep = _sleepConditions;
    // A count of 3 becomes 2, 1 and 0 in the next three steps, and the third resumes the script. A
    // count of 0 turns into -1 and wakes nobody.
    if (sleep.sleepCount >= 0 && --sleep.sleepCount == 0) executeMultFunctions();
    if (sleep.unitSleepUntilStop && sleep.unitSleepUntilStop->isStands()) {
        // Cleared before the script resumes, or checkSleep would stop it again after one command.
        // Clearing it afterwards would wipe a wait that the resumed commands set.
        sleep.unitSleepUntilStop = nullptr;
        executeMultFunctions();
    }
    if (sleep.isSleepUntilAllStop && isAllStop()) {
        sleep.isSleepUntilAllStop = false;
        executeMultFunctions();
    }
    if (sleep.isSleepUntilBallScripted && CurrentState().ball.Interceptable()) {
        sleep.isSleepUntilBallScripted = false;
        executeMultFunctions();
    }
}

void TriggersMultsManager::endMult() {
    _currentMult = nullptr;
    _userRoles.clear();
    _figures.clear();
    CurrentState().referee.isScripted = false;
    for (const TeamOnField* team : {CurrentState().TeamAttack(), CurrentState().TeamDefend()})
        for (FootballerOnField* footballer : team->footballersOnField) {
            // Frees both whole teams, whether or not a man had a role in the script.
            footballer->isScripted = false;
            if (!footballer->hasSimpleState()) footballer->setState(SimpleState());
        }
}

// The ball is not asked, so it may still be rolling when this holds.
bool TriggersMultsManager::isAllStop() const {
    const auto stands = [](const FootballerOnField* footballer) { return footballer->isStands(); };
    return std::ranges::all_of(CurrentState().teamHome->footballersOnField, stands) &&
           std::ranges::all_of(CurrentState().teamGuest->footballersOnField, stands) &&
           CurrentState().referee.isStands();
}

}  // namespace engine
