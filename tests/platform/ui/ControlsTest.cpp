#include "platform/ui/CanvasGroup.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Selectable.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "tests/platform/ui/Screen.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Controls : testing::Test {
    // Fills the window, so that any point of it hits the control.
    template <class T>
    T& Make(const std::string& text) {
        return *screen.Make("<object at='stretch'><NonDrawingGraphic/>" + text + "</object>").Get<T>();
    }
    PointerScreen screen;
};
constexpr vec2 ANYWHERE(400, 300);

TEST_F(Controls, AButtonShowsItsStateAndIsPressedOnlyWhenItMayBe) {
    Button& button = Make<Button>("<Button pressed='#808080' disabled='#404040' fade='0.1'/>");
    const Graphic& graphic = *button.Get<Graphic>();
    int clicks = 0;
    button.OnClick.Do(&button, [&] { ++clicks; });

    screen.Press(ANYWHERE);
    EXPECT_EQ(button.GetState(), Selectable::State::Pressed);
    screen.Frame(.04);
    EXPECT_GT(graphic.Tint().r, .55f) << "on its way";
    screen.Frame(1);
    EXPECT_NEAR(graphic.Tint().r, .5f, .01f);
    screen.Release();
    EXPECT_EQ(button.GetState(), Selectable::State::Highlighted);
    EXPECT_EQ(clicks, 1);

    CanvasGroup& group = screen.canvas.GetObject().Add<CanvasGroup>();
    group.SetInteractable(false);
    screen.Frame(1);
    EXPECT_EQ(button.GetState(), Selectable::State::Disabled);
    EXPECT_NEAR(graphic.Tint().r, .25f, .01f);
    screen.Click(ANYWHERE);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Controls, OneToggleOfAGroupIsOn) {
    Object& box = screen.Make(R"(<object at="stretch"><ToggleGroup/>
        <object name="a" at="bottom left" size="100 100"><NonDrawingGraphic/><Toggle isOn="true"/></object>
        <object name="b" at="bottom left" size="100 100" position="100 0"><NonDrawingGraphic/><Toggle/></object>
    </object>)");
    std::vector<std::string> heard;
    for (const char* name : {"a", "b"}) {
        Toggle& toggle = *box.Find(name)->Get<Toggle>();
        toggle.SetGroup(box.Get<ToggleGroup>());
        toggle.OnValueChanged.Do(&toggle,
                                 [&, name](bool on) { heard.push_back(name + std::string(on ? " on" : " off")); });
    }
    screen.Click({150, 50});
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("a off", "b on"));
    screen.Click({150, 50});
    EXPECT_THAT(heard, IsEmpty()) << "a click cannot leave the group without one";
    box.Find("b")->Get<Toggle>()->SetIsOn(true);
    EXPECT_THAT(heard, IsEmpty()) << "no change";
    box.Find("b")->Get<Toggle>()->SetIsOn(false);
    EXPECT_THAT(heard, ElementsAre("b off"));

    box.Find("b")->Get<Toggle>()->SetIsOn(true);
    box.SetActive(false);
    box.Find("a")->Get<Toggle>()->SetIsOn(true);
    box.SetActive(true);
    EXPECT_TRUE(box.Find("a")->Get<Toggle>()->IsOn() && !box.Find("b")->Get<Toggle>()->IsOn()) << "chosen while hidden";
}

TEST_F(Controls, ASliderFollowsThePointer) {
    Slider& slider = Make<Slider>("<Slider max='8' wholeNumbers='true'/><object name='fill'/>");
    std::vector<float> heard;
    slider.OnValueChanged.Do(&slider, [&](float value) { heard.push_back(value); });
    screen.Press({195, 300});
    screen.Move({201, 300});
    screen.Move({2000, 300});
    screen.Release();
    EXPECT_THAT(heard, ElementsAre(2, 8));
    slider.SetSilently(4);
    EXPECT_THAT(heard, ElementsAre(2, 8));
    EXPECT_EQ(slider.GetObject().Find("fill")->transform.AnchorMax(), vec2(.5f, 1));
}

