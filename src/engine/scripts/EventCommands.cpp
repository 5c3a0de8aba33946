#include "engine/config/Configuration.h"
#include "engine/config/TextParsing.h"
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/units/FootballerOnField.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

// Events that change nothing but the story of the match. Nothing for the other words.
std::optional<GameEventType> getPlainEvent(MultFunctionsEnum word) {
    using enum MultFunctionsEnum;
    switch (word) {
        case StartGame:
            return GameEventType::START_GAME;
        case PenaltyFail:
            return GameEventType::PENALTY_FAIL;
        case FreeKick:
            return GameEventType::FREEKICK;
        case Penalty:
            return GameEventType::PENALTY;
        case StartPenaltyShootout:
            return GameEventType::START_PENALTY_SHOOTOUT;
        case EndPenaltyShootout:
            return GameEventType::END_PENALTY_SHOOTOUT;
        case VeryDangerousMoment:
            return GameEventType::VERY_DANGEROUS_MOMENT;
        case DangerousMoment:
            return GameEventType::DANGEROUS_MOMENT;
        case MissedGoodChance:
            return GameEventType::MISSED_GOOD_CHANCE;
        case MissedChance:
            return GameEventType::MISSED_CHANCE;
        default:
            return std::nullopt;
    }
}

// Whistles with which play and clock start or stop.
void blowWhistle(TriggersMultsManager& manager, GameEventType type, bool running) {
    manager.createGameEvent({.type = type});
    manager.CurrentState().timeIsRunning = running;
    manager.CurrentState().SetMatchIsRunning(running);
}

void injure(TriggersMultsManager& manager, FootballerOnField& footballer, bool isSerious) {
    Statistics& stats = manager.Generator().TimeRecord().Stats;
    if (isSerious) {
        stats.SeriousInjuredFootballers.push_back(footballer.footballer);
    } else {
        stats.MinorInjuredFootballers.push_back(footballer.footballer);
        footballer.isInjured = true;
        footballer.stamina = GMath::Max(0.05, footballer.stamina - manager.Generator().Config().MinorInjuryStaminaLoss);
    }
    manager.createGameEvent(
        {.type = isSerious ? GameEventType::SERIUOS_INJURY : GameEventType::MINOR_INJURY, .player = &footballer});
    manager.injuryEvent.Raise(footballer.team.TeamType(), isSerious);
}

void showCard(TriggersMultsManager& manager, FootballerOnField& footballer, GameEventType card) {
    Statistics& stats = manager.Generator().TimeRecord().Stats;
    const bool isYellow = card == GameEventType::YELLOW_CARD;
    (isYellow ? stats.YellowCardFootballers : stats.RedCardFootballers).push_back(footballer.footballer);
    (isYellow ? stats.YellowCards : stats.RedCards).AddScoreTo(footballer.team.TeamType());
    manager.createGameEvent({.type = card, .player = &footballer});
}

void usePerk(TriggersMultsManager& manager, FootballerOnField& footballer, const MultFunctionParameters& name) {
    const auto perk = readName<Perk>(name.stringParameter);
    if (!perk) throw std::runtime_error("No perk is called " + nameOf(name));
    manager.createGameEvent({.type = GameEventType::PERK, .footballer = footballer.footballer, .perk = *perk});
}

void countAttempt(TriggersMultsManager& manager, bool isGoal) {
    auto* record = dynamic_cast<PenaltyShootoutRecord*>(&manager.Generator().TimeRecord());
    if (!record) throw std::runtime_error("This time is no penalty shoot-out");
    const TeamType team = manager.CurrentState().TeamAttack()->TeamType();
    if (isGoal) {
        record->addSuccessAttempt(team);
        manager.createGameEvent({.type = GameEventType::GOAL, .player = manager.CurrentState().lastToucher()});
    } else {
        record->addFailAttempt(team);
        manager.createGameEvent({.type = GameEventType::MISSED_CHANCE});
    }
}

void endByWalkover(TriggersMultsManager& manager, const TeamOnField& winner) {
    Scores& scores = manager.Generator().TimeRecord().Stats.Scores;
    scores.SetScoresTo(winner.TeamType(), 3);
    scores.SetScoresTo(winner.enemyTeam->TeamType(), 0);
    manager.createGameEvent({.type = GameEventType::WALKOVER, .team = winner.TeamType()});
}

void contest(TriggersMultsManager& manager, MultArguments args, const Signal<TeamType, bool>& event) {
    CurrentStateOnField& pitch = manager.CurrentState();
    pitch.opponents = {pitch.TeamAttack()->closestToBall, pitch.TeamDefend()->closestToBall};
    event.Raise(pitch.TeamDefend()->TeamType(), GMath::Compare(args[1].floatParameter, 1));
}

