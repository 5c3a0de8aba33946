/*
 * Turns the score of two clubs into the result for one profile; a profile in neither club gets a
 * logged error and a draw.
 */
#include "model/MatchResults.h"

#include "base/Log.h"

namespace client {

PlayerMatchResult GetMatchResults(const vamra::MatchResult& result, int64_t profileId) {
    const auto &first = result.team_1_score(), &second = result.team_2_score();
    const bool isFirst = first.profile_id() == profileId;
    if (!isFirst && second.profile_id() != profileId) {
        Log(LogLevel::Error, "GetMatchResults error");
        return PlayerMatchResult::Draw;
    }
    // A 1:3 for the second club: (1 - 3) * -1 = 2, a victory.
    const int lead = (first.score() - second.score()) * (isFirst ? 1 : -1);
    return lead > 0 ? PlayerMatchResult::Victory : lead < 0 ? PlayerMatchResult::Defeat : PlayerMatchResult::Draw;
}

}  // namespace client
