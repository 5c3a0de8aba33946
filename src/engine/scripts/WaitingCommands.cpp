/*
 * Script commands that make a script wait. They only fill in the manager's SleepConditions and
 * return; the manager tests these after each command, stops there if one holds, and resumes from
 * iterateMult in a later step.
 */
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/units/FootballerOnField.h"

#include <stdexcept>

namespace engine {

namespace {

void Sleep(TriggersMultsManager& manager, MultArguments args) {
    // Rounded down, and only a count above zero sleeps: 2.9 waits two steps, 0.5 not at all.
    manager.SleepConditions().sleepCount = GMath::Floor(args[0].floatParameter);
}

void SleepUntilAllStop(TriggersMultsManager& manager, MultArguments) {
    manager.SleepConditions().isSleepUntilAllStop = true;
}

void SleepUntilBallScripted(TriggersMultsManager& manager, MultArguments) {
    // The wait ends once the ball is Interceptable.
    manager.SleepConditions().isSleepUntilBallScripted = true;
}

void SleepUntilUnitStop(TriggersMultsManager& manager, MultArguments args) {
    // If the name finds nobody, the script goes on without a wait.
    if (Unit* unit = manager.getUnitByName(args[0])) manager.SleepConditions().unitSleepUntilStop = unit;
}

// Until a man who then sets out is where the ball passes him a moment after it does.
void SleepBeforeJump(TriggersMultsManager& manager, MultArguments args) {
    constexpr int AFTER_THE_BALL = 3;
    const FootballerOnField& footballer = manager.requireFootballer(args[0]);
    const auto passing = Geometry::getBallPassing(footballer, manager.CurrentState().ball);
    // The ball does not pass him, so there is nothing to wait for.
    if (!passing) return;

    const auto run = Geometry::getTrajectoryWithFixedSpeed(footballer.coords, passing->coords,
                                                           footballer.getSpeedByRunningType(RunningType::AVERAGE));
    // The length of his run is taken off the ball's time: 30 frames, 3 more and a run of 12 give
    // 21. A run that is too long gives zero or less, which does not sleep, so he starts at once;
    // the cast keeps the sum signed.
    manager.SleepConditions().sleepCount = passing->frames + AFTER_THE_BALL - int(run.size());
}

// Stops the script with an error if the named man stands offside at this moment; a name that finds
// nobody passes.
void DEBUG_FUNCTION(TriggersMultsManager& manager, MultArguments args) {
    const FootballerOnField* footballer = manager.getFootballerByName(args[0]);
    if (footballer && manager.CurrentState().isCoordsInOffside(footballer->coords))
        throw std::runtime_error("FREEKICK FROM OFFSIDE");
}

}  // namespace

void addWaitingCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"Sleep", Sleep},
        {"SleepUntilAllStop", SleepUntilAllStop},
        {"SleepUntilBallScripted", SleepUntilBallScripted},
        {"SleepUntilUnitStop", SleepUntilUnitStop},
        {"SleepBeforeJump", SleepBeforeJump},
        {"DEBUG_FUNCTION", DEBUG_FUNCTION},
    });
}

}  // namespace engine
