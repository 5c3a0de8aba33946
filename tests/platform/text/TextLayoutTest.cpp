#include "platform/text/TextLayout.h"

#include <gmock/gmock.h>

using namespace platform;
using testing::ElementsAreArray;

namespace {
TextSettings Box(float width, float height = 100000) {
    TextSettings settings;
    settings.box = {width, height};
    return settings;
}
float WidthOf(std::string_view text) {
    return ShapedText(text, nullptr, FontStyle::Normal, false).PreferredWidth(Box(0));
}
std::vector<size_t> Starts(const TextLayout& layout) {
    std::vector<size_t> starts;
    for (const auto& line : layout.lines) starts.push_back(line.first);
    return starts;
}
}  // namespace

// The box is exactly as wide as `widest`; lines begin at these bytes of the text as written.
TEST(TextLayout, BreaksWhereItSays) {
    struct Case {
        const char* text;
        const char* widest;
        std::vector<size_t> lines;
        size_t visible;
    };
    const Case cases[] = {
        {"", "x", {0}, 0},
        {"one line", "one line", {0}, 7},
        {"one two three", "one two", {0, 8}, 11},
        {"one    two", "one", {0, 7}, 6},         // Spaces hang at the end.
        {"one\ntwo\n", "one two", {0, 4, 8}, 6},  // Line breaks force lines, at the end too.
        {"aaaaaaaa", "aaa", {0, 3, 6}, 8},        // A word too long is cut where the line is full.
        {"a wwwwww", "www", {0, 2, 5}, 7},        // But it begins a line of its own.
        {"ab", "", {0, 1}, 2},                    // Every line takes a character.
        {"all-in-one", "all-in-", {0, 7}, 10},    // Compounds part behind a hyphen.
        {"<b>one</b> two", "one t", {0, 11}, 6},  // Tags count as bytes, take no room and aren't visible.
        {"one <i>two</i>", "one t", {0, 4}, 6},
        {"<color=#ff0000>  </color>", "x", {0}, 0},
        {"a<b>b", "a<b>b", {0}, 5},  // Broken markup shows.
        {"x</i> <size=x>y", "x</i> <size=x>y", {0}, 14},
        {"中文名字", "中文", {0, 6}, 4},     // Between any two characters,
        {"中文。名", "中文", {0, 3, 9}, 4},  // but no line begins with a full stop.
        {"ペレ マラドーナ", "ペレ", {0, 7, 13, 19}, 7},
        {"손흥민 이강인", "손흥민 이", {0, 10}, 6},  // Korean has words.
        {"Ñandú Ödegård", "Ödegård", {0, 8}, 12},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        const TextLayout layout = LayOutText(c.text, Box(WidthOf(c.widest)));
        EXPECT_THAT(Starts(layout), ElementsAreArray(c.lines));
        EXPECT_EQ(layout.visibleCharacters, c.visible);
    }
}

TEST(TextLayout, EveryScriptHasItsGlyphs) {
    for (const char* name : {"Wayne", "Αντώνης", "Андрей", "محمد صلاح", "ชนาธิป", "武磊", "本田圭佑", "손흥민"}) {
        const TextLayout layout = LayOutText(name, Box(1000));
        for (const auto& glyph : layout.glyphs) EXPECT_NE(glyph.index, 0u) << name;
    }
}

TEST(TextLayout, ReadsArabicFromTheRightAndItsNumbersFromTheLeft) {
    const std::string text = "محمد 12";
    const TextLayout layout = LayOutText(text, Box(1000));
    const auto at = [&](size_t byte) {
        for (const auto& glyph : layout.glyphs)
            if (glyph.byte == byte) return glyph.origin.x;
        return -1.f;
    };
    EXPECT_GT(at(0), at(2));
    EXPECT_LT(at(text.find('1')), at(text.find('2')));
    EXPECT_LT(at(text.find('2')), at(6));
}

TEST(TextLayout, BestFitIsTheLargestSizeThatFits) {
    TextSettings settings = Box(200, 60);
    settings.bestFit = true;
    const ShapedText text("Champions of the league", nullptr, FontStyle::Normal, true);
    const float chosen = text.Layout(settings).fontSize;
    EXPECT_GT(chosen, 10);
    EXPECT_LT(chosen, 40);
    settings.bestFit = false;
    settings.size = chosen;
    EXPECT_LE(text.Measure(settings).y, 62);
    settings.size = chosen + 1;
    EXPECT_GT(text.Measure(settings).y, 60);
}

TEST(TextLayout, DropsLinesThatDoNotFitWhole) {
    TextSettings settings = Box(1000, 80);
    settings.vertical = VerticalFit::Truncate;
    EXPECT_EQ(LayOutText("1\n2\n3", settings).lines.size(), 2u);
}
