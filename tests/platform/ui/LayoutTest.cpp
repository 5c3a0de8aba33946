#include "platform/ui/Layout.h"

#include "platform/scene/Template.h"
#include "tests/platform/ui/Screen.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

// A box with one LayoutElement for each child: "attributes" gives the group's, `children` theirs.
struct Case {
    const char* group;
    std::vector<const char*> children;
    std::vector<Rect> places;  // From the upper left corner of a parent of 300 x 100, y down.
};

Rect FromUpperLeft(const RectTransform& t) {
    const Rect r = t.LocalRect();
    const vec2 at(t.LocalPosition()), parent = t.Parent()->Size();
    const vec2 corner(at.x + r.min.x + parent.x / 2, parent.y / 2 - at.y - r.max.y);
    return {corner, corner + r.Size()};
}

TEST(Layout, SharesTheRoom) {
    const char* small = "<LayoutElement minWidth='20' preferredWidth='60' preferredHeight='40'/>";
    const char* greedy = "<LayoutElement minWidth='20' preferredWidth='60' flexibleWidth='3' flexibleHeight='1'/>";
    const Case cases[] = {
        {"<RowLayout spacing='10' padding='5'/>", {small, small}, {{{5, 5}, {65, 45}}, {{75, 5}, {135, 45}}}},
        {"<RowLayout alignment='LowerRight'/>", {small, small}, {{{180, 60}, {240, 100}}, {{240, 60}, {300, 100}}}},
        {"<RowLayout expand='Width'/>", {small, greedy}, {{{0, 0}, {105, 40}}, {{105, 0}, {300, 100}}}},
        // Too narrow for what they prefer: half way between minimum and preferred.
        {"<RowLayout padding='110 110 0 0'/>", {small, small}, {{{110, 0}, {150, 40}}, {{150, 0}, {190, 40}}}},
        {"<RowLayout control='None' expand='Width'/>", {"", ""}, {{{0, 0}, {100, 100}}, {{150, 0}, {250, 100}}}},
        {"<ColumnLayout spacing='4'/>", {small, small}, {{{0, 0}, {60, 40}}, {{0, 44}, {60, 84}}}},
        {"<GridLayout cell='90 30' spacing='10 5'/>",
         {"", "", "", ""},
         {{{0, 0}, {90, 30}}, {{100, 0}, {190, 30}}, {{200, 0}, {290, 30}}, {{0, 35}, {90, 65}}}},
        {"<GridLayout cell='50 20' columns='2' alignment='UpperRight'/>",
         {"", "", ""},
         {{{200, 0}, {250, 20}}, {{250, 0}, {300, 20}}, {{200, 20}, {250, 40}}}},
    };
    for (const Case& c : cases) {
        std::string text = "<object name='box' size='300 100'>" + std::string(c.group);
        for (const char* child : c.children) text += "<object>" + std::string(child) + "</object>";
        Screen screen;
        Object& box = screen.Make(text + "</object>");
        screen.world.Frame(0);
        std::vector<Rect> places;
        for (const auto& child : box.Children()) places.push_back(FromUpperLeft(child->transform));
        EXPECT_EQ(places, c.places) << c.group;
    }
}

TEST(Layout, FitsToContentsFromTheInsideOut) {
    Screen screen;
    Object& panel = screen.Make(R"(
        <object name="panel"><SizeFitter width="Preferred" height="Preferred"/><ColumnLayout padding="10"/>
            <object name="row"><RowLayout spacing="5"/>
                <object name="a"><LayoutElement preferredWidth="50" preferredHeight="20"/></object>
                <object name="b"><LayoutElement preferredWidth="70" preferredHeight="30"/></object>
            </object>
        </object>)");
    screen.world.Frame(0);
    EXPECT_EQ(panel.transform.Size(), vec2(145, 50));

    panel.Find("row/a")->SetActive(false);
    screen.world.Frame(0);
    EXPECT_EQ(panel.transform.Size(), vec2(90, 50));

    panel.Find("row/b")->Get<LayoutElement>()->SetPreferred({200, 80});
    RebuildLayout(panel);  // Those who measure it now cannot wait for the frame.
    EXPECT_EQ(panel.transform.Size(), vec2(220, 100));
}

TEST(Layout, LeavesChildrenAloneUntilSomethingChanges) {
    Screen screen;
    Object& row = screen.Make(R"(<object><RowLayout control="None"/><object name="a"/><object name="b"/></object>)");
    screen.world.Frame(0);
    RectTransform& b = row.Find("b")->transform;
    const vec2 arranged = b.AnchoredPosition();
    b.SetAnchoredPosition({7, 7});
    screen.world.Frame(0);
    EXPECT_EQ(b.AnchoredPosition(), vec2(7, 7));
    row.Find("a")->SetSiblingIndex(1);
    screen.world.Frame(0);
    EXPECT_EQ(b.AnchoredPosition(), arranged - vec2(100, 0));
}

struct AtMost : LayoutElement {
    void OnResize() override { Transform().SetSize(glm::min(Transform().Size(), vec2(120))); }
};
const Registered<AtMost> atMost("AtMost");

TEST(Layout, AnElementMaySetItsSizeWhenItHearsOfANewOne) {
    Screen screen;
    Object& box = screen.Make(R"(<object><AtMost/><SizeFitter width="Preferred"/><RowLayout/>
        <object><LayoutElement preferredWidth="500"/></object></object>)");
    screen.world.Frame(0);
    EXPECT_EQ(box.transform.Size().x, 120);
}

TEST(Canvas, ScalesToItsReferenceAndFollowsTheWindow) {
    const struct {
        const char* match;
        vec2 size;
        float scale;
    } cases[] = {{"0", {1920, 2160}, .5f}, {"1", {960, 1080}, 1}};
    for (const auto& c : cases) {
        Screen screen("reference='1920 1080' match='" + std::string(c.match) + "'");
        screen.world.Shared<Canvases>().SetScreenSize({960, 1080});
        EXPECT_EQ(screen.canvas.Scale(), c.scale);
        EXPECT_EQ(screen.canvas.Transform().Size(), c.size);
        EXPECT_EQ(vec2(screen.canvas.Transform().WorldCorners()[2]), vec2(960, 1080));
    }
}

}  // namespace
}  // namespace platform
