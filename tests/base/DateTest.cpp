#include "base/Date.h"

#include <gtest/gtest.h>
#include <cstdlib>

namespace base {

TEST(Date, CalendarAndMomentBothWays) {
    const struct {
        Moment moment;
        Date date;
    } cases[] = {{0, {}},
                 {-1, {1969, 12, 31, 23, 59, 59, 999}},
                 {951782400000, {2000, 2, 29}},
                 {1772388005007, {2026, 3, 1, 18, 0, 5, 7}}};
    for (const auto& [moment, date] : cases) {
        EXPECT_EQ(UtcDate(moment), date);
        EXPECT_EQ(FromUtc(date), moment);
    }
    EXPECT_EQ(UtcDate(FromUtc({2025, 14, 0, 25})), (Date{2026, 2, 1, 1}));
}

TEST(Date, LocalTimeFollowsTheZoneWithItsSummer) {
    const char* zone = std::getenv("TZ");
    const std::string former = zone ? zone : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const Moment winter = FromUtc({2026, 1, 15, 23, 30}), summer = FromUtc({2026, 7, 15, 12});
    EXPECT_EQ(LocalDate(winter), (Date{2026, 1, 16, 0, 30}));
    EXPECT_EQ(LocalDate(summer), (Date{2026, 7, 15, 14}));
    EXPECT_EQ(FromLocal({2026, 7, 15, 14}), summer);
    zone ? setenv("TZ", former.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(Date, WrittenByPatternAndRead) {
    const Date date{2026, 3, 1, 18, 5, 9, 40};
    EXPECT_EQ(FormatDate(date, "dd.MM.yy HH:mm"), "01.03.26 18:05");
    EXPECT_EQ(FormatDate(date, "d MMMM yyyy,\nh:mm:ss.fff MMM"), "1 March 2026,\n6:05:09.040 Mar");

    for (const char* text : {"2026-03-01T18:05:09.04Z", "2026-03-01 18:05:09.040", "03/01/2026 18:05:09.04"})
        EXPECT_EQ(ReadDate(text), date) << text;
    EXPECT_EQ(ReadDate("2026-03-01"), (Date{2026, 3, 1}));
    for (const char* bad : {"", "2026-02-30", "2026-3", "1.3.2026", "2026-03-01 25:00", "2026-03-01 18:05x", "0-1-1"})
        EXPECT_FALSE(ReadDate(bad)) << bad;

    const struct {
        const char* text;
        std::optional<int64_t> span;
    } spans[] = {{"18:30", 66600000},
                 {"-0:00:01.5", -1500},
                 {"2.01:00", 176400000},
                 {"3", 259200000},
                 {"24:00", {}},
                 {"1:60", {}},
                 {"", {}},
                 {"a", {}},
                 {"1:", {}}};
    for (const auto& [text, span] : spans) EXPECT_EQ(ReadTimeSpan(text), span) << text;
}

}  // namespace base
