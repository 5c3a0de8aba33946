#include "platform/assets/Assets.h"
#include "tests/app/TestGame.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/TovikUIDropDownList.h"
#include "ui/widgets/TovikUIToggle.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;

Color Named(const char* name) { return GameColorPalette::GetColor(name).value(); }

class Controls : public testing::Test, public Target {
protected:
    template <class T>
    T& Make(const char* name) {
        return *ContentTemplates().Make(name, canvas).Get<T>();
    }
    Color Shown(const Component& control) {
        game.Run(.3);
        return control.Get<Graphic>()->Tint() * control.Get<Graphic>()->GetColor();
    }
    TestGame game;
    Object& canvas = Game::WindowsManager().PersistentCanvas();
};

TEST_F(Controls, AButtonCanLookDisabledAndStillBeHeard) {
    auto& button = Make<TovikUIButton>("Button");
    int clicks = 0;
    button.OnClick.Do(this, [&] { ++clicks; });
    EXPECT_EQ(Shown(button), Named("accent"));
    button.SetButtonEnabled(false);
    button.Press();
    EXPECT_EQ(clicks, 0);
    button.SetDisabledInteractable();
    button.Press();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Shown(button), Named("raised"));
    button.SetButtonEnabled(true);
    EXPECT_EQ(Shown(button), Named("accent"));
}

TEST_F(Controls, AWindowButtonGetsItsTypesColourBack) {
    Templates one([](const std::string&) {
        return R"(<object><Image/><WindowButton _type="Green" _imageStyle="WindowButton" disabled="white"/></object>)";
    });
    auto& button = *one.Make("button", canvas).Get<WindowButton>();
    for (const auto& [enabled, color] : {std::pair(false, "raised"), {true, "accent"}}) {
        button.SetButtonEnabled(enabled);
        EXPECT_EQ(Shown(button), Named(color));
    }
}

TEST_F(Controls, TheChosenTabIsMarkedAndCannotBePressedAgain) {
    auto& group = Make<ToggleGroup>("TabBar");
    auto &first = Make<TovikUIToggle>("Tab"), &second = Make<TovikUIToggle>("Tab");
    for (auto* tab : {&first, &second}) {
        tab->SetGroup(&group);
        tab->SetIsOn(true);
    }
    EXPECT_TRUE(first.IsInteractable());
    EXPECT_FALSE(second.IsInteractable());
    EXPECT_EQ(Shown(first), Named("none"));
    EXPECT_EQ(Shown(second), Named("hover"));
    second.SetToggleEnabled(false);
    second.SetToggleEnabled(true);
    EXPECT_FALSE(second.IsOn());
    EXPECT_TRUE(second.IsInteractable());
}

TEST_F(Controls, AnIndexOutsideAListOfColoursIsLoggedAndGivesTheFirst) {
    auto& style = Make<UIColorStyle>("PositionRewardItem");
    for (const int index : {3, -1}) {
        style.UpdateStyle(1);
        EXPECT_EQ(Shown(style), Named("raised"));
        game.log.clear();
        style.UpdateStyle(index);
        EXPECT_EQ(Shown(style), Named("surface"));
        EXPECT_EQ(game.log.size(), 1u);
    }
}

TEST_F(Controls, AnIndexOutsideAListOfLooksGivesTheLast) {
    auto& label = canvas.AddChild("label").Add<TovikUIText>();
    auto& applier = label.GetObject().Add<UITextStyle>();
    applier.style = &Styles::All().Looks();
    applier.UpdateStyle(99);
    EXPECT_EQ(label.Settings().size, applier.style->stylesList.back().FontSize);
    EXPECT_EQ(game.log.size(), 1u);
}

TEST_F(Controls, ANumberedTabTellsItsNumberWhenChosen) {
    Templates one(
        [](const std::string&) { return R"(<object><NumberTabButton number="3"/><TovikUIToggle/></object>)"; });
    auto& tab = *one.Make("tab", canvas).Get<NumberTabButton>();
    std::vector<int> heard;
    tab.OnSelected.Do(this, [&](int number) { heard.push_back(number); });
    for (const bool on : {true, false}) tab.Toggle().SetIsOn(on);
    EXPECT_THAT(heard, ElementsAre(3));
}

TEST_F(Controls, ASwitchTellsEachChangeOnceButNotItsFirstState) {
    auto& control = Make<ToggleManipulator>("Switch");
    Object& track = *control.GetObject().Find("track");
    std::vector<bool> heard;
    control.Initialize(false, [&](bool on) { heard.push_back(on); });
    game.Run(.3);
    EXPECT_EQ(track.Find("knob")->transform.AnchoredPosition().x, -22);
    track.Get<Toggle>()->SetIsOn(true);
    control.SetIsOn(false);
    EXPECT_THAT(heard, ElementsAre(true, false));
    EXPECT_EQ(Shown(*track.Get<Toggle>()), Named("faint"));
}

TEST_F(Controls, ADropDownListOpensAtWhatWasChosen) {
    auto& list = Make<TovikUIDropDownList>("DropDown");
    std::vector<TovikUIButton*> items;
    for (int i = 0; i < 20; ++i) list.Add(*items.emplace_back(&Make<TovikUIButton>("DropDownItem")), i);
    int chosen = -1;
    list.OnItemClick.Do(this, [&](TovikUIButton&, const std::any& arg) { chosen = std::any_cast<int>(arg); });
    Button& header = *list.GetObject().Find("header/chosen")->Get<Button>();
    header.Press();
    items[10]->Press();
    EXPECT_EQ(chosen, 10);
    EXPECT_FALSE(list.IsOpen());
    header.Press();
    EXPECT_FLOAT_EQ(items[0]->Transform().Parent()->AnchoredPosition().y, 9 * 72);
}

TEST_F(Controls, AFieldHidesItsPlaceholderWhileItHasTheFocus) {
    auto& field = Make<TovikUIInput>("TextField");
    const Graphic& placeholder = *field.Placeholder();
    for (const char* typed : {"Rovers", ""}) {
        field.Focus();
        field.SetText(typed);
        game.Run(.1);
        EXPECT_FALSE(placeholder.IsEnabled());
        game.world.Shared<EventSystem>().Select(nullptr);
        game.Run(.1);
        EXPECT_EQ(placeholder.IsEnabled(), !*typed);
    }
}

TEST_F(Controls, AGlideEndsWithinItsPrecision) {
    auto& glide = canvas.AddChild("plate").Add<TovikUITween>();
    glide.TweenToTarget({100, 0}, 5);
    game.Run(2, .01);
    EXPECT_FALSE(glide.IsTweening());
    EXPECT_NEAR(glide.Transform().LocalPosition().x, 97.9f, .15f);
}

}  // namespace
}  // namespace client
