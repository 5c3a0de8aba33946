/*
 * Turns the server's records of footballers and strategy into what the match engine takes, and
 * writes skills back the other way. The two skill switches mirror each other: a skill has to be
 * read from and written to the same field, or a value set through one would not be found through
 * the other. Perks, pass style and game style are cast by number, so their numbering must stay
 * equal on both sides.
 */
#include "model/squad/EngineRecords.h"

namespace client {

// The names part in one place: the engine's TECHNICAL is the record's dribbling. A skill outside
// the nine gives 0.
int SkillFromProto(const vamra::Skill& skills, engine::Skill skill) {
    switch (skill) {
        case engine::Skill::SHOOTING:
            return skills.shooting();
        case engine::Skill::PASSING:
            return skills.passing();
        case engine::Skill::TECHNICAL:
            return skills.dribbling();
        case engine::Skill::TACKLING:
            return skills.tackling();
        case engine::Skill::ATHLETICISM:
            return skills.athleticism();
        case engine::Skill::ONE_ON_ONE:
            return skills.one_on_one();
        case engine::Skill::REACTION:
            return skills.reaction();
        case engine::Skill::GK_TECHNICAL:
            return skills.gk_technical();
        case engine::Skill::POSITIONING:
            return skills.positioning();
    }
    return 0;
}

// A skill outside the nine leaves the record as it was.
void SkillToProto(vamra::Skill& skills, engine::Skill skill, int value) {
    switch (skill) {
        case engine::Skill::SHOOTING:
            return skills.set_shooting(value);
        case engine::Skill::PASSING:
            return skills.set_passing(value);
        case engine::Skill::TECHNICAL:
            return skills.set_dribbling(value);
        case engine::Skill::TACKLING:
            return skills.set_tackling(value);
        case engine::Skill::ATHLETICISM:
            return skills.set_athleticism(value);
        case engine::Skill::ONE_ON_ONE:
            return skills.set_one_on_one(value);
        case engine::Skill::REACTION:
            return skills.set_reaction(value);
        case engine::Skill::GK_TECHNICAL:
            return skills.set_gk_technical(value);
        case engine::Skill::POSITIONING:
            return skills.set_positioning(value);
    }
}

// The perks keep the order of the record.
std::vector<engine::Pair<engine::Perk, int>> PerksForGenerator(const vamra::Kicker& footballer) {
    std::vector<engine::Pair<engine::Perk, int>> perks;
    for (const vamra::Perk& perk : footballer.perks())
        perks.push_back({static_cast<engine::Perk>(perk.type()), perk.level()});
    return perks;
}

engine::Tactic ToTactic(const vamra::Strategy& strategy) {
    return {strategy.general_tactic(), static_cast<engine::PassStyle>(strategy.pass_style()),
            static_cast<engine::GameStyle>(strategy.play_style()), strategy.pressing()};
}

}  // namespace client
