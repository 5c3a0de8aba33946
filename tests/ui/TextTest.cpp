#include "base/Utf8.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Search.h"
#include "platform/text/TextMarkup.h"
#include "tests/app/TestGame.h"
#include "ui/text/RichLayout.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using Texts = std::vector<std::string>;

TEST(LocaleString, KnowsItsPlaceholders) {
    const LocaleString text("{image0}Win {1} {image2:50}{object3:ROW} {name} {4:N2} {image:5}{image2:abc}");
    std::vector<std::tuple<int, int, bool, int>> items;
    for (const auto& item : text.SectionItems)
        items.emplace_back(item.ID, item.Scale, item.ScaleToRow, item.PositionIndex);
    EXPECT_THAT(items, ElementsAre(std::tuple(0, 100, false, -1), std::tuple(2, 50, false, 0),
                                   std::tuple(3, 100, true, 0), std::tuple(2, 100, false, 1)));
    EXPECT_THAT(text.CompileWith(Texts{"", "3"}), ElementsAre("Win 3 ", " {name} {4:N2} {image:5}"));
    for (const char* plain : {"", "{", "{}", "{{}", "{ }", "{:}", "{-1}", "{99999999999}"})
        EXPECT_TRUE(LocaleString(plain).Simple) << plain;
}

TEST(LocaleString, ValuesDoNotPullInOthers) {
    EXPECT_THAT(LocaleString("{0} v {1}, {2}").CompileWith(Texts{"{1}", "B"}), ElementsAre("{1} v B, {2}"));
}

TEST(Localization, AStoredLanguageWithoutTextsBecomesEnglish) {
    TestGame game;
    for (const auto& [stored, chosen] : {std::pair("German", "German"), {"Thai", "English"}}) {
        game.preferences.SetText("LocalizationLanguage", stored);
        Localization::Init();
        EXPECT_EQ(ToText(Localization::Language()), chosen);
        EXPECT_EQ(game.preferences.GetText("LocalizationLanguage"), chosen);
    }
    EXPECT_EQ(Localization::Format("nothing {0}", 1), "err_nothing 1");
}

Texts Pieces(const RichLayout& layout) {
    Texts pieces;
    for (const auto& unit : layout.units) pieces.push_back(unit.thing < 0 ? unit.markup : "#");
    return pieces;
}
TextSettings Box(float width, float height = 1000) {
    return {.size = 20, .anchor = TextAnchor::UpperLeft, .box = {width, height}};
}
constexpr InlineThing THING[] = {{{60, 20}}};

TEST(RichLayout, BreaksLinesAndCarriesTagsOver) {
    const struct {
        const char* text;
        float width;
        Texts pieces;
        size_t lines;
    } cases[] = {
        {"Win \uFFFC today", 500, {"Win ", "#", " today"}, 1},
        {"\uFFFC tomorrow", 120, {"#", "tomorrow"}, 2},
        {"Tomorrow \uFFFC", 120, {"Tomorrow ", "#"}, 2},
        {"a\uFFFCb", 50, {"a", "b"}, 1},
        {"abc", 0, {"a", "b", "c"}, 3},
        {"<color=red>Red\nstill</color> end",
         500,
         {"<color=#FF0000FF>Red</color>", "<color=#FF0000FF>still</color> end"},
         2},
        {"[p]Hi", 500, {"Hi"}, 2},
        {"[line:abc]Hi", 500, {"[line:abc]Hi"}, 1},
    };
    for (const auto& c : cases) {
        const RichLayout layout = LayOutRichText(c.text, THING, Box(c.width), {});
        EXPECT_EQ(Pieces(layout), c.pieces) << c.text;
        EXPECT_EQ(layout.linePositions.size(), c.lines) << c.text;
    }
}

// Where each line costs as much as all that follow, this takes hours.
TEST(RichLayout, BreaksAHugeTextAsAPlainOneBreaks) {
    std::string text;
    for (int i = 0; i < 1500; ++i) text += "word" + ToText(i) + " ";
    for (const float width : {400.f, 3000.f})
        EXPECT_EQ(LayOutRichText(text, {}, Box(width), {}).linePositions.size(),
                  LayOutText(text, Box(width)).lines.size());
    EXPECT_EQ(LayOutRichText(std::string(3000, 'x'), {}, Box(0), {}).linePositions.size(), 3000u);
}

TEST(Literal, ANameTurnsNothingAroundButItself) {
    for (const char* name : {"\u0627\u0644\u0647\u0644\u0627\u0644", "A\u202EB\u202C\u202E", "\xE2\x80"}) {
        const std::string line = Literal(name) + " 3:1 Rovers";
        const TextLayout layout = LayOutText(line, Box(1000));
        for (size_t i = 1; i <= 10; ++i) EXPECT_EQ(layout.glyphs.end()[-i].byte, line.size() - i) << name;
        EXPECT_EQ(line, ValidUtf8(line));
    }
}

TEST(RichLayout, MarkersAddRoomAbove) {
    const auto height = [](const char* text) { return LayOutRichText(text, {}, Box(500), {}).size.y; };
    EXPECT_FLOAT_EQ(height("a[line:30]b"), height("a\nb") + 30);
    EXPECT_FLOAT_EQ(height("a[p]b"), height("a\nb") + 10);
}

