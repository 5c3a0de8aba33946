/*
 * Translates the server's records of skills, perks and tactics into the types of the match engine.
 * Numbers pass through unchanged, without a check of their range.
 */
#include "match/EngineRecords.h"

namespace client {

int SkillFromProto(const vamra::Skill& skills, engine::Skill skill) {
    switch (skill) {
        case engine::Skill::SHOOTING:
            return skills.shooting();
        case engine::Skill::PASSING:
            return skills.passing();
        // The one skill whose name differs between the two sides.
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
    // Reached by a value that the switch doesn't list.
    return 0;
}

std::vector<engine::Pair<engine::Perk, int>> PerksForGenerator(const vamra::Kicker& footballer) {
    std::vector<engine::Pair<engine::Perk, int>> perks;
    // The cast keeps the number, so both perk enums must number their perks alike. Order and
    // duplicates are kept.
    for (const vamra::Perk& perk : footballer.perks())
        perks.push_back({static_cast<engine::Perk>(perk.type()), perk.level()});
    return perks;
}

// The styles are cast by number too, and the four values fill Tactic by position.
engine::Tactic ToTactic(const vamra::Strategy& strategy) {
    return {strategy.general_tactic(), static_cast<engine::PassStyle>(strategy.pass_style()),
            static_cast<engine::GameStyle>(strategy.play_style()), strategy.pressing()};
}

}  // namespace client
