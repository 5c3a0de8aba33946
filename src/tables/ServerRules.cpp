/*
 * Looks up values in the server's rule tables by league, rating or level. The rating and level
 * searches stop at the first row that reaches the argument, so those rows must be in ascending
 * order.
 */
#include "tables/ServerRules.h"

#include "tables/Rows.h"

namespace tables {

const LeagueMatchRules* MatchRules::GetLeague(int league) const {
    return FindRow(Leagues, &LeagueMatchRules::League, league);
}

float MatchRules::GetOpponentStrength(int64_t elo) const {
    const OpponentStrength* below = nullptr;
    for (const OpponentStrength& row : Opponents) {
        if (row.Elo >= elo) {
            if (!below) return row.Strength;
            // With 10 at rating 100 and 20 at 200, 150 gives 10 + 10 * 50 / 100 = 15. The row
            // below is under the rating and this one is not, so the divisor is above 0.
            return below->Strength + (row.Strength - below->Strength) * static_cast<float>(elo - below->Elo) /
                                         static_cast<float>(row.Elo - below->Elo);
        }
        below = &row;
    }
    return below ? below->Strength : 0;
}

int64_t FootballerRules::GetTrainingSeconds(int level) const {
    for (const TrainingTime& row : TrainingTimes)
        if (level <= row.Level) return row.Seconds;
    return TrainingTimes.empty() ? 0 : TrainingTimes.back().Seconds;
}

}  // namespace tables
