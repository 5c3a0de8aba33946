#pragma once

#include "protocol/Fwd.h"

#include <cstdint>
#include <memory>

namespace tables {
struct MarathonParam;
struct MarathonThresholdParam;
}  // namespace tables

namespace client {

// Some days in which what the user does earns points towards a row of rewards.
class Marathon {
public:
    // The row must have a threshold.
    Marathon(std::shared_ptr<vamra::MarathonData> data, const tables::MarathonParam& params);

    const tables::MarathonParam& Params() const { return _params; }
    int EventID() const;  // This run of it.
    int ID() const;       // Its kind.

    int Score() const;
    void SetScore(int score);
    int ClaimedRewardScore() const;  // The rewards up to this score are taken.
    void SetClaimedRewardScore(int score);

    int64_t ServerStartTime() const;
    int64_t ServerFinishTime() const;
    int64_t StartTimeLeft() const;  // Seconds.
    int64_t FinishTimeLeft() const;

    bool Rewarded() const;  // All rewards are taken.
    const tables::MarathonThresholdParam* NextReward() const;
    bool HasReward() const;
    int ClaimedRewardCount() const;

private:
    std::shared_ptr<vamra::MarathonData> _data;
    const tables::MarathonParam& _params;
};

}  // namespace client
