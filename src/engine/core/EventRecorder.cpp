/*
 * Records what happens during a time as events, sounds and statistics. The ball, the scripts and
 * the game logic report through the handlers set in listenToEvents; a raised event goes first to
 * addSoundEvent and then to addGameEvent. Everything recorded as an event ends in addEvent, which
 * needs a current frame, and addStoryEvent also enters it in the statistics. Shots and
 * substitutions are handed to the script manager as events instead of being added directly.
 */
#include "engine/core/TimeGenerator.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/FootballerOnField.h"

#include <array>
#include <utility>

namespace engine {

// The state, the script manager and the game logic must exist by now. The handlers hold this, so
// the generator must stay in place for as long as they can be called.
void TimeGenerator::listenToEvents() {
    Ball& ball = _currentState->ball;
    ball.soundEvent.Add([this](BallSoundEvent event) { addBallSoundToFrame(event); });
    ball.actionEvent.Add([this](BallSendType action) { addBallActionToStats(action); });
    _scriptManager->gameEvent.Add([this](const RaisedEvent& event) {
        // The sound comes first, so in the frame it stands before the event that caused it.
        addSoundEvent(event);
        addGameEvent(event);
    });
    _gameLogic->accuratePassEvent.Add([this](TeamType team) { _timeRecord->Stats.AccuratePasses.AddScoreTo(team); });
    _scriptManager->triggerEvent.Add([this](const std::string& trigger) {
        // Without a debug frame the trigger's name is dropped.
        if (DebugFrame* frame = CurrentDebugFrame()) frame->triggersRun.push_back(trigger);
    });
}

void TimeGenerator::addEvent(GameEventPtr event) {
    // The frame and the time share one event object, so a change to it would show in both. The
    // pointer is copied here and moved only in the next step.
    _currentFrame->GameEvents.push_back(event);
    _timeRecord->GameEvents.push_back(std::move(event));
}

void TimeGenerator::addStoryEvent(GameEventType type, std::shared_ptr<const GameEventParams> params) {
    auto event = std::make_shared<GameEvent>(CurrentFrameNumber(), type, std::move(params));
    // The same object goes into a third list, that of the statistics, where sounds and plain
    // events such as CORNER don't appear.
    _timeRecord->Stats.GameEvents.push_back(event);
    addEvent(std::move(event));
}

void TimeGenerator::addGameEvent(const RaisedEvent& event) {
    using enum GameEventType;
    const int second = _currentState->getCurrentMatchSecond();
    const bool added = _timeRecord->IsTimeCompensated();
    const auto add = [&](std::shared_ptr<const GameEventParams> params) {
        addEvent(std::make_shared<GameEvent>(CurrentFrameNumber(), event.type, std::move(params)));
    };
    const auto byDefenders = [&] {
        // The team here is the one defending when the event is raised. For SHOT or CORNER, the
        // event therefore names the opponent of the attacking side.
        return std::make_shared<TeamEventParams>(second, _currentState->TeamDefend()->TeamType(), added);
    };
    const auto by = [&](const FootballerOnField& player) {
        return std::make_shared<FootballerEventParams>(second, player.team.TeamType(), added, player.footballer);
    };

    // Each case reads its own fields of the event, so whoever raises it must fill them: player for
    // goals, cards and injuries, footballer and substitute for a substitution, footballer and perk
    // for PERK, team for WALKOVER. PENALTY_FAIL needs none, but somebody must have touched the
    // ball, since the last toucher is taken as the player.
    switch (event.type) {
        case PLAY_SOUND:
            addSound(event.sound, 1);
            break;
        case START_TIME:
        case END_TIME:
            add(std::make_shared<GameEventParams>(TimeType::getBeginMinute(_timeRecord->TimeNumber())));
            break;
        // All three kinds are recorded as GOAL, with the raised type kept among the parameters.
        case GOAL:
        case AUTOGOAL:
        case PENALTY_GOAL:
            addGoalEvent(event);
            break;
        case PENALTY_FAIL:
            addStoryEvent(event.type, by(*_currentState->lastToucher()));
            break;
        case FOUL:
        case SHOT:
        case SHOT_ON_GOAL:
        case CORNER:
        case FREEKICK:
            add(byDefenders());
            break;
        case PENALTY:
            addStoryEvent(event.type, byDefenders());
            break;
        case YELLOW_CARD:
        case SECOND_YELLOW_CARD:
        case RED_CARD:
        case SERIUOS_INJURY:
        case MINOR_INJURY:
            addStoryEvent(event.type, by(*event.player));
            break;
        case SUBSTITUTION:
            // The team is that of the footballer who goes off.
            addStoryEvent(event.type,
                          std::make_shared<SubstitutionEventParams>(second, event.footballer->TeamType(), added,
                                                                    event.footballer, event.substitute));
            break;
        case NEW_FOOTBALLER_ON_FIELD:
            addStoryEvent(event.type, std::make_shared<FootballerEventParams>(second, event.footballer->TeamType(),
                                                                              added, event.footballer));
            break;
        case PERK:
            addEvent(std::make_shared<PerkEvent>(CurrentFrameNumber(), event.footballer, event.perk,
                                                 event.footballer->getPerkLevel(event.perk)));
            break;
        case WALKOVER:
            add(std::make_shared<TeamEventParams>(second, event.team, added));
            break;
        case END_FIRST_EXTRA:
        case START_SECOND_EXTRA:
        case MISSED_CHANCE:
        case START_PENALTY_SHOOTOUT:
        case END_PENALTY_SHOOTOUT:
            // These carry no parameters, so whoever reads the event must expect null.
            add(nullptr);
            break;
        default:  // Only heard, if at all.
            break;
    }
}

void TimeGenerator::addGoalEvent(const RaisedEvent& event) {
    const FootballerOnField& scorer = *event.player;
    // An own goal counts for the other team: when a home player scores one, the guests get the
    // goal, and the event names the guests along with the home player.
    const TeamType team = (event.type == GameEventType::AUTOGOAL ? *scorer.team.enemyTeam : scorer.team).TeamType();
    // Adds this goal to the scorer's count: with 1 so far the event says 2.
    const int goalsScored = scorer.getGoalsScored() + 1;
    Scores& scores = _timeRecord->Stats.Scores;
    // Has to come before the event is made, so that the event gets the score with this goal in it:
    // a home goal at 1:0 is reported with 2:0.
    scores.AddScoreTo(team);
    addStoryEvent(GameEventType::GOAL,
                  std::make_shared<GoalEventParams>(_currentState->getCurrentMatchSecond(), team,
                                                    _timeRecord->IsTimeCompensated(), scorer.footballer, event.type,
                                                    event.footballer, goalsScored, scores));
}

void TimeGenerator::addSound(std::string sound, float volume) {
    addEvent(std::make_shared<PlaySound>(CurrentFrameNumber(), std::move(sound), volume));
}

void TimeGenerator::addSoundEvent(const RaisedEvent& event) {
    using enum GameEventType;
    // The supporters are those of the home team.
    const bool homeAttacks = _currentState->TeamAttack() == _currentState->teamHome.get();
    // Volume and mood depend on which side attacks at this moment: a goal is cheered at 1 while
    // the home team attacks and at 0.4 otherwise. Types without a case stay silent here;
    // PLAY_SOUND is among them because addGameEvent plays it.
    switch (event.type) {
        case START_TIME:
        case END_FIRST_EXTRA:
            return addSound("referee_middle", 0.3f);
        case END_TIME:
            // The end of a time that also ends the game gets a whistle of its own.
            return _currentState->IsEndGame() ? addSound("referee_endgame", 0.7f) : addSound("referee_long", 0.3f);
        case FOUL:
            return addSound("referee_short", 0.3f);
        case GOAL:
        case PENALTY_GOAL:
            return addSound("fans_rejoicing", homeAttacks ? 1 : 0.4f);
        case YELLOW_CARD:
        case PENALTY:
            return addSound(homeAttacks ? "fans_rejoicing" : "fans_displeasure", 0.6f);
        case RED_CARD:
            return addSound(homeAttacks ? "fans_rejoicing" : "fans_displeasure", 1);
        case SUBSTITUTION:
            return addSound("fans_applaus_substitute", 1);
        case START_GAME:
            return addSound("fans_applaus", 1);
        case VERY_DANGEROUS_MOMENT:
            return addSound("fans_anticipation", homeAttacks ? 1 : 0.8f);
        case DANGEROUS_MOMENT:
            return addSound("fans_anticipation", homeAttacks ? 0.6f : 0.5f);
        case MISSED_GOOD_CHANCE:
            return addSound("fans_disappointment", homeAttacks ? 1 : 0.8f);
        case MISSED_CHANCE:
            return addSound("fans_disappointment", homeAttacks ? 0.6f : 0.5f);
        default:
            return;
    }
}

void TimeGenerator::addBallSoundToFrame(BallSoundEvent event) {
    static const std::array<const char*, 3> PASS_SOUNDS{"ball_pass_1", "ball_pass_2", "ball_cross"};
    static const std::array<const char*, 2> SHOT_SOUNDS{"ball_shot", "ball_shot_super"};
    switch (event) {
        case BallSoundEvent::BallHitsFootballer:
            return addSound("ball_hits_footballer", 1);
        case BallSoundEvent::BallHitsCrossbar:
            return addSound("ball_hits_crossbar", 1);
        case BallSoundEvent::Pass:
            // Choosing a sound draws from Random(), so adding or dropping a choice here shifts the
            // numbers that later draws get.
            return addSound(Geometry::getRandomElement(Random(), PASS_SOUNDS), 0.5f);
        case BallSoundEvent::Shot:
            return addSound(Geometry::getRandomElement(Random(), SHOT_SOUNDS), 0.5f);
        default:
            return;
    }
}

void TimeGenerator::addBallActionToStats(BallSendType action) {
    // The ball's last toucher must already be the one who sends it, or the shot or pass is counted
    // for the wrong team. The count goes to the sender's team, unlike the SHOT event, which names
    // the defenders.
    const TeamType team = _currentState->lastToucher()->team.TeamType();
    if (action == BallSendType::Shot) {
        _scriptManager->createGameEvent({.type = GameEventType::SHOT});
        _timeRecord->addShotToStats(team);
    } else if (action == BallSendType::Pass) {
        _timeRecord->addPassToStats(team);
    }
}

void TimeGenerator::addSubstitutionEvent(TeamType team, const FootballerPtr& off, const FootballerPtr& on) {
    // The substitution is raised before the new footballer's arrival, so listeners hear of the
    // change first. The event takes its team from off while the remaining substitutions are
    // counted by team, so the two must agree.
    _scriptManager->createGameEvent({.type = GameEventType::SUBSTITUTION, .footballer = off, .substitute = on});
    _scriptManager->createGameEvent({.type = GameEventType::NEW_FOOTBALLER_ON_FIELD, .footballer = on});
    _timeRecord->Stats.Substitutions.push_back({off, on});
    _timeRecord->Stats.SubstitutionsRemains.SubtractScoresTo(team);
}

}  // namespace engine
