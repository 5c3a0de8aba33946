/*
 * Plays two clients against one server in the same process, to follow a friend's code from its
 * refusals to both rewards.
 */
#include "protocol/Values.h"
#include "tests/server/Player.h"

TEST_F(GameTest, AFriendsCodePaysHimOnceAndCountsForItsOwner) {
    Player owner(*game), guest(*game);
    const std::string code = owner.Profile().detailed_profile().referral_indo().referral_code();
    const std::string own = guest.Profile().detailed_profile().referral_indo().referral_code();
    // Refused are his own code, an empty one, and one with a letter too many.
    for (const std::string& wrong : {own, std::string(), code + "X"}) {
        guest.Ask("referral_activate", protocol::Text(wrong));
        EXPECT_EQ(guest.code, vamra::REFERRER_NOT_FOUND);
    }
    EXPECT_EQ(guest.Ask<vamra::ResourceUpdate>("referral_activate", protocol::Text(" " + code)).delta(), 50);
    guest.Ask("referral_activate", protocol::Text(code));
    EXPECT_EQ(guest.code, common::INVALID_REQUEST);

    game->PassTime();
    // Read before the owner's next Ask, which clears the replies.
    EXPECT_EQ(owner.Last<server::Int32Value>("referral_progress_changed").value(), 1);
    EXPECT_EQ(owner.Ask<vamra::ScoreStepRewards>("referral_collect_reward").last_claimed_reward_score(), 1);
}
