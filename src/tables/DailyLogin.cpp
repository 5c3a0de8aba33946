/*
 * Works out daily login rewards and finds the rows they and the subscriptions hang on. A day's row
 * holds a factor, which is multiplied by what the league's base row pays in the same resource; a
 * pack's row holds an id instead, which passes through unscaled. The reward of one day and the sum
 * of all days share this calculation, so they agree.
 */
#include "tables/DailyLogin.h"

#include "tables/Rows.h"

#include <cmath>

namespace tables {

// The factor stays 1 for a pack, an unknown league or a resource without a base amount, so
// `day.Amount` itself is then the result. Otherwise fractions round up: a base of 10 times 0.25 is
// 2.5 and gives 3.
int64_t DailyLoginTierParams::GetAmountForDay(const DayResourcesParameter& day, int league) const {
    float factor = 1;
    if (day.IsResourceType())
        if (const auto* base = FindRow(BaseRewards, &BaseRewardsParams::League, league))
            if (const auto* amount = base->GetResourcesByType(day.ResourceType())) factor = amount->Amount;
    return static_cast<int64_t>(std::ceil(factor * day.Amount));
}

ResourcesParameter DailyLoginTierParams::GetRewardByDay(int day, int league) const {
    ResourcesParameter reward;
    if (const auto* row = FindRow(DaysRewardsCoefs, &DayResourcesParameter::Day, day)) {
        reward.Type = row->Type;
        reward.Amount = GetAmountForDay(*row, league);
    }
    return reward;
}

std::vector<ResourcesParameter> DailyLoginTierParams::RewardsSum(int league) const {
    std::vector<ResourcesParameter> sum;
    for (const auto& day : DaysRewardsCoefs) {
        const bool pack = !day.IsResourceType();
        // Each day is rounded before it is added, as it is when paid singly: two days of 2.5 make
        // 6, not 5.
        const int64_t amount = GetAmountForDay(day, league);
        // Resources merge by type alone. Packs must also match in `Amount`, because that is their
        // id, and adding ids would name another pack.
        const auto same = std::find_if(sum.begin(), sum.end(), [&](const ResourcesParameter& row) {
            return row.Type == day.Type && (!pack || row.Amount == amount);
        });
        if (same == sum.end()) {
            sum.emplace_back().Type = day.Type;
            sum.back().Amount = amount;
        } else if (pack)
            ++same->PackAmount;
        else
            same->Amount += amount;
    }
    return sum;
}

const DailyLoginTierParams* DailyLoginTypeParams::GetTierParams(int tier) const {
    return FindRow(Tiers, &DailyLoginTierParams::Tier, tier);
}

const DailyLoginTypeParams* DailyLoginParams::GetItemParams(vamra::DailyRewardType type) const {
    return FindRow(Items, &DailyLoginTypeParams::Type, type);
}

int SubscriptionGroupParam::GetTier(int inAppPackId) const {
    const auto* row = FindRow(Subscriptions, &SubscriptionTierParam::InAppPackId, inAppPackId);
    return row ? row->Tier : -1;
}

const SubscriptionGroupParam* SubscriptionParams::GetSubscriptionGroup(std::string_view groupId) const {
    return FindRow(SubscriptionGroups, &SubscriptionGroupParam::Id, groupId);
}

}  // namespace tables
