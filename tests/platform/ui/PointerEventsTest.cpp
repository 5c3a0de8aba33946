#include "platform/input/PointerEvents.h"

#include "platform/ui/Selectable.h"
#include "tests/platform/ui/Screen.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;

void Hear(const Component& c, const char* what) { heard.push_back(c.GetObject().name + "." + what); }

struct HearsHover : Component, PointerEnterHandler, PointerExitHandler {
    void OnPointerEnter(PointerEventData&) override { Hear(*this, "enter"); }
    void OnPointerExit(PointerEventData&) override { Hear(*this, "exit"); }
};
struct HearsPress : Component, PointerDownHandler, PointerUpHandler {
    void OnPointerDown(PointerEventData&) override { Hear(*this, "down"); }
    void OnPointerUp(PointerEventData&) override { Hear(*this, "up"); }
};
struct HearsClick : Component, PointerClickHandler {
    void OnPointerClick(PointerEventData& data) override {
        Hear(*this, data.dragging ? "click while dragging" : "click");
    }
};
struct AlsoHearsClick : HearsClick {};
struct HearsDrag : Component, PotentialDragHandler, BeginDragHandler, DragHandler, EndDragHandler {
    void Describe(Description& d) override { d.FIELDS(refuses); }
    void OnInitializePotentialDrag(PointerEventData&) override { Hear(*this, "potential"); }
    void OnBeginDrag(PointerEventData& data) override {
        Hear(*this, "begin");
        if (refuses) data.dragged = nullptr;
    }
    void OnDrag(PointerEventData&) override { Hear(*this, "drag"); }
    void OnEndDrag(PointerEventData&) override { Hear(*this, "end"); }
    bool refuses = false;
};
struct HearsDrop : Component, DropHandler, ScrollHandler {
    void OnDrop(PointerEventData& data) override { Hear(*this, ("drop of " + data.dragged->name).c_str()); }
    void OnScroll(PointerEventData&) override { Hear(*this, "scroll"); }
};
const Registered<HearsHover> hover("HearsHover");
const Registered<HearsPress> press("HearsPress");
const Registered<HearsClick> click("HearsClick");
const Registered<AlsoHearsClick> alsoClick("AlsoHearsClick");
const Registered<HearsDrag> drag("HearsDrag");
const Registered<HearsDrop> drop("HearsDrop");

