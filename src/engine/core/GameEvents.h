#pragma once

#include "engine/units/Footballer.h"

#include <memory>
#include <string>

namespace engine {

class FootballerOnField;

enum class GameEventType : int32_t {
    PLAY_SOUND,
    START_TIME,
    END_TIME,
    GOAL,
    AUTOGOAL,      // These two kinds of goal are recorded as GOAL;
    PENALTY_GOAL,  // GoalEventParams::GoalType tells them apart.
    PENALTY_FAIL,
    FOUL,
    SHOT,
    SHOT_ON_GOAL,
    CORNER,
    YELLOW_CARD,
    SECOND_YELLOW_CARD,
    RED_CARD,
    FREEKICK,
    PENALTY,
    SERIUOS_INJURY,
    MINOR_INJURY,
    SUBSTITUTION,
    NEW_FOOTBALLER_ON_FIELD,
    PERK,
    WALKOVER,
    END_FIRST_EXTRA,
    START_SECOND_EXTRA,
    START_GAME,
    END_GAME,
    VERY_DANGEROUS_MOMENT,
    DANGEROUS_MOMENT,
    MISSED_GOOD_CHANCE,
    MISSED_CHANCE,
    START_GENERATION,
    FADE_IN,
    FADE_OUT,
    START_PENALTY_SHOOTOUT,
    END_PENALTY_SHOOTOUT,
};

struct Scores {
    int Home = 0;
    int Guest = 0;

    int Of(TeamType team) const { return team == TeamType::HOME ? Home : Guest; }
    void AddScoreTo(TeamType team) { ++(team == TeamType::HOME ? Home : Guest); }
    void SetScoresTo(TeamType team, int value) { (team == TeamType::HOME ? Home : Guest) = value; }
    // Stays at 0.
    void SubtractScoresTo(TeamType team) {
        int& value = team == TeamType::HOME ? Home : Guest;
        if (value > 0) --value;
    }
    void addScores(const Scores& other) {
        Home += other.Home;
        Guest += other.Guest;
    }
    bool operator==(const Scores&) const = default;
};

struct GameEventParams {
    explicit GameEventParams(int second) : Second(second) {}
    virtual ~GameEventParams() = default;

    int Second;  // Of the match; for the start and end of a time its begin minute.
};

struct TeamEventParams : GameEventParams {
    TeamEventParams(int second, TeamType initiatorTeam, bool additionalTime)
        : GameEventParams(second), InitiatorTeam(initiatorTeam), AdditionalTime(additionalTime) {}

    TeamType InitiatorTeam;
    bool AdditionalTime;  // It happened in the added minutes.
};

struct FootballerEventParams : TeamEventParams {
    FootballerEventParams(int second, TeamType initiatorTeam, bool additionalTime, FootballerPtr footballer)
        : TeamEventParams(second, initiatorTeam, additionalTime), Footballer(std::move(footballer)) {}

    FootballerPtr Footballer;
};

struct SubstitutionEventParams : FootballerEventParams {
    SubstitutionEventParams(int second, TeamType initiatorTeam, bool additionalTime, FootballerPtr footballer,
                            FootballerPtr substitute)
        : FootballerEventParams(second, initiatorTeam, additionalTime, std::move(footballer)),
          Substitute(std::move(substitute)) {}

    FootballerPtr Substitute;  // Who comes on for Footballer.
};

struct GoalEventParams : FootballerEventParams {
    GoalEventParams(int second, TeamType initiatorTeam, bool additionalTime, FootballerPtr footballer,
                    GameEventType goalType, FootballerPtr assistant, int goalsScored, const engine::Scores& scores)
        : FootballerEventParams(second, initiatorTeam, additionalTime, std::move(footballer)), GoalType(goalType),
          Assistant(std::move(assistant)), GoalsScored(goalsScored), Scores(scores) {}

    GameEventType GoalType;
    FootballerPtr Assistant;  // May be none.
    int GoalsScored;          // The scorer's goals of this match with this one; own goals count apart.
    engine::Scores Scores;    // Of the match, right after the goal.
};

struct AbstractGameEvent {
    AbstractGameEvent(int frameNumber, GameEventType eventType) : EventType(eventType), FrameNumber(frameNumber) {}
    virtual ~AbstractGameEvent() = default;

    GameEventType EventType;
    int FrameNumber;  // Counted over the whole match.
};

struct GameEvent : AbstractGameEvent {
    GameEvent(int frameNumber, GameEventType eventType,
              std::shared_ptr<const engine::GameEventParams> gameEventParams = nullptr)
        : AbstractGameEvent(frameNumber, eventType), GameEventParams(std::move(gameEventParams)) {}

    // none: the event has no parameters of that kind.
    template <class Params>
    const Params* As() const {
        return dynamic_cast<const Params*>(GameEventParams.get());
    }

    std::shared_ptr<const engine::GameEventParams> GameEventParams;  // May be none.
};

struct PerkEvent : AbstractGameEvent {
    PerkEvent(int frameNumber, FootballerPtr footballer, engine::Perk perk, int level)
        : AbstractGameEvent(frameNumber, GameEventType::PERK), Footballer(std::move(footballer)), Perk{perk, level} {}

    FootballerPtr Footballer;
    Pair<engine::Perk, int> Perk;  // With its level.
};

struct PlaySound : AbstractGameEvent {
    PlaySound(int frameNumber, std::string soundType, float volume)
        : AbstractGameEvent(frameNumber, GameEventType::PLAY_SOUND), SoundType(std::move(soundType)), Volume(volume) {}

    std::string SoundType;
    float Volume;  // 0 to 1.
};

using GameEventPtr = std::shared_ptr<const AbstractGameEvent>;

// What a script, the rules or a decision reports, before the time generator makes an event of it.
// Which fields count depends on the type.
struct RaisedEvent {
    GameEventType type;
    FootballerOnField* player = nullptr;  // The scorer, or who was booked or injured.
    FootballerPtr footballer{};           // The assistant; or who goes off, comes on or uses his perk.
    FootballerPtr substitute{};           // Who comes on for footballer.
    Perk perk = Perk::NONE;
    TeamType team = TeamType::HOME;  // Who loses by walkover or wins by it, as the script says.
    std::string sound{};
};

}  // namespace engine
