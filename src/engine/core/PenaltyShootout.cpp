/*
 * Generates a penalty shootout as a series of phases: an opening script, one script for each kick,
 * and a closing script once the rules find a winner. Each phase starts a trigger and then steps
 * the world until the trigger ends or the frame limit is reached. Both sides count down their
 * remaining kicks, which the pitch's rules use to tell whether the shootout is over.
 */
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"
#include "engine/units/State.h"

namespace engine {

namespace {

constexpr int MAX_FRAMES_IN_PHASE = 200;
constexpr int MAX_ROUNDS = 49;  // Whoever is level then stays so.
constexpr int KICKS = 5;

// Refers to the team without owning it, so it must not outlive the pitch's current teams.
struct Shooters {
    explicit Shooters(TeamOnField& team) : team(team), takers(team.getPenaltyShootoutPlayers()) {}

    TeamOnField& team;
    PenaltyTakers takers;
    int kicksLeft = KICKS;
};

}  // namespace

std::shared_ptr<engine::TimeRecord> TimeGenerator::generatePenaltyShootout(const Statistics* stats, bool isDebug) {
    auto record = std::make_shared<PenaltyShootoutRecord>(stats);
    setStateBeforeGeneratingTime(record);
    listenToEvents();

    CurrentStateOnField& pitch = *_currentState;
    const CommonTriggers& triggers = _config.CommonTriggers();
    // These two draws follow the one made while the world was set up; swapping them changes the
    // shootout for a given seed.
    const bool homeBegins = Random().Next(2) == 0;
    const bool toLeftGoal = Random().Next(2) == 0;
    Shooters first(homeBegins ? *pitch.teamHome : *pitch.teamGuest);
    Shooters second(*first.team.enemyTeam);
    pitch.setCurrentLeftTeam(second.team, toLeftGoal);

    const auto play = [&](const Trigger* trigger) {
        _scriptManager->startTrigger(trigger);
        generatePenaltyFrames(*record, isDebug);
    };
    const auto decides = [&](Shooters& shooters) {
        pitch.setCurrentPenaltist(shooters.takers, shooters.team, toLeftGoal);
        play(triggers.penaltyShootoutTrigger);
        // Counted off before the check, so the rules see only the kicks still to come.
        --shooters.kicksLeft;
        return pitch.checkPenaltyShootoutEnds(homeBegins, first.kicksLeft, second.kicksLeft);
    };

    play(triggers.penaltyShootoutStartTrigger);
    for (int round = 1; round <= MAX_ROUNDS; ++round) {
        // If the first side's kick settles it, the second side does not shoot in this round.
        if (decides(first) || decides(second)) {
            // The rules have started the script of the end, with the winner attacking.
            pitch.setCurrentLeftTeam(*pitch.TeamAttack(), toLeftGoal);
            generatePenaltyFrames(*record, isDebug);
            break;
        }
        // After round 5 both stand at 0 and get 1 each, so round 6 and those after it are decided
        // by single pairs of kicks.
        if (first.kicksLeft == 0) first.kicksLeft = second.kicksLeft = 1;
    }
    return record;
}

void TimeGenerator::generatePenaltyFrames(PenaltyShootoutRecord& record, bool isDebug) {
    const CurrentStateOnField& pitch = *_currentState;
    for (int i = 0; i < MAX_FRAMES_IN_PHASE && _scriptManager->IsTriggerRunning(); ++i) {
        auto frame = std::make_shared<PenaltyShootoutFrame>();
        _currentFrame = frame;
        _scriptManager->beginFrame();

        _gameLogic->updateUnitsInstantStates();
        for (const TeamOnField* team : {pitch.teamHome.get(), pitch.teamGuest.get()})
            for (FootballerOnField* footballer : team->footballersOnField) footballer->State()->update();
        _currentState->iterate();
        // Asked again, since the steps above may have ended the trigger within this frame.
        if (_scriptManager->IsTriggerRunning()) _scriptManager->iterateTrigger();
        if (pitch.fadeMode) continue;

        addDataToPenaltyShootoutFrame(*frame, record);
        if (isDebug) {
            auto debugFrame = std::make_shared<DebugFrame>(*frame);
            addDebugDataToFrame(*debugFrame);
            // keepFrame stores the current frame, so the debug copy has to take its place first.
            _currentFrame = std::move(debugFrame);
        }
        keepFrame();
    }
}

}  // namespace engine