TEST(RichLayout, ShrinksBeforeItCutsAndTruncates) {
    TextSettings settings = Box(100, 30);
    settings.vertical = VerticalFit::Truncate;
    EXPECT_EQ(LayOutRichText("Championship", {}, settings, {}).linePositions.size(), 1u);
    EXPECT_NE(Pieces(LayOutRichText("Championship", {}, settings, {})), Texts{"Championship"});

    settings.bestFit = true;
    settings.maxSize = 20;
    const RichLayout shrunk = LayOutRichText("Championship", {}, settings, {});
    EXPECT_EQ(Pieces(shrunk), Texts{"Championship"});
    EXPECT_NEAR(shrunk.size.x, 100, .1f);
}

class Labels : public testing::Test {
protected:
    TovikUIText& Label(const std::string& attributes = {}) {
        Templates one([&](const std::string&) {
            return R"(<object size="400 100"><TovikUIText size="24" )" + attributes + "/></object>";
        });
        return *one.Make("label", canvas).Get<TovikUIText>();
    }
    TestGame game;
    Object& canvas = Game::WindowsManager().PersistentCanvas();
};

TEST_F(Labels, FollowTheLanguageAlsoWhileHidden) {
    TovikUIText& label = Label(R"(key="button_cancel")");
    EXPECT_EQ(label.GetText(), "Cancel");
    label.GetObject().SetActive(false);
    Localization::SetLanguage(Language::German);
    EXPECT_EQ(label.GetText(), "Abbrechen");
    label.SetText("mine");
    Localization::SetLanguage(Language::English);
    EXPECT_EQ(label.GetText(), "mine");
}

TEST_F(Labels, SayWhatIsMissing) {
    TovikUIText& label = Label(R"(key="unknown")");
    EXPECT_EQ(label.GetText(), "Error_unknown");
    label.Format(1);
    EXPECT_EQ(label.GetText(), "ERROR_unknown");
    label.SetTextForFormat("{0}[br]{image1} end");
    EXPECT_EQ(label.ShownText(), "");
    label.Format(1.5);
    EXPECT_EQ(label.ShownText(), "1.5\n");
    EXPECT_THAT(game.log, Contains("[Error] Image name or object is not set"));
}

TEST_F(Labels, ShowANameAsItWasTyped) {
    TovikUIText& label = Label(R"(format="{0}")");
    const std::string name = "<size=90>A</size>[br]\\n";
    label.Format(Literal(name));
    TextSettings asTyped = label.Settings();
    asTyped.richText = false;
    asTyped.box = vec2(400);
    EXPECT_EQ(label.Layout().lines.size(), 1u);
    EXPECT_NEAR(label.Layout().size.x, LayOutText(name, asTyped).size.x, 2);
}

TEST_F(Labels, SizeColourAndReuseTheirImages) {
    TovikUIText& label = Label(R"(format="{image0:row} {1} {image2:50}")");
    for (int i = 0; i < 3; ++i) label.Format("flags/de", i, Sprite::Find("resources/Money"));
    EXPECT_EQ(label.GetObject().Children().size(), 3u);
    Image& first = *label.GetObjectDataByID(0)->Images.at(0);
    EXPECT_EQ(first.Transform().Size(), vec2(32, 24));
    EXPECT_EQ(label.GetObjectDataByIndex(1)->Images.at(0)->Transform().Size(), vec2(32));

    const Color red{1, 0, 0, 1};
    label.SetColor(red);
    EXPECT_EQ(first.GetColor(), Color());
    label.SetImagesColorFromTextSettings(true);
    EXPECT_EQ(first.GetColor(), red);

    label.SetAnchor(TextAnchor::MiddleRight);
    label.Transform().SetSize({600, 100});
    game.Run(.1);
    EXPECT_NEAR(first.Transform().AnchoredPosition().x, 600 - label.Sizes(Axis::HORIZONTAL).preferred, .1f);

    Object& clone = label.GetObject().CloneInto(canvas);
    EXPECT_EQ(clone.Children().size(), 3u);
    EXPECT_EQ(clone.Get<TovikUIText>()->ShownText(), label.ShownText());
}

TEST_F(Labels, TakeInTemplatesByTheirNames) {
    TovikUIText& label = Label(R"(format="a{object0:row}b{object1}c" values="Spinner; NoSuchThing")");
    EXPECT_EQ(label.ShownText(), "a\uFFFCbc");
    EXPECT_EQ(label.GetObjectDataByID(0)->Objects.at(0)->name, "spinner");
    EXPECT_THAT(game.log, Contains("[Error] no template \"NoSuchThing\""));
}

TEST_F(Labels, KeepAnAdoptedObjectUntilAnotherComes) {
    TovikUIText& label = Label(R"(format="{object0:50}{object0}")");
    const Weak<Object> first = &canvas.AddChild("first");
    label.Format(first.Get());
    label.Format(first.Get());
    game.Run(.1);
    EXPECT_EQ(first->transform.LocalScale().x, .5f);
    ASSERT_EQ(label.GetObject().Children().size(), 2u);
    EXPECT_EQ(label.GetObjectDataByID(0)->Objects.at(1)->transform.LocalScale().x, 1);
    label.Format(&ContentTemplates().Get("Spinner"));
    game.Run(.1);
    EXPECT_FALSE(first);
    EXPECT_EQ(label.GetObject().Children().size(), 2u);
}

}  // namespace
}  // namespace client
