#include "tables/Championship.h"

#include "tables/Rows.h"

#include <cmath>

namespace tables {

std::string BaseDivisionsParams::DivisionNumberString() const {
    return DivisionNum >= 1 && DivisionNum <= 3 ? std::string(static_cast<size_t>(DivisionNum), 'I')
                                                : std::to_string(DivisionNum);
}

const ResourcesFloatParameter* BaseRewardsParams::GetResourcesByType(vamra::ResourceType type) const {
    return FindRow(Rewards, &RewardRow::ResourceType, type);
}

const BaseRewardsParams* DivisionsParams::GetBaseRewards(int league) const {
    return FindRow(BaseRewards, &BaseRewardsParams::League, league);
}

std::vector<std::vector<ResourcesParameter>> DivisionsParams::GetSortedRewards(int league) const {
    constexpr float ROUNDING_NOISE = .02f;  // 50 x 0.6 is a hair above 30.
    const BaseRewardsParams* base = GetBaseRewards(league);
    std::vector<std::vector<ResourcesParameter>> places;
    for (const RewardsCoefsParams& row : RewardsCoefs) {
        auto& rewards = places.emplace_back();
        for (const auto& coefficient : row.Rewards) {
            const auto* amount = base ? base->GetResourcesByType(coefficient.ResourceType()) : nullptr;
            if (amount)
                rewards.emplace_back(
                    coefficient.ResourceType(),
                    static_cast<int64_t>(std::ceil(amount->Amount * coefficient.Amount - ROUNDING_NOISE)));
        }
    }
    return places;
}

void DivisionsParams::AfterReading() {
    std::stable_sort(RewardsCoefs.begin(), RewardsCoefs.end(),
                     [](const auto& a, const auto& b) { return a.Place < b.Place; });
}

const DivisionsParams* ChampionshipParameters::GetDivision(int id) const {
    return FindRow(Divisions, &DivisionsParams::DivisionID, id);
}

const ConditionResourcesParam* CLDivisionParams::PrizeByRound(int round) const {
    return FindRow(Rounds, &ConditionResourcesParam::Round, round);
}

const CLDivisionParams* ChampionsLeagueParameters::GetDivision(int id) const {
    return FindRow(Divisions, &CLDivisionParams::DivisionID, id);
}

}  // namespace tables
