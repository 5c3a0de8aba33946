#pragma once

#include "base/Weak.h"
#include "model/MatchResults.h"
#include "model/competitions/Top100Players.h"

namespace client {

// The four leaderboards: by rating and by best eleven, of the world and of the user's country. Whoever shows one asks
// for new lists when it is due.
class Top100Manager : public Target {
public:
    Top100Manager();

    void UpdateLeaderBoards();  // Nothing while the last request is unanswered.
    const Top100Players& GetTop100Players(Top100PlayerRatingType type, Top100RatingLocation location) const;
    const Top100Players& GetGlobalByElo() const { return _eloGlobal; }

    void OnLeagueMatchPlayed(PlayerMatchResult result);
    void ClientInterpolation();
    void ResetTime();  // All boards are due.

private:
    void OnUpdateLeaderBoards(const vamra::PlayerLeaderboards& boards);

    Top100Players _eloGlobal{Top100PlayerRatingType::Elo}, _eloLocal{Top100PlayerRatingType::Elo};
    Top100Players _best11Global{Top100PlayerRatingType::Best11}, _best11Local{Top100PlayerRatingType::Best11};
    bool _isRequestInProgress = false, _hasBoards = false;
    PlayerMatchResult _lastMatchResult = PlayerMatchResult::Draw;
};

}  // namespace client
