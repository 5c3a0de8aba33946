/*
 * Loads the real tables from the content folder, checks that they raise no problems, then compares
 * the boosters each cup pays in league 1 with what its tickets are worth.
 */
#include "base/Content.h"
#include "base/Log.h"
#include "tables/Parameters.h"

#include <gmock/gmock.h>

using namespace tables;
using testing::IsEmpty;

TEST(TablesContent, LoadsWithoutAProblem) {
    // Problems are collected in the Parameters object, so the log is muted while loading and
    // restored before the check.
    const auto sink = base::SetLogSink([](auto, auto) {});
    const Parameters all(TablesIn(base::ContentPath("tables")));
    base::SetLogSink(sink);
    EXPECT_THAT(all.problems, IsEmpty());
}

// Or boosters would come from nothing: even for a cup that is won in the happy hour.
TEST(TablesContent, NoCupPaysForItsOwnTickets) {
    constexpr int LEAGUE = 1;
    const Parameters all(TablesIn(base::ContentPath("tables")));
    const auto& options = all.PvPTournamentParameters.Options;
    for (const auto& cup : options.StagesTemplates) {
        float boosters = 0;
        for (const auto& round : cup.Rounds)
            for (const auto& row : round.RewardsWithMultiplier(options.HappyTimeCoef))
                if (row.League == LEAGUE && row.ResourceType() == vamra::BOOSTERS) boosters += row.Amount;
        // Without this, a cup whose booster rows were not found would pass with a sum of 0.
        EXPECT_GT(boosters, 0) << cup.Id;
        EXPECT_LT(boosters, all.ResourcePrices.GetCountBooster(vamra::TICKET, cup.EntryPrice, LEAGUE)) << cup.Id;
    }
}