// Once in a frame at most: the picture is dark or not.
void addFade(TriggersMultsManager& manager, Frame& frame, GameEventType type) {
    const auto isFade = [&](const GameEventPtr& event) { return event->EventType == type; };
    if (std::ranges::none_of(frame.GameEvents, isFade))
        frame.GameEvents.push_back(std::make_shared<GameEvent>(manager.Generator().CurrentFrameNumber(), type));
}

void CreateEvent(TriggersMultsManager& manager, MultArguments args) {
    using enum MultFunctionsEnum;
    CurrentStateOnField& pitch = manager.CurrentState();
    TimeRecord& record = manager.Generator().TimeRecord();
    const TeamType attack = pitch.TeamAttack()->TeamType();
    const auto footballer = [&]() -> FootballerOnField& { return manager.requireFootballer(args[1]); };
    const MultFunctionsEnum word = args[0].enumParameter;

    if (const auto plain = getPlainEvent(word)) {
        manager.createGameEvent({.type = *plain});
        return;
    }
    switch (word) {
        case StartTime:
            return blowWhistle(manager, GameEventType::START_TIME, true);
        case EndTime:
            return blowWhistle(manager, GameEventType::END_TIME, false);
        case EndFirstExtra:
            return blowWhistle(manager, GameEventType::END_FIRST_EXTRA, false);
        case StartSecondExtra:
            return blowWhistle(manager, GameEventType::START_SECOND_EXTRA, true);
        case EndGeneration:
            pitch.generationProcess = false;
            return;
        case RunMatch:
            return pitch.SetMatchIsRunning(true);
        case SuspendMatch:
            return pitch.SetMatchIsRunning(false);
        case StartSlowmode:
            pitch.slowMode = true;
            record.incSlowmodeCount();
            return;
        case EndSlowmode:
            pitch.slowMode = false;
            return;

        case FadeIn:
            pitch.fadeMode = true;
            if (Frame* last = record.GetLastFrame()) addFade(manager, *last, GameEventType::FADE_IN);
            return;
        case FadeOut:
            pitch.fadeMode = false;
            return addFade(manager, manager.Generator().CurrentFrame(), GameEventType::FADE_OUT);
        case PlaySound:
            return manager.createGameEvent({.type = GameEventType::PLAY_SOUND, .sound = args[1].stringParameter});
        case BallHitsCrossbar:
            return pitch.ball.createHitEvent(BallSoundEvent::BallHitsCrossbar);
        case BallHitsFootballer:
            return pitch.ball.createHitEvent(BallSoundEvent::BallHitsFootballer);
        case Perk:
            return usePerk(manager, footballer(), args[2]);

        case Goal:
            return manager.createGoalEvent();
        case PenaltyGoal:
            return manager.createGameEvent({.type = GameEventType::PENALTY_GOAL, .player = pitch.lastToucher()});
        case PenaltyShootoutGoal:
            return countAttempt(manager, true);
        case PenaltyShootoutFail:
            return countAttempt(manager, false);
        case ShotOnGoal:
            manager.createGameEvent({.type = GameEventType::SHOT_ON_GOAL});
            return record.Stats.ShotsOnGoal.AddScoreTo(attack);
        case Corner:
            manager.createGameEvent({.type = GameEventType::CORNER});
            return record.Stats.Corners.AddScoreTo(attack);
        case Foul:
            manager.createGameEvent({.type = GameEventType::FOUL});
            return record.Stats.Fouls.AddScoreTo(opponentOf(attack));

        case Struggle:
            return contest(manager, args, manager.struggleEvent);
        case Tackling:
            return contest(manager, args, manager.tacklingEvent);
        case SeriousInjury:
            return injure(manager, footballer(), true);
        case MinorInjury:
            return injure(manager, footballer(), false);
        case YellowCard:
            return showCard(manager, footballer(), GameEventType::YELLOW_CARD);
        case SecondYellowCard:
            return showCard(manager, footballer(), GameEventType::SECOND_YELLOW_CARD);
        case RedCard:
            return showCard(manager, footballer(), GameEventType::RED_CARD);
        case AutoSubstitution:
            if (FootballerOnField* injured = manager.getFootballerByName(args[1]))
                injured->team.seriousInjurySubstitution(*injured);
            return;
        case WalkoverAttack:
            return endByWalkover(manager, *pitch.TeamAttack());
        case WalkoverDefend:
            return endByWalkover(manager, *pitch.TeamDefend());
        default:
            throw std::runtime_error("Unknown Event: " + nameOf(args[0]));
    }
}

}  // namespace

void addEventCommands(MultFunctionsDict& commands) { commands.insert({{"CreateEvent", CreateEvent}}); }

}  // namespace engine