struct PointerEvents : testing::Test {
    // Two boxes of 200 x 200 side by side; "inner" fills the upper half of "left".
    void Build(const std::string& left, const std::string& inner, const std::string& right) {
        screen.Make("<object name='left' at='bottom left' size='200 200'><NonDrawingGraphic/>" + left +
                    "<object name='inner' at='top stretch' size='0 100'><NonDrawingGraphic/>" + inner +
                    "</object></object>");
        screen.Make("<object name='right' at='bottom left' size='200 200' position='200 0'><NonDrawingGraphic/>" +
                    right + "</object>");
        heard.clear();
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    PointerScreen screen;
};
std::string Masked(const std::string& sprite, const std::string& position) {
    return "<object at='bottom left' size='100' position='" + position + "'><Image hits='false' sprite='" + sprite +
           "'/><Mask shape='true'/><object name='inner' at='stretch'><NonDrawingGraphic/></object></object>";
}
constexpr vec2 INNER(50, 150), LEFT(50, 50), RIGHT(250, 50);

TEST_F(PointerEvents, HoverCoversTheAncestors) {
    Build("<HearsHover/>", "<HearsHover/>", "<HearsHover/>");
    screen.Move(INNER);
    EXPECT_THAT(Heard(), ElementsAre("inner.enter", "left.enter"));
    screen.Move(LEFT);
    EXPECT_THAT(Heard(), ElementsAre("inner.exit"));
    screen.Move(RIGHT);
    EXPECT_THAT(Heard(), ElementsAre("left.exit", "right.enter"));
}

TEST_F(PointerEvents, ClickGoesToTheNearestHandlerThatWasPressed) {
    Build("<HearsPress/><HearsClick/><AlsoHearsClick/>", "", "<HearsClick/>");
    screen.Click(INNER);
    EXPECT_THAT(Heard(), ElementsAre("left.down", "left.up", "left.click", "left.click"));
    screen.Press(LEFT);
    screen.Move(RIGHT);
    screen.Release();
    EXPECT_THAT(Heard(), ElementsAre("left.down", "left.up"));
    screen.world.Frame(1);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(PointerEvents, DropComesBeforeTheEndOfTheDrag) {
    Build("<HearsDrag/>", "<HearsPress/><HearsClick/>", "<HearsDrop/>");
    screen.Press(INNER);
    EXPECT_THAT(Heard(), ElementsAre("inner.down", "left.potential"));
    screen.Move(INNER + vec2(6, 0));
    EXPECT_THAT(Heard(), IsEmpty()) << "below the threshold it may still be a click";
    screen.Move(INNER + vec2(12, 0));
    EXPECT_THAT(Heard(), ElementsAre("left.begin", "inner.up", "left.drag"));
    screen.Move(RIGHT);
    screen.Release();
    EXPECT_THAT(Heard(), ElementsAre("left.drag", "right.drop of left", "left.end"));
}

TEST_F(PointerEvents, WhoIsPressedAndDraggedHearsTheClickOfItsDrag) {
    Build("<HearsDrag/><HearsClick/>", "", "");
    screen.Press(LEFT);
    screen.Move(LEFT + vec2(40, 0));
    screen.Release();
    EXPECT_THAT(Heard(),
                ElementsAre("left.potential", "left.begin", "left.drag", "left.click while dragging", "left.end"));
}

TEST_F(PointerEvents, AHandlerCanEndTheGesture) {
    Build("<HearsDrag refuses='true'/>", "", "<HearsDrop/>");
    screen.Press(LEFT);
    screen.Move(RIGHT);
    screen.Release();
    EXPECT_THAT(Heard(), ElementsAre("left.potential", "left.begin"));
}

TEST_F(PointerEvents, QuickClicksAreNotLost) {
    Build("<HearsClick/>", "", "<HearsClick/>");
    Input& input = screen.world.Shared<Input>();
    for (const vec2 at : {LEFT, RIGHT}) {  // All within one frame of the window.
        input.Add(Input::MoveTo{at});
        input.Add(Input::Button{PointerButton::LEFT, true});
        input.Add(Input::Button{PointerButton::LEFT, false});
    }
    for (int i = 0; i < 5; ++i) screen.world.Frame(.01);
    EXPECT_THAT(Heard(), ElementsAre("left.click", "right.click"));
}

TEST_F(PointerEvents, WhatTakesHits) {
    const struct {
        const char* what;
        std::string front;  // Lies over the left box.
        const char* hit;
    } cases[] = {
        {"later siblings cover earlier ones", "<NonDrawingGraphic/>", "front"},
        {"switched off for hits", "<NonDrawingGraphic hits='false'/>", "left"},
        {"switched off", "<NonDrawingGraphic enabled='false'/>", "left"},
        {"a canvas group lets them through", "<NonDrawingGraphic/><CanvasGroup blocksHits='false'/>", "left"},
        {"invisible ones still cover", "<NonDrawingGraphic/><CanvasGroup alpha='0'/>", "front"},
        {"cut off by a mask",
         "<object at='top right' size='50 50'><Mask/><object size='400 400'><NonDrawingGraphic/></object></object>",
         "left"},
        {"in the corner of a round mask", Masked("ui/circle", "55 55"), "left"},
        {"within a round mask", Masked("ui/circle", "30 30"), "inner"},
        {"in the round corner of nine slices", Masked("ui/panel", "56 -36"), "left"},
        {"at the edge of nine slices", Masked("ui/panel", "57 10"), "inner"},
        {"a canvas of its own needs a raycaster", "<NonDrawingGraphic/><Canvas overrideSorting='true'/>", "left"},
        {"a higher sorting order wins",
         "<object name='high' at='stretch'><NonDrawingGraphic/><Canvas overrideSorting='true' sortingOrder='9'/>"
         "<GraphicRaycaster/></object><object name='later' at='stretch'><NonDrawingGraphic/></object>",
         "high"},
    };
    for (const auto& c : cases) {
        PointerScreen one;
        one.Make("<object name='left' at='bottom left' size='200 200'><NonDrawingGraphic/></object>");
        one.Make("<object name='front' at='bottom left' size='200 200'>" + c.front + "</object>");
        PointerEventData data;
        data.position = {60, 60};
        one.world.Shared<EventSystem>().Raycast(data);
        ASSERT_TRUE(data.Hit()) << c.what;
        EXPECT_EQ(data.Hit()->name, c.hit) << c.what;
    }
}

TEST_F(PointerEvents, TheWheelGoesToTheNearestScrollHandler) {
    Build("<HearsDrop/>", "<HearsClick/>", "");
    screen.Move(INNER);
    screen.world.Shared<Input>().Add(Input::Wheel{{0, 1}});
    screen.world.Frame(0);
    EXPECT_THAT(Heard(), ElementsAre("left.scroll"));
}

}  // namespace
}  // namespace platform
