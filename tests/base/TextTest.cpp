#include "base/Text.h"

#include "base/Utf8.h"

#include <gtest/gtest.h>
#include <cmath>
#include <limits>

namespace base {

TEST(Text, FormatsValuesTheSameEverywhere) {
    const struct {
        std::string made, expected;
    } cases[] = {
        {Format("{0}:{1:00}", 7, 5), "7:05"},
        {Format("{1} {0} {1}", "a", "b"), "b a b"},
        {Format("{0:D2}|{0:D1}", -7), "-07|-7"},
        {Format("{0:00}", 123), "123"},
        {Format("{0:0.##} {1:0.##} {2:0.##}", 1.5, 2.0, 0.126), "1.5 2 0.13"},
        {Format("{0:#.#}|{1:#.#}", 0.0, 0.26), "|.3"},
        {Format("{0:F2} {0:F0} {1:F2}", 2.5, 1.005), "2.50 3 1.01"},
        {Format("{0:N0} {1:N2} {2:#,##0}", 1234567, -1234.5, 999), "1,234,567 -1,234.50 999"},
        {Format("{0:N0}", std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808"},
        {Format("{0:0%} {1:P1}", 0.256, 0.5), "26% 50.0 %"},
        {Format("{0:X2} {1:x}", 10, 255), "0A ff"},
        {Format("{0:F1} {1:F0}", 9.96, -0.4), "10.0 0"},
        {Format("[{0,4}|{0,-4}]", "ab"), "[  ab|ab  ]"},
        {Format("{0} {1} {2}", 0.1, 0.1f, true), "0.1 0.1 True"},
        {Format("{{0}} {0}", 1), "{0} 1"},
        // What isn't understood stays.
        {Format("{image0:92} {3} {0", 1), "{image0:92} {3} {0"},
    };
    for (const auto& [made, expected] : cases) EXPECT_EQ(made, expected);
}

TEST(Text, NumbersReadBack) {
    const struct {
        double value;
        const char* text;
    } cases[] = {{0, "0"},        {-0.0, "0"},     {100000, "100000"}, {0.1, "0.1"},
                 {1e20, "1E+20"}, {1e-7, "1E-07"}, {-12.5, "-12.5"},   {1.0 / 3, "0.3333333333333333"}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(ToText(value), text);
        EXPECT_EQ(ReadNumber(text), value);
    }
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ReadInteger(" +12 "), 12);
    for (const char* bad : {"", "1,5", "1x", "+-1", "9223372036854775808"}) EXPECT_FALSE(ReadInteger(bad)) << bad;
}

TEST(Utf8, WalksCharactersAndSurvivesBrokenBytes) {
    const std::string text = "aé€😀";
    std::string copy;
    for (size_t i = 0; i < text.size();) AppendCharacter(copy, NextCharacter(text, i));
    EXPECT_EQ(copy, text);
    EXPECT_EQ(CountCharacters(text), 4u);
    EXPECT_EQ(PreviousIndex(text, text.size()), 6u);
    EXPECT_EQ(FirstCharacters(text, 2), "aé");
    EXPECT_EQ(UpperCase("straße, élan, жук"), "STRAßE, ÉLAN, ЖУК");
    // A cut character, a stray byte, an overlong form and half of a pair.
    EXPECT_EQ(ValidUtf8("a\xE2\x82"), "a��");
    EXPECT_EQ(ValidUtf8("\x80z"), "�z");
    EXPECT_EQ(ValidUtf8("\xC0\xAF"), "��");
    EXPECT_EQ(ValidUtf8("\xED\xA0\x80"), "���");
}

}  // namespace base
