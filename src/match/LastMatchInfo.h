#pragma once

#include "model/MatchResults.h"
#include "model/MatchType.h"

#include <memory>

namespace client {

class OpponentTeam;

enum class MatchResultType { Standard, TechWin, TechLoss };

// What the result windows tell of the current or the last match.
struct LastMatchInfo {
    MatchType Type = MatchType::None;
    int MatchStateID = 0, MatchStateStage = 0, MatchStateTier = 0;  // Where in its competition, when it began.
    std::shared_ptr<vamra::MatchFinish> Rewards;                    // None until the server has finished it.
    std::shared_ptr<const vamra::SponsorPack> SponsorPack;          // Won in it.
    std::shared_ptr<OpponentTeam> Opponent;
    PlayerMatchResult Result = PlayerMatchResult::Victory;
    MatchResultType ResultType = MatchResultType::Standard;
};

}  // namespace client
