/*
 * Binds table rows to the user's current league, and the event table to the server's clock, so
 * that a caller passes a row and gets what applies to him now. The work is done by the rows' own
 * methods; RewardsWithMultiplier alone adds a step, a filter by league.
 */
#include "model/competitions/CompetitionRows.h"

#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "tables/Parameters.h"

namespace client {

std::vector<std::vector<tables::ResourcesParameter>> GetSortedRewards(const tables::DivisionsParams& division) {
    return division.GetSortedRewards(CurrentLeague());
}

int GetCurrentDifficulty(const tables::PvPTournamentTiersParameter& tier) {
    return tier.GetCurrentDifficulty(CurrentLeague());
}

const tables::LeagueResourceParameter* CurrentOneTimeReward(const tables::PvPTournamentStageParameter& stage) {
    return stage.CurrentOneTimeReward(CurrentLeague());
}

std::vector<tables::LeagueResourceParameter> RewardsWithMultiplier(
    const tables::PvPTournamentStagePrizeParameter& prize, float multiplier) {
    auto rewards = prize.RewardsWithMultiplier(multiplier);
    // The row answers for more than one league, so the others are dropped here. The list can end
    // up empty.
    std::erase_if(rewards, [](const auto& reward) { return reward.League != CurrentLeague(); });
    return rewards;
}

std::vector<const tables::TournamentEventParam*> VisibleEvents() {
    return Game::Parameters().TouramentEventsParam.VisibleEvents(GetTovikTimeMs());
}

const tables::LeagueResourceParameter* GetCurrentLeagueReward(const tables::MarathonThresholdParam& threshold) {
    return threshold.GetCurrentLeagueReward(CurrentLeague());
}

}  // namespace client
