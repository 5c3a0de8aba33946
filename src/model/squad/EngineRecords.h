#pragma once

#include "engine/core/MatchOrder.h"
#include "engine/units/Footballer.h"
#include "protocol/Fwd.h"

#include <vector>

// What the server's records mean to the match engine. Perks and positions have the same numbers in both.
namespace client {

int SkillFromProto(const vamra::Skill& skills, engine::Skill skill);
void SkillToProto(vamra::Skill& skills, engine::Skill skill, int value);
std::vector<engine::Pair<engine::Perk, int>> PerksForGenerator(const vamra::Kicker& footballer);
engine::Tactic ToTactic(const vamra::Strategy& strategy);

}  // namespace client
