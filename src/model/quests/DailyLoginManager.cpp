/*
 * Keeps the index and time of the next reward by type, as the profile and the claim answers give
 * them, and checks the times on a timer tick. The timer runs while something is still counted
 * down. A reward found due on a tick raises one event, and its announced flag then holds it due
 * until a new record replaces it. The subscription answer sets an end time, which decides whether
 * the subscription's reward is offered.
 */
#include "model/quests/DailyLoginManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

namespace client {

namespace {
constexpr vamra::DailyRewardType TYPES[] = {vamra::DAILY_LOGIN, vamra::DAILY_SUBSCRIPTION};
}

void DailyLoginManager::InitFromProfile(const vamra::Quests& quests) {
    _dailyRewardsInfo.clear();
    for (const vamra::DailyRewardShortInfo& record : quests.daily_rewards()) Keep(record);
    // With both rewards due already the timer stays off and nothing is announced here.
    SetTimer(!std::ranges::all_of(TYPES, [this](auto type) { return HasReward(type); }));

    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // Drops the handlers of an earlier log-in before they are added again.
    server.Remove(this);
    server.Add(ServerCmd::RewardDailyLogin, this, &DailyLoginManager::OnRewardClaimed, HIGH);
    server.Add(ServerCmd::UpdateSubscriptions, this, &DailyLoginManager::OnUpdateSubscription, HIGH);
}

void DailyLoginManager::Keep(const vamra::DailyRewardShortInfo& record) {
    // The whole entry is replaced, which also sets announced back to false, so the next reward can
    // be announced in its turn.
    _dailyRewardsInfo[record.type()] = {record.next_reward_index(), record.next_reward_time()};
}

// A type without a record reads as time 0, the same value that TimeToNextReward puts in for an
// announced reward.
DailyLoginManager::RewardInfo DailyLoginManager::InfoOf(vamra::DailyRewardType rt) const {
    const auto info = _dailyRewardsInfo.find(rt);
    return info == _dailyRewardsInfo.end() ? RewardInfo() : info->second;
}

// What was announced stays due, also when the next ping sets the clock back a little.
int64_t DailyLoginManager::TimeToNextReward(vamra::DailyRewardType rt) const {
    const RewardInfo info = InfoOf(rt);
    return GetTimeToServerEndTime(info.announced ? 0 : info.time);
}

bool DailyLoginManager::IsOffered(vamra::DailyRewardType rt) const {
    return rt != vamra::DAILY_SUBSCRIPTION || SubscriptionAvailable();
}

bool DailyLoginManager::HasAnyReward() const {
    return std::ranges::any_of(TYPES, [this](auto type) { return IsOffered(type) && HasReward(type); });
}

void DailyLoginManager::SetTimer(bool active) {
    // The exchange stores the new state and yields the old one, so a repeated call neither adds
    // the tick twice nor removes it twice.
    if (active == std::exchange(_timerActive, active)) return;
    if (active)
        Game::Routiner().AddOnTimerTick(this, &DailyLoginManager::OnTimer);
    else
        Game::Routiner().RemoveOnTimerTick(this);
}

// A type not yet due keeps the timer going; one that is due raises its event only on the tick that
// first finds it so. Once both are due the timer stops, until a claim or a subscription answer
// starts it again.
void DailyLoginManager::OnTimer() {
    bool counting = false;
    for (const vamra::DailyRewardType type : TYPES) {
        if (!HasReward(type))
            counting = true;
        else if (!std::exchange(_dailyRewardsInfo[type].announced, true))
            EventManager::CallEvent(InGameEvent::DailyRewardAvailable, type);
    }
    SetTimer(counting);
}

// Sending changes nothing here: the reward stays due until OnRewardClaimed takes the next record
// from the answer.
bool DailyLoginManager::ClaimReward(vamra::DailyRewardType rt) {
    vamra::DailyRewardRequest request;
    request.set_type(rt);
    return Game::ServerEventSystem().Request(ServerCmd::RewardDailyLogin, request);
}

void DailyLoginManager::OnRewardClaimed(const vamra::DailyRewardResponse& answer) {
    Keep(answer.nextreward());
    Game::State().Team().AddFootballersOf(answer.pack());
    SetTimer(true);
}

int64_t DailyLoginManager::SubscriptionTimeLeft() const {
    return _subscriptionEnd ? GetTimeToServerEndTime(*_subscriptionEnd) : -1;
}

bool DailyLoginManager::SubscriptionUnknownState() const {
    return _subscriptionUpdating || (_subscriptionEnd && !SubscriptionAvailable());
}

// A call made while an answer is awaited returns true without a second request. If the request
// can't be sent, the flag is taken back, so that a later call may try again.
bool DailyLoginManager::UpdateSubscription(bool force) {
    if (!force && (!_subscriptionEnd || SubscriptionAvailable())) return false;
    if (std::exchange(_subscriptionUpdating, true)) return true;
    if (!Game::ServerEventSystem().Request(ServerCmd::UpdateSubscriptions)) _subscriptionUpdating = false;
    return _subscriptionUpdating;
}

// The answer replaces all that was known, and only its first subscription is read. An empty one
// leaves no end and tier -1; an unknown group leaves tier -1 but keeps the end.
void DailyLoginManager::OnUpdateSubscription(const vamra::SubscriptionsCollection& answer) {
    _subscriptionUpdating = false;
    _subscriptionEnd.reset();
    _subscriptionTier = -1;
    if (answer.subscriptions_size() > 0) {
        const vamra::Subscription& current = answer.subscriptions(0);
        _subscriptionEnd = current.end_date();
        if (const auto* group = Game::Parameters().SubscriptionParams.GetSubscriptionGroup(current.group_id()))
            _subscriptionTier = group->GetTier(current.in_app_pack_id());
    }
    // The new end may have changed what is offered, so the timer is decided afresh, leaving out a
    // subscription reward that isn't offered.
    SetTimer(std::ranges::any_of(TYPES, [this](auto type) { return IsOffered(type) && !HasReward(type); }));
}

}  // namespace client
