#pragma once

#include "base/Weak.h"
#include "protocol/Fwd.h"
#include "tables/Rewards.h"

#include <memory>

namespace client {

// The player's code for friends, and the ladder of rewards for those who joined with it.
class ReferralsManager : public Target {
public:
    ReferralsManager();
    void InitFromProfile(std::shared_ptr<vamra::ReferralInfo> referralInfo);

    const std::string& ReferralCode() const;
    int ReferralCount() const;
    int ReferralCountCollected() const;
    bool CodeUsed() const;  // The player has entered a friend's.

    const tables::StepResourcesParameter* NextReward() const;  // nullptr when all are collected.
    bool HasReward() const;

    // False when nothing was sent. A refused code doesn't restart the game: what to say is up to whoever asked.
    bool CollectReward();
    bool SendCode(const std::string& referralCode);

private:
    void OnProgressUpdate(const google::protobuf::Int32Value& count);
    void OnSendCode();
    void OnSendCodeError() {}
    void OnCollectReward(const vamra::ScoreStepRewards& answer);

    std::shared_ptr<vamra::ReferralInfo> _info;
};

}  // namespace client
