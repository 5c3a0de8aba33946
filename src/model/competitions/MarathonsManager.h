#pragma once

#include "base/Weak.h"
#include "model/competitions/Marathon.h"

#include <vector>

namespace client {

// The marathons that the login told of, until each is over. A window may keep one beyond that.
class MarathonsManager : public Target {
public:
    using List = std::vector<std::shared_ptr<Marathon>>;

    void InitFromProfile(const std::shared_ptr<vamra::MarathonsInfo>& info);

    const List& Marathons() const { return _marathons; }
    List CurrentActiveMarathons() const;
    std::shared_ptr<Marathon> Find(int eventId) const;

    // Of those that have begun, the one that ends first. None until the manager's level has opened the marathons.
    const std::shared_ptr<Marathon>& BannerMarathon() const { return _currentMarathon; }
    void UpdateCurrentMarathon();

    void CollectReward(const std::shared_ptr<Marathon>& marathon);

private:
    void OnManagerLevelChange();
    void OnTimer();
    void OnProgressUpdate(const vamra::MarathonUpdatesList& updates);
    void OnCollectReward(const vamra::ScoreStepRewards& rewards);
    void ForgetSeenMarks();

    List _marathons;
    std::shared_ptr<Marathon> _currentMarathon, _nextMarathon, _collectRewardMarathon;
};

}  // namespace client
