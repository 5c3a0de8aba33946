#pragma once

#include "engine/core/MatchOrder.h"
#include "engine/core/Statistics.h"

#include <optional>
#include <string>

namespace lab {

// What a made-up team is like. Whatever is left open is drawn from the seed.
struct TeamPlan {
    int strength = 330;  // The sum of the levels of its eleven.
    std::string scheme;  // Such as "4-4-2".
    engine::Tactic tactic;
    std::optional<engine::Perk> perk;    // Everybody has it at its highest level.
    std::optional<engine::Skill> skill;  // Everybody who has it is ten points better at it.
};

// Eleven and a bench with skills that suit their positions, a few perks, and the best men as takers.
// Throws when the scheme is unknown.
engine::Order MakeOrder(const TeamPlan& plan, engine::TeamType team, int seed);

// Brings a lineup in step with the time that was played: substitutes in, those sent or carried off out.
void FollowTime(engine::Order& order, const engine::Statistics& stats);

std::string PositionName(const engine::Footballer& footballer);

}  // namespace lab
