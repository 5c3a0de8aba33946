/*
 * Checks that a result is judged from the side of the profile asked about: 0:0 is a draw, while
 * 0:3 is club 1's defeat and club 2's victory.
 */
#include "model/MatchResults.h"

#include <champ.pb.h>
#include <gtest/gtest.h>

namespace client {

TEST(MatchResults, AreThoseOfOneClub) {
    vamra::MatchResult result;
    result.mutable_team_1_score()->set_profile_id(1);
    result.mutable_team_2_score()->set_profile_id(2);
    EXPECT_EQ(GetMatchResults(result, 1), PlayerMatchResult::Draw);
    result.mutable_team_2_score()->set_score(3);
    EXPECT_EQ(GetMatchResults(result, 1), PlayerMatchResult::Defeat);
    EXPECT_EQ(GetMatchResults(result, 2), PlayerMatchResult::Victory);
}

}  // namespace client
