#pragma once

#include "engine/core/FixedList.h"
#include "engine/units/Footballer.h"

namespace engine {

struct Order;

using SkillValues = FixedList<Pair<Skill, double>, SKILLS_COUNT>;

// What a footballer's skills gain for a number of frames.
class SkillsMods {
public:
    SkillsMods() = default;
    explicit SkillsMods(const Footballer& footballer);

    double getMod(Skill skill) const;
    void enableMods(int time, double mod);  // The same for all his skills.
    void disableMods();
    void setMod(Skill skill, double value);  // Does not change how long they last.
    void tick();                             // Once for each frame.

private:
    int _time = 0;
    SkillValues _mods;
};

// What a footballer's skills are worth at his position in this lineup.
class SkillsInfo {
public:
    SkillsInfo(const Footballer& footballer, const Order& teamOrder);

    // With the timed modifiers; for a skill that he lacks the average of his skills.
    double getCurrentSkill(Skill skill) const;
    double AverageSkill() const { return _averageSkill; }
    SkillsMods& Mods() { return _mods; }

    // One skill weighed by his position. A skill that means nothing there counts unweighted.
    static double getSkillValue(Skill skill, const Footballer& footballer);

private:
    SkillValues _skills;
    SkillsMods _mods;
    double _summarySkill = 0;
    double _averageSkill = 0;
};

}  // namespace engine
