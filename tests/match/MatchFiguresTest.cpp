/*
 * Checks figures shown around a match: the chances of its outcomes, rounded percentages and the
 * name under which a replay is shared.
 */
#include "match/replays/ReplayController.h"
#include "match/replays/ReplayUpload.h"
#include "matchui/overlay/WinChances.h"
#include "matchui/statistics/StatisticTabs.h"

#include <gmock/gmock.h>

namespace client {

TEST(MatchFigures, ChancesAddUpAndAreNeverCertain) {
    using enum engine::TimeNumber;
    using enum WinChances::Draws;
    // Shared splits the draw between both sides: 53 + 15 = 68 and 17 + 15 = 32. A shoot-out cannot
    // be drawn, yet 1 is shown for it, and every row adds up to 100.
    const struct {
        int home;
        engine::TimeNumber time;
        WinChances::Draws draws;
        std::array<int, 3> shown;
    } cases[] = {
        {100, FIRST_TIME, Shown, {34, 33, 33}},      {117, FIRST_TIME, Shown, {53, 30, 17}},
        {117, FIRST_TIME, Shared, {68, 0, 32}},      {200, FIRST_TIME, Shown, {91, 8, 1}},
        {100, PENALTY_SHOOTOUT, Shown, {49, 1, 50}},
    };
    for (const auto& [home, time, draws, shown] : cases) {
        const WinChances chances(engine::Autobalance::getOutcomeProbabilities(home, 100, time), draws);
        EXPECT_EQ((std::array{chances.win, chances.draw, chances.lose}), shown) << home;
    }
}

TEST(MatchFigures, PerCentsRoundHalvesToEven) {
    // 62.5 goes down to 62 and 63.5 up to 64; nothing out of nothing gives 0.
    EXPECT_THAT((std::array{Percent(7, 9), Percent(5, 8), Percent(127, 200), Percent(0, 0)}),
                testing::ElementsAre(78, 62, 64, 0));
}

TEST(ReplayUpload, TheFileIsNamedByTheServersTimeOrElseTheDevices) {
    ReplayInfo info;
    info.Date = "05.03.24";
    info.Time = "15:07";
    info.Server = "B";
    info.Platform = "Android";
    info.UserId = "123456";
    info.GeneratorVersion = 18;
    EXPECT_EQ(ReplayFileNameForShare(info), "24-03-05/B_Android_G18_123456_15-07-00.replay");
    // The low bits count 100-nanosecond ticks and bit 62 is a flag outside the time. The ticks
    // fall on 14:07:09, which replaces the device's 15:07.
    info.ServerTime = 638'452'444'290'000'000 | int64_t{1} << 62;
    EXPECT_EQ(ReplayFileNameForShare(info), "24-03-05/B_Android_G18_123456_14-07-09.replay");
}

}  // namespace client
