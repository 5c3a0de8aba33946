#pragma once

#include "tables/Leagues.h"
#include "tables/PvPTournaments.h"

// What the competitions' tables say for the user's league and for the server's present time.
namespace client {

std::vector<std::vector<tables::ResourcesParameter>> GetSortedRewards(const tables::DivisionsParams& division);

int GetCurrentDifficulty(const tables::PvPTournamentTiersParameter& tier);
const tables::LeagueResourceParameter* CurrentOneTimeReward(const tables::PvPTournamentStageParameter& stage);
// Those of his league. See PvPTournamentManager for the multipliers.
std::vector<tables::LeagueResourceParameter> RewardsWithMultiplier(
    const tables::PvPTournamentStagePrizeParameter& prize, float multiplier);
std::vector<const tables::TournamentEventParam*> VisibleEvents();

const tables::LeagueResourceParameter* GetCurrentLeagueReward(const tables::MarathonThresholdParam& threshold);

}  // namespace client
