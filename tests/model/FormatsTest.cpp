#include "model/Formats.h"

#include "app/GlobalTimer.h"
#include "tests/app/TestGame.h"

namespace client {
namespace {

std::string Written(const LocalizedText& text) {
    std::string written = text.Key;
    for (const FormatValue& value : text.Values) written += " " + value.Text();
    return written;
}

}  // namespace

TEST(Formats, TellDurationsInTwoUnits) {
    struct Case {
        int64_t seconds;
        const char *text, *withZero;
    };
    const Case cases[] = {
        {0, "time_Sec 0", "time_Sec 0"},
        {45, "time_Sec 45", "time_Sec 45"},
        {90, "time_Sec_Min 30 1", "time_Sec_Min 30 1"},
        {120, "time_Min 2", "time_Sec_Min 0 2"},
        {3725, "time_Min_H 2 1", "time_Min_H 2 1"},
        {90'000, "time_H_D 1 1", "time_H_D 1 1"},
        {200'000, "time_H_D 7 2", "time_H_D 7 2"},
        {864'000, "time_D 10", "time_H_D 0 10"},
    };
    for (const auto& [seconds, text, withZero] : cases) {
        EXPECT_EQ(Written(FormatTime(seconds)), text) << seconds;
        EXPECT_EQ(Written(FormatTime(seconds, true)), withZero) << seconds;
    }
    EXPECT_EQ(ToTimeFormat(90'061), "01:01:01");
    EXPECT_EQ(ToTimeFormat(90'061, true), "01:01:01:01");
}

TEST(Formats, CutAmounts) {
    struct Case {
        int64_t number;
        const char* text;
    };
    const Case cases[] = {
        {-50'000, "-50000"},         {9'999, "9999"},          {10'000, "10K"},           {12'399, "12.3K"},
        {999'999, "999K"},           {1'230'000, "1.23M"},     {1'999'999, "1.99M"},      {12'300'000, "12.3M"},
        {999'999'999, "999M"},       {2'290'000'000, "2.29G"}, {45'600'000'000, "45.6G"}, {999'999'999'999, "999G"},
        {5'000'000'000'000, "999G"},
    };
    for (const auto& [number, text] : cases) EXPECT_EQ(ToStringNumber(number), text) << number;
    EXPECT_EQ(NumberWithSpaces(1'234'567), "1\u00A0234\u00A0567");
    EXPECT_EQ(NumberWithSpaces(123), "123");
}

TEST(Formats, TellTheMinuteOfAMatch) {
    using enum engine::TimeNumber;
    EXPECT_EQ(FormatEventTime(61, SECOND_TIME), "2`");
    EXPECT_EQ(FormatEventTime(2640, FIRST_TIME), "44`");
    EXPECT_EQ(FormatEventTime(2710, FIRST_TIME), "45`");
    EXPECT_EQ(FormatEventTime(2830, FIRST_TIME), "45`+2`");
    EXPECT_EQ(FormatEventTime(7200, EXTRA_TIME), "120`");
}

TEST(Formats, CountByTheServersTime) {
    TestGame test;
    Game::Timer().SetServerTime(1'000'000);
    test.Run(1.5);
    EXPECT_EQ(GetTovikTime(), 1001);
    EXPECT_EQ(GetTimeToServerEndTime(1'006'000), 6);
    EXPECT_LT(GetTimeToServerEndTime(0), 0);
}

}  // namespace client
