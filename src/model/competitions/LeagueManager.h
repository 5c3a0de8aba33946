#pragma once

#include "base/Date.h"
#include "base/Weak.h"
#include "protocol/Fwd.h"

#include <cstdint>
#include <limits>
#include <memory>

namespace tables {
struct League;
}

namespace client {

// Where the user stands in the PvP league and its season. The league is the server's word: it tells it at the login and
// with the end of a match.
class LeagueManager : public Target {
public:
    void InitFrom(const vamra::Profile& profile);

    int CurrentLeague() const;  // 0 is the tutorial's. Like the rating it lies in the profile.
    void SetCurrentLeague(int league);
    int CurrentElo() const;
    void SetCurrentElo(int elo);
    const tables::League* NextLeagueParam() const;  // None in the last league.

    bool IsInActiveSeason() const { return _seasonId == _lastPlayedSeasonId; }  // He has played in this season.
    void OnLeagueMatchPlayed() { _lastPlayedSeasonId = _seasonId; }
    int64_t SeasonTimeLeft() const;  // Seconds.
    Moment SeasonEndDate() const;    // By the device's clock.

    bool SeasonRewardWaiting() const { return _positionForReward > 0; }
    int64_t RatingPositionInSeason() const;  // The place whose reward waits, else the one that he holds now.
    void OnCollectSeasonReward();

private:
    void PvpSeasonFinish(const vamra::PvpSeason& season);
    void OnKickersAged(const std::shared_ptr<vamra::UpdatedKickers>& aged);
    void DebugMessage(const vamra::DebugResourcesResponse& answer);
    void RewardCollected(const vamra::PvpSeasonReward& reward);

    int64_t _seasonEndDate = std::numeric_limits<int64_t>::max();
    int64_t _seasonId = -1, _lastPlayedSeasonId = -1;
    int64_t _positionForReward = -1;
};

}  // namespace client
