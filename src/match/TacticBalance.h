#pragma once

#include "engine/core/MatchOrder.h"

// What a side's scheme and tactic are worth, by themselves and against those of the other side. Both clients of a match
// must find the same. What the table lacks is reported and counts as 0: it never stops a match.
namespace client {

// As a replay stores them: it must not depend on the tables of a later day.
struct Bonuses {
    int HomeFormationMod = 0, GuestFormationMod = 0, HomeTacticBonus = 0, GuestTacticBonus = 0;
};

void CalcBalance(engine::Order& team, const engine::Order& opponent);
void UpdateBalance(engine::MatchOrder& order);
void UpdateBalance(engine::MatchOrder& order, const Bonuses& stored);

}  // namespace client
