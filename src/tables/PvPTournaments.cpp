/*
 * Looks up tournaments, tiers, stages and events, and prepares both tables after reading.
 * UpdateStagesFromTemplates links each tier to its templates, on which the difficulty lookup
 * relies. Events first turn their date texts into times, and only then may the event table add the
 * repetitions.
 */
#include "tables/PvPTournaments.h"

#include "tables/Rows.h"

#include <cmath>

namespace tables {

// Changes a copy, because tiers may share the stage. Fractions round up: 5 times 1.5 gives 8.
std::vector<LeagueResourceParameter> PvPTournamentStagePrizeParameter::RewardsWithMultiplier(float multiplier) const {
    auto rewards = Rewards;
    for (auto& reward : rewards)
        if (reward.IsResourceType())  // A pack's amount is its id.
            reward.Amount = static_cast<int64_t>(std::ceil(multiplier * static_cast<float>(reward.Amount)));
    return rewards;
}

const LeagueResourceParameter* PvPTournamentStageParameter::CurrentOneTimeReward(int league) const {
    return FindRow(OneTimeReward, &LeagueResourceParameter::League, league);
}

const PvPTournamentStagePrizeParameter* PvPTournamentStageParameter::PrizeByRound(int round) const {
    return FindRow(Rounds, &PvPTournamentStagePrizeParameter::Round, round);
}

// Gives 0 when the tier has no linked difficulty or the league has no row.
int PvPTournamentTiersParameter::GetCurrentDifficulty(int league) const {
    const auto* row =
        Matching ? FindRow(Matching->Parameters, &MatchingDifficulty::LeaguePower::League, league) : nullptr;
    return row ? row->MinPRO : 0;
}

const PvPTournamentTiersParameter* PvPTournamentParameter::GetTierParameter(int tierNum) const {
    return FindRow(Tiers, &PvPTournamentTiersParameter::Tier, tierNum);
}

int PvPTournamentParameter::GetMaxTierNumber() const {
    int most = -1;
    for (const auto& tier : Tiers) most = std::max(most, tier.Tier);
    return most;
}

const PvPTournamentParameter* PvPTournamentParameters::GetTournamentParameters(int64_t id) const {
    return FindRow(Tournaments, &PvPTournamentParameter::Id, id);
}

const PvPTournamentTiersParameter* PvPTournamentParameters::GetTournamentParameters(int64_t id, int tier) const {
    const auto* tournament = GetTournamentParameters(id);
    return tournament ? tournament->GetTierParameter(tier) : nullptr;
}

void PvPTournamentParameters::UpdateStagesFromTemplates() {
    for (auto& tournament : Tournaments)
        for (auto& tier : tournament.Tiers) {
            tier.Stage = FindRow(Options.StagesTemplates, &PvPTournamentStageParameter::Id, tier.StageTemplate);
            tier.Matching = FindRow(Options.MatchingDifficulty, &MatchingDifficulty::Id, tier.Difficulty);
        }
}

// The pointers lead into the table and hold only until its vector changes.
std::vector<const TournamentEventParam*> TournamentsEventsParams::VisibleEvents(int64_t now) const {
    std::vector<const TournamentEventParam*> visible;
    for (const auto& event : PvpTournamentsEvents)
        if (event.IsVisible(now)) visible.push_back(&event);
    return visible;
}

const TournamentEventParam* TournamentsEventsParams::GetTournamentsEventsByEventId(int eventId) const {
    return FindRow(PvpTournamentsEvents, &TournamentEventParam::EventId, eventId);
}

// A faulty date costs only its own event, which is never open.
void TournamentEventParam::AfterReading() {
    // The stop date is read last, so a failure in any of the three texts leaves it at 0.
    if (FromText(PreviewShowDate, PreviewShowDateTime) && FromText(StartDate, StartDateTime))
        FromText(StopDate, StopDateTime);
}

// Event 7 with RepeatDays 14 and Repeats 2 adds events 107 and 207, 14 and 28 days later. Run it
// once per reading: the added events keep their Repeats and would be repeated again.
void TournamentsEventsParams::AfterReading() {
    // Iterating over a copy keeps the references valid while the table grows, and keeps added
    // events from being repeated themselves.
    const auto written = PvpTournamentsEvents;
    for (const auto& event : written)
        for (int i = 1; i <= event.Repeats; ++i) {
            auto& again = PvpTournamentsEvents.emplace_back(event);
            // Widened before multiplying, since 25 days in milliseconds already exceed a 32-bit
            // int.
            const int64_t later = int64_t{i} * event.RepeatDays * 24 * 60 * 60 * 1000;
            again.EventId += i * ID_STEP;
            again.PreviewShowDateTime.ms += later;
            again.StartDateTime.ms += later;
            again.StopDateTime.ms += later;
        }
}

}  // namespace tables
