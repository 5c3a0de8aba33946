#pragma once

#include "tables/Championship.h"

namespace tables {

struct DailyLoginTierParams {
    int Tier = 0;
    std::vector<BaseRewardsParams> BaseRewards;
    std::vector<DayResourcesParameter> DaysRewardsCoefs;  // A multiplier of the league's amount, or a pack's id.

    int64_t GetAmountForDay(const DayResourcesParameter& day, int league) const;
    ResourcesParameter GetRewardByDay(int day, int league) const;  // Without a type when there is no such day.

    // All days together: one row for each resource, and one for each kind of pack with their count.
    std::vector<ResourcesParameter> RewardsSum(int league) const;

    void Describe(auto& d) { d("Tier", Tier)("BaseRewards", BaseRewards)("DaysRewardsCoefs", DaysRewardsCoefs); }
};

struct DailyLoginTypeParams {
    vamra::DailyRewardType Type = vamra::UNKNOWN_DAILY_REWARD;
    std::vector<DailyLoginTierParams> Tiers;

    const DailyLoginTierParams* GetTierParams(int tier) const;

    void Describe(auto& d) { d("Type", Type)("Tiers", Tiers); }
};

struct DailyLoginParams {
    std::vector<DailyLoginTypeParams> Items;

    const DailyLoginTypeParams* GetItemParams(vamra::DailyRewardType type) const;

    void Describe(auto& d) { d("Items", Items); }
};

struct SubscriptionTierParam {
    int Tier = 0, InAppPackId = 0;

    void Describe(auto& d) { d("Tier", Tier)("InAppPackId", InAppPackId); }
};
struct SubscriptionGroupParam {
    std::string Id;
    std::vector<SubscriptionTierParam> Subscriptions;

    int GetTier(int inAppPackId) const;  // -1 when the group has no such product.

    void Describe(auto& d) { d("Id", Id)("Subscriptions", Subscriptions); }
};
struct SubscriptionParams {
    std::vector<SubscriptionGroupParam> SubscriptionGroups;

    const SubscriptionGroupParam* GetSubscriptionGroup(std::string_view groupId) const;

    void Describe(auto& d) { d("SubscriptionGroups", SubscriptionGroups); }
};

}  // namespace tables
