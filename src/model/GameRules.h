#pragma once

#include "engine/units/Footballer.h"
#include "protocol/Fwd.h"

#include <array>
#include <optional>
#include <span>
#include <string>

// Small questions about the game's rules that several screens ask.
namespace client {

int CurrentLeague();

// What the manager's level has opened.
bool IsWTUnlock();  // The world tour.
bool IsMatchCentreUnlock();
bool IsPvPTournamentUnlock();
bool IsChampionshipUnlock();
bool IsMarathonUnlock();
bool IsChampionsLeagueUnlock();

// What tables::PrizeParams::GetMinTalent and its like count from, for templates that depend on the team.
int GetTeamTalent();

std::span<const engine::Skill, 5> GetSkillsForPosition(engine::Positions position);  // In the order of showing.
int GetStaminaStyleIndex(double stamina);                                            // 0 fresh to 3 spent.
inline constexpr engine::Pair<engine::Perk, int> PERK_NONE{engine::Perk::NONE, 0};

// Keys of texts, by the values of a strategy; empty for a style that there isn't.
std::string GetGeneralTacticAlias(float tactic);
std::string GetPassesStyleAlias(int passStyle);
std::string GetTacticStyleAlias(int playStyle);

// The order in which resources are shown: -1, 0 or 1.
int ResourceTypeCompare(vamra::ResourceType me, vamra::ResourceType other);

std::string GetBootsColorByRarity(int rarityId);  // Its name in the palette.

// Tournaments won in bronze, silver and gold, from entries of tournament and tier.
template <class Entries>
std::array<int, 3> CountWonTournament(const Entries& won) {
    std::array<int, 3> counts{};
    for (const auto& entry : won)
        if (entry.value() >= 1 && entry.value() <= 3) ++counts[entry.value() - 1];
    return counts;
}

}  // namespace client
