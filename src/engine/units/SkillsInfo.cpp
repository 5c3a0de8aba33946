/*
 * Turns the levels of a footballer's skills into their worth at his position and adds timed
 * modifiers when a skill is read. The SkillsInfo constructor weighs each skill once, scales it by
 * his debuff and his team's order, and stores the results with their average. Modifiers are kept
 * apart in SkillsMods, so the stored values stay as they were when the time runs out.
 */
#include "engine/units/SkillsInfo.h"

#include "engine/core/MatchOrder.h"

#include <numeric>

namespace engine {

namespace {

// How much each skill counts at a position, by Skill; 0: nothing.
using Weights = std::array<int, SKILLS_COUNT>;

Weights getWeights(Positions position) {
    using enum Positions;
    // The numbers stand in the order of Skill, so a change of order there shifts every row. Skills
    // beyond the end of a short row get 0.
    switch (position) {
        case GK:
            return {0, 0, 0, 0, 2, 2, 3, 5, 1};
        case CD:
            return {1, 3, 2, 5, 2};
        case LWD:
        case RWD:
            return {2, 4, 3, 5, 5};
        case DM:
            return {2, 4, 3, 5, 4};
        case LM:
        case RM:
            return {3, 5, 4, 2, 5};
        case CM:
            return {3, 5, 3, 2, 5};
        case LW:
        case RW:
            return {3, 5, 5, 1, 3};
        case AM:
            return {4, 5, 5, 1, 3};
        case LF:
        case RF:
            return {5, 4, 5, 1, 2};
        case CF:
            return {5, 3, 4, 1, 2};
        default:
            return {1, 3, 3, 5, 3};
    }
}

Pair<Skill, double>* find(SkillValues& values, Skill skill) {
    for (auto& value : values)
        if (value.First == skill) return &value;
    return nullptr;
}
const Pair<Skill, double>* find(const SkillValues& values, Skill skill) {
    // The cast only lets both versions share one search; the result is const again.
    return find(const_cast<SkillValues&>(values), skill);
}

}  // namespace

SkillsMods::SkillsMods(const Footballer& footballer) {
    for (const auto& skill : footballer.Skills()) _mods.push_back({skill.First, 0});
}

double SkillsMods::getMod(Skill skill) const {
    // The values stay in the list after the time has run out and are merely ignored.
    const auto* mod = _time < 1 ? nullptr : find(_mods, skill);
    return mod ? mod->Second : 0;
}

void SkillsMods::enableMods(int time, double mod) {
    _time = time;
    for (auto& value : _mods) value.Second = mod;
}

void SkillsMods::disableMods() { enableMods(0, 0); }

void SkillsMods::setMod(Skill skill, double value) {
    // Has to come after enableMods, which overwrites the value of every skill in the list. With no
    // time left the value has no effect.
    if (auto* mod = find(_mods, skill))
        mod->Second = value;
    else
        _mods.push_back({skill, value});
}

void SkillsMods::tick() {
    if (_time > 0) --_time;
}

SkillsInfo::SkillsInfo(const Footballer& footballer, const Order& teamOrder) : _mods(footballer) {
    // With BestEleven 80, TacticBonus 6 and FormationMod 2 the team's part is 88 / 80 = 1.1.
    // BestEleven must not be 0.
    const double factor = footballer.getSkillsDebuff() *
                          (teamOrder.BestEleven + teamOrder.TacticBonus + teamOrder.FormationMod) /
                          teamOrder.BestEleven;
    for (const auto& skill : footballer.Skills()) {
        const double value = factor * getSkillValue(skill.First, footballer);
        _summarySkill += value;
        _skills.push_back({skill.First, value});
    }
    // Without skills the average stays 0.
    if (!_skills.empty()) _averageSkill = _summarySkill / double(_skills.size());
}

double SkillsInfo::getCurrentSkill(Skill skill) const {
    const auto* value = find(_skills, skill);
    // The average that stands in for a missing skill gets no modifier.
    return value ? value->Second + _mods.getMod(skill) : _averageSkill;
}

double SkillsInfo::getSkillValue(Skill skill, const Footballer& footballer) {
    // The position that he holds on the field decides; his own one counts only when that is
    // undefined.
    const Positions current = Position::GetPrimaryPosition(footballer.CurrentPositionOnField());
    const Weights weights = getWeights(current != Positions::UNDEFINED ? current : footballer.Position());
    // A double, so that weight / sum below is not an integer division.
    const double sum = std::accumulate(weights.begin(), weights.end(), 0);
    const double count = double(footballer.Skills().size());

    // Half of the value is the skill itself, the other half all the others. What counts much at the position is taken
    // for granted there.
    double value = 0;
    for (const auto& [other, level] : footballer.Skills()) {
        const double share = other == skill ? level * 0.5 : (0.5 / (count - 1)) * level;
        const int weight = weights[size_t(other)];
        // A weight equal to the mean leaves the share as it is; a greater one shrinks it. For CF
        // the sum is 15, so with five skills weight 3 divides by 1 and weight 5 by 1.67: a level
        // of 60 in the skill itself gives 30 and then 18. Weight 0 is kept out because it would
        // divide by zero.
        value = value + (weight ? share / ((weight / sum) * count) : share);
    }
    return value;
}

}  // namespace engine
