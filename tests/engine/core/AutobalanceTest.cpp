/*
 * Pins how the chances of a time follow from the teams' powers and how one of several generated
 * versions is picked to suit a drawn outcome. The helpers build bare records that carry nothing
 * but a score, so the choice depends on scores, powers, the cut-off flag and the outcome number
 * alone.
 */
#include "engine/core/Autobalance.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::shared_ptr<TimeRecord> version(int home, int guest) {
    auto record = std::make_shared<TimeRecord>(GenerationParameters{}, nullptr);
    record->Stats.Scores = {home, guest};
    return record;
}

MatchOrder orderOf(int homePower, int guestPower) {
    Order home(TeamType::HOME), guest(TeamType::GUEST);
    home.BestEleven = homePower;
    guest.BestEleven = guestPower;
    return {home, guest, 1, false, MatchType::REGULAR};
}

Scores chosen(const std::vector<std::shared_ptr<TimeRecord>>& versions, int homePower, int guestPower, double outcome) {
    const MatchOrder order = orderOf(homePower, guestPower);
    return Autobalance::getBestTimeRecord(versions, order, outcome, {})->Stats.Scores;
}

}  // namespace

TEST(AutobalanceTest, OutcomesFollowThePowers) {
    const auto equal = Autobalance::getOutcomeProbabilities(300, 300, TimeNumber::FIRST_TIME);
    EXPECT_NEAR(equal.winProbability, 1.0 / 3, 1e-9);
    EXPECT_NEAR(equal.drawProbability, 1.0 / 3, 1e-9);

    // 17 points of advantage make a win three times as likely as a loss: 0.5234 against 0.1745,
    // with about 0.302 left for the draw.
    const auto stronger = Autobalance::getOutcomeProbabilities(317, 300, TimeNumber::FIRST_TIME);
    const auto weaker = Autobalance::getOutcomeProbabilities(300, 317, TimeNumber::FIRST_TIME);
    EXPECT_NEAR(stronger.winProbability, 0.5234, 1e-4);
    EXPECT_NEAR(stronger.loseProbability, 0.1745, 1e-4);
    EXPECT_NEAR(weaker.loseProbability, stronger.winProbability, 1e-9);

    EXPECT_EQ(Autobalance::getOutcomeProbabilities(300, 290, TimeNumber::PENALTY_SHOOTOUT).drawProbability, 0);
}

TEST(AutobalanceTest, PassesOverACutOffVersionWhileThereIsAnother) {
    const auto cutOff = version(1, 0);
    cutOff->IsCutOff = true;
    EXPECT_EQ(chosen({cutOff, version(0, 1)}, 300, 300, 0), (Scores{0, 1}));
    EXPECT_EQ(chosen({cutOff}, 300, 300, 0), (Scores{1, 0}));
}

TEST(AutobalanceTest, ChoosesAVersionThatFitsTheOutcome) {
    const auto draws = std::vector{version(0, 0), version(1, 1), version(0, 0), version(0, 0), version(2, 2)};
    EXPECT_EQ(chosen(draws, 300, 300, 0.5), (Scores{0, 0}));
    // An outcome of 0 asks for a home win, yet a list of draws has none, so a draw has to come
    // back rather than nothing.
    EXPECT_EQ(chosen(draws, 300, 300, 0), (Scores{0, 0})) << "nobody won, whatever was drawn";

    const auto mixed = std::vector{version(4, 1), version(2, 0), version(1, 0), version(0, 3), version(1, 1)};
    EXPECT_EQ(chosen(mixed, 300, 300, 0.01), (Scores{2, 0})) << "the first with few goals";
    // Only the guest's power changes here: against 341 the same home win is an upset, so 1:0
    // replaces 2:0.
    EXPECT_EQ(chosen(mixed, 300, 341, 0.01), (Scores{1, 0})) << "a surprise has the fewest";
    EXPECT_EQ(chosen(mixed, 300, 300, 0.7), (Scores{0, 3}));
    EXPECT_EQ(chosen(mixed, 300, 300, 0.99), (Scores{1, 1}));
}
