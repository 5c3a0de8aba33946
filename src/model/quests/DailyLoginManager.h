#pragma once

#include "base/Date.h"
#include "base/Weak.h"
#include "protocol/Fwd.h"

#include <enum.pb.h>
#include <map>
#include <optional>

namespace client {

// The two calendars of daily rewards, and the subscription on which the second depends. When a reward that the player
// waited for comes due, DailyRewardAvailable is raised once.
class DailyLoginManager : public Target {
public:
    void InitFromProfile(const vamra::Quests& quests);

    int CurrentIndex(vamra::DailyRewardType rt) const { return InfoOf(rt).index; }  // The next day, from 0.
    int64_t TimeToNextReward(vamra::DailyRewardType rt) const;                      // Seconds.
    bool HasReward(vamra::DailyRewardType rt) const { return TimeToNextReward(rt) <= 0; }
    bool HasAnyReward() const;                    // That of the subscription counts only while there is one.
    bool ClaimReward(vamra::DailyRewardType rt);  // False when nothing was sent.

    int64_t SubscriptionTimeLeft() const;  // Seconds; -1 without one.
    bool SubscriptionAvailable() const { return SubscriptionTimeLeft() > 0; }
    bool SubscriptionUnknownState() const;  // Being asked for, or ended and perhaps renewed.
    int SubscriptionTier() const { return _subscriptionTier; }

    // Asks the server; unless forced only for one that has ended. True while the answer is awaited.
    bool UpdateSubscription(bool force);

private:
    struct RewardInfo {
        int index = 0;
        Moment time = 0;
        bool announced = false;
    };
    RewardInfo InfoOf(vamra::DailyRewardType rt) const;
    void Keep(const vamra::DailyRewardShortInfo& record);
    bool IsOffered(vamra::DailyRewardType rt) const;
    void SetTimer(bool active);
    void OnTimer();
    void OnRewardClaimed(const vamra::DailyRewardResponse& answer);
    void OnUpdateSubscription(const vamra::SubscriptionsCollection& answer);

    std::map<vamra::DailyRewardType, RewardInfo> _dailyRewardsInfo;
    bool _timerActive = false;
    bool _subscriptionUpdating = false;
    std::optional<Moment> _subscriptionEnd;
    int _subscriptionTier = -1;
};

}  // namespace client
