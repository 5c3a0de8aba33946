/*
 * Answers questions of price and team strength from the shared settings. Each method reads only
 * the loaded tables and has its own answer for a league they don't cover.
 */
#include "tables/GlobalParams.h"

#include "tables/Rows.h"

#include <cmath>
#include <limits>

namespace tables {

int64_t GlobalParams::NickNameRenamePrice(int renames) const { return Entry(NickRenamePrices, renames); }

int GlobalParams::CurrentLeagueBest11Delta(int league) const {
    // The league is the index here, so it is checked before the cast to `size_t`; outside the list
    // the answer is the largest int.
    if (league < 0 || static_cast<size_t>(league) >= NeedTrainingDelta.size()) return std::numeric_limits<int>::max();
    return NeedTrainingDelta[static_cast<size_t>(league)].Best11Delta;
}

int GlobalParams::CurrentBest11DeltaOnField(int league) const {
    if (const auto* row = FindRow(NonOptimalComposition, &NonOptimalCompositionParameter::League, league))
        return row->AutoDelta;
    const auto highest = std::max_element(NonOptimalComposition.begin(), NonOptimalComposition.end(),
                                          [](const auto& a, const auto& b) { return a.League < b.League; });
    return highest == NonOptimalComposition.end() ? -1 : highest->AutoDelta;
}

int64_t GlobalParams::GetBoostCost(float seconds) const {
    // Negative time counts as 0, since a negative base with a fractional power gives NaN. With a
    // coefficient of 2 and a degree of 0.5, 240 seconds are 4 minutes and cost 2 * 2 + 1 = 5.
    const float minutes = std::max(seconds, 0.f) / 60;
    return static_cast<int64_t>(std::floor(CooldownCoeff * std::pow(minutes, CooldownDegree) + 1));
}

}  // namespace tables
