#include "model/competitions/Marathon.h"

#include "model/Formats.h"
#include "tables/Leagues.h"
#include "tables/Rows.h"

#include <marathon.pb.h>

namespace client {

Marathon::Marathon(std::shared_ptr<vamra::MarathonData> data, const tables::MarathonParam& params)
    : _data(std::move(data)), _params(params) {}

int Marathon::EventID() const { return _data->event_id(); }
int Marathon::ID() const { return _data->marathon_id(); }
int Marathon::Score() const { return _data->score(); }
void Marathon::SetScore(int score) { _data->set_score(score); }
int Marathon::ClaimedRewardScore() const { return _data->last_claimed_reward_score(); }
void Marathon::SetClaimedRewardScore(int score) { _data->set_last_claimed_reward_score(score); }

int64_t Marathon::ServerStartTime() const { return _data->start_time(); }
int64_t Marathon::ServerFinishTime() const { return _data->stop_time(); }
int64_t Marathon::StartTimeLeft() const { return GetTimeToServerEndTime(ServerStartTime()); }
int64_t Marathon::FinishTimeLeft() const { return GetTimeToServerEndTime(ServerFinishTime()); }

bool Marathon::Rewarded() const { return ClaimedRewardScore() == _params.Thresholds.back().Score; }

const tables::MarathonThresholdParam* Marathon::NextReward() const {
    for (const auto& threshold : _params.Thresholds)
        if (threshold.Score > ClaimedRewardScore()) return &threshold;
    return nullptr;
}

bool Marathon::HasReward() const { return NextReward() && Score() >= NextReward()->Score; }

int Marathon::ClaimedRewardCount() const {
    const auto* last =
        tables::FindRow(_params.Thresholds, &tables::MarathonThresholdParam::Score, ClaimedRewardScore());
    return last ? static_cast<int>(last - _params.Thresholds.data()) + 1 : 0;
}

}  // namespace client