struct Scrolling : Controls {
    ScrollRect& Build(const std::string& attributes, float contentHeight = 2000) {
        return Make<ScrollRect>("<ScrollRect " + attributes + "/><object name='content' at='top stretch' size='0 " +
                                std::to_string(contentHeight) + "'/>");
    }
    void Drag(float by, int steps = 4) {
        screen.Press(ANYWHERE);
        for (int i = 1; i <= steps; ++i) screen.Move(ANYWHERE + vec2(0, by * i / steps));
    }
    void Wait(double seconds) {
        for (double t = 0; t < seconds; t += .01) screen.Frame();
    }
};

TEST_F(Scrolling, ThrownContentRollsOnAndStopsExactlyAtTheEnd) {
    ScrollRect& scroll = Build("");
    Drag(200);
    EXPECT_EQ(scroll.Content()->AnchoredPosition().y, 150) << "it follows from where the drag began";
    screen.Release();
    Wait(.2);
    EXPECT_GT(scroll.Content()->AnchoredPosition().y, 250);
    Wait(10);
    EXPECT_EQ(scroll.Velocity(), vec2(0));
    Drag(280);
    Drag(280);
    screen.Release();
    Wait(10);
    EXPECT_EQ(scroll.NormalizedPosition(Axis::VERTICAL), 0);
    EXPECT_NEAR(scroll.Content()->AnchoredPosition().y, 1400, .01);
    EXPECT_EQ(scroll.Velocity(), vec2(0));
}

TEST_F(Scrolling, OverTheEndItGivesWayAndSpringsBack) {
    ScrollRect& scroll = Build("");
    Drag(-200);
    const float over = scroll.Content()->AnchoredPosition().y;
    EXPECT_NEAR(over, -600 * (1 - 1 / (.55 * 150 / 600 + 1)), .01);
    EXPECT_EQ(scroll.NormalizedPosition(Axis::VERTICAL), 1);
    Wait(.5);  // Held still, it is not thrown.
    screen.Release();
    Wait(.1);
    EXPECT_GT(scroll.Content()->AnchoredPosition().y, over * .5);
    Wait(1);
    EXPECT_NEAR(scroll.Content()->AnchoredPosition().y, 0, .01);
}

TEST_F(Scrolling, ClampedContentStopsAtTheEndAndAPressStopsTheRest) {
    ScrollRect& scroll = Build("movement='Clamped'");
    Drag(-200);
    EXPECT_EQ(scroll.Content()->AnchoredPosition().y, 0);
    screen.Release();
    Drag(200);
    screen.Release();
    screen.Press(ANYWHERE);
    EXPECT_EQ(scroll.Velocity(), vec2(0));
}

TEST_F(Scrolling, SmallContentStaysAndTheWheelGoesOnInTheList) {
    ScrollRect& scroll = Build("wheelSpeed='40'", 300);
    screen.Move(ANYWHERE);
    screen.Signal(Input::Wheel{{0, -3}});
    screen.Frame();
    EXPECT_EQ(scroll.Content()->AnchoredPosition().y, 0);
    scroll.Content()->SetSize(Axis::VERTICAL, 2000);
    screen.Signal(Input::Wheel{{0, -3}});
    screen.Frame();
    EXPECT_EQ(scroll.Content()->AnchoredPosition().y, 120);
}

TEST(Slider, OfAUsedTemplateLeavesItsNeighboursHandleAlone) {
    Screen screen;
    Templates templates([](const std::string& name) {
        return name == "Bar" ? "<object><Slider/></object>"
                             : "<object><use template='Bar'><Slider value='1'/></use><object name='handle'/></object>";
    });
    EXPECT_EQ(templates.Make("Row", screen.canvas.GetObject()).Find("handle")->transform.AnchorMin(), vec2(.5f));
}

}  // namespace
}  // namespace platform
