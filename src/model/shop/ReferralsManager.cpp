/*
 * Holds the player's referral record and keeps it in step with the server. InitFromProfile swaps
 * in the profile's record and registers the handlers; after that the requests only send, and the
 * answers write the new count, the used code or the collected step into the record. The getters
 * and the reward checks read that same record, so they change only when an answer has come.
 */
#include "model/shop/ReferralsManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

namespace client {

// An empty record lets the getters work before the profile has arrived, as they dereference it
// unchecked.
ReferralsManager::ReferralsManager() : _info(std::make_shared<vamra::ReferralInfo>()) {}

void ReferralsManager::InitFromProfile(std::shared_ptr<vamra::ReferralInfo> referralInfo) {
    _info = std::move(referralInfo);

    using Self = ReferralsManager;
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // Without this, a second profile load would register each handler twice.
    server.Remove(this);
    server.Add(ServerCmd::ReferralProgressChanged, this, &Self::OnProgressUpdate, HIGH);
    server.Add(ServerCmd::ReferralActivate, this, &Self::OnSendCode, HIGH, &Self::OnSendCodeError);
    server.Add(ServerCmd::ReferralCollectReward, this, &Self::OnCollectReward, HIGH);
}

const std::string& ReferralsManager::ReferralCode() const { return _info->referral_code(); }
int ReferralsManager::ReferralCount() const { return _info->referral_count(); }
int ReferralsManager::ReferralCountCollected() const { return _info->referral_count_collected(); }
bool ReferralsManager::CodeUsed() const { return _info->code_used(); }

const tables::StepResourcesParameter* ReferralsManager::NextReward() const {
    // The first step above the collected one wins, so the table must list its steps in ascending
    // order. With steps 1, 3 and 5 and 3 collected, the result is 5; HasReward then needs a count
    // of at least 5.
    for (const tables::StepResourcesParameter& reward : Game::Parameters().GlobalParams.Referral.Rewards)
        if (reward.Step > ReferralCountCollected()) return &reward;
    return nullptr;
}

bool ReferralsManager::HasReward() const { return NextReward() && ReferralCount() >= NextReward()->Step; }

bool ReferralsManager::CollectReward() { return Game::ServerEventSystem().Request(ServerCmd::ReferralCollectReward); }

bool ReferralsManager::SendCode(const std::string& referralCode) {
    return Game::ServerEventSystem().Request(ServerCmd::ReferralActivate, protocol::Text(referralCode));
}

void ReferralsManager::OnProgressUpdate(const google::protobuf::Int32Value& count) {
    _info->set_referral_count(count.value());
}

void ReferralsManager::OnSendCode() { _info->set_code_used(true); }

void ReferralsManager::OnCollectReward(const vamra::ScoreStepRewards& answer) {
    // This moves NextReward on to the following step.
    _info->set_referral_count_collected(answer.last_claimed_reward_score());
    for (const vamra::ShopPack& pack : answer.packs()) Game::State().Team().AddFootballersOf(pack);
}

}  // namespace client
