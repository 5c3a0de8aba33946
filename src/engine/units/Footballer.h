#pragma once

#include "engine/core/Enumerations.h"
#include "engine/core/Position.h"
#include "engine/math/Coordinates.h"

#include <memory>
#include <vector>

namespace engine {

enum class Skill : int32_t {
    SHOOTING,
    PASSING,
    TECHNICAL,
    TACKLING,
    ATHLETICISM,
    ONE_ON_ONE,
    REACTION,
    GK_TECHNICAL,
    POSITIONING,
};
inline constexpr int SKILLS_COUNT = 9;

enum class Perk : int32_t {
    PENALTIST,
    CORNER_MASTER,
    FREEKICK_MASTER,
    TERRIBLE_SHOT,
    PLAYMAKER,
    DRIBBLE_MASTER,
    INTERCEPTOR_MASTER,
    TACKLING_MASTER,
    GK_ONE_ON_ONE_MASTER,
    GK_PENALTY_MASTER,
    GK_CORNER_MASTER,
    GK_FREEKICK_MASTER,
    SPRINTER,
    GK_KICK_FROM_GOAL_MASTER,
    GK_JUMP_MASTER,
    STRUGGLE_MASTER,
    HEADER,
    TARGET_MAN,
    NONE,  // An empty slot.
};

// A footballer as he enters a match order. The engine knows him by his address, and changes nothing of him but his
// stamina after each time and the team that he plays for.
// Whoever has more to say about a footballer derives from this and overrides the virtual accessors.
class Footballer {
public:
    // What his skills lose at a position that is neither his own nor his combination position.
    static constexpr int PENALTY_WRONG_POSITION = 2;

    Footballer() = default;
    // A plain engine record of any footballer: takes what he says of himself, not his fields.
    Footballer(const Footballer& source);
    Footballer& operator=(const Footballer&) = default;
    virtual ~Footballer() = default;

    virtual int Number() const { return _number; }
    virtual void SetNumber(int number) { _number = number; }
    virtual Positions Position() const { return _position; }
    virtual void SetPosition(Positions position) { _position = position; }
    virtual Positions CombinationPosition() const { return _combination; }
    virtual engine::TeamType TeamType() const { return _teamType; }
    virtual void SetTeamType(engine::TeamType teamType) { _teamType = teamType; }
    // A factor for all his skills.
    virtual double getSkillsDebuff() const { return 1; }

    void SetCombinationPosition(Positions position) { _combination = position; }
    int FootballerId() const { return _footballerId; }
    void SetFootballerId(int id) { _footballerId = id; }
    // 0 to 1.
    double Stamina() const { return _stamina; }
    void SetStamina(double stamina) { _stamina = stamina; }
    // With index and count where the lineup holds the position more than once; UNDEFINED off the pitch.
    Positions CurrentPositionOnField() const { return _currentPositionOnField; }
    void SetCurrentPositionOnField(Positions position) { _currentPositionOnField = position; }

    // In the order in which they were added. The engine adds up values in this order, so it is part of the match.
    const std::vector<Pair<Skill, int>>& Skills() const { return _skills; }
    const std::vector<Pair<Perk, int>>& Perks() const { return _perks; }
    void SetPerks(std::vector<Pair<Perk, int>> perks) { _perks = std::move(perks); }

    int SummarySkill() const;
    int SummaryPerksLevel() const;
    // 0 when he lacks it.
    int getSkill(Skill skill) const;
    void setSkill(Skill skill, int level);
    int getPerkLevel(Perk perk) const;
    void setPerkLevel(Perk perk, int level);
    bool ContainsPerk(Perk perk) const;

    // The same man, perhaps in another copy of his record.
    bool Compare(const Footballer& other) const;
    // By identifier: 1, -1 or 0.
    int CompareTo(const Footballer& other) const;

private:
    int _number = 0;
    Positions _position = Positions::UNDEFINED;
    Positions _combination = Positions::UNDEFINED;
    engine::TeamType _teamType = engine::TeamType::HOME;
    int _footballerId = 0;
    double _stamina = 1;
    Positions _currentPositionOnField = Positions::UNDEFINED;
    std::vector<Pair<Skill, int>> _skills;
    std::vector<Pair<Perk, int>> _perks;
};

// Shared by squad, lineup, engine and viewer.
using FootballerPtr = std::shared_ptr<Footballer>;

}  // namespace engine
