#include "platform/ui/RectTransform.h"

#include "platform/scene/Template.h"

#include <gmock/gmock.h>

#include <ostream>

namespace glm {
void PrintTo(const vec2& v, std::ostream* out) { *out << v.x << " " << v.y; }
void PrintTo(const vec3& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z; }
}  // namespace glm

namespace platform {
namespace {

struct Placing {
    const char* attributes;
    vec2 size, lowerLeft;  // In a parent of 400 x 200.
};

TEST(RectTransform, TemplatesPlaceRectangles) {
    const Placing cases[] = {
        {"", {100, 100}, {150, 50}},
        {"at='top left' size='80 20'", {80, 20}, {0, 180}},
        {"at='stretch'", {400, 200}, {0, 0}},
        {"at='stretch' margins='10 20 30 40'", {360, 140}, {10, 40}},
        {"at='top stretch' size='-20 30' position='0 -5'", {380, 30}, {10, 165}},
        {"anchors='0.5 0 1 1' pivot='0 0' size='0 0' position='4 6'", {200, 200}, {204, 6}},
    };
    for (const Placing& c : cases) {
        Templates templates([&](const std::string&) {
            return "<object name='parent' size='400 200'><object name='child' " + std::string(c.attributes) +
                   "/></object>";
        });
        World world;
        Object& parent = templates.Make("any", world.Root());
        const RectTransform& child = parent.Find("child")->transform;
        EXPECT_EQ(child.Size(), c.size) << c.attributes;
        EXPECT_EQ(vec2(child.WorldCorners()[0]), c.lowerLeft - vec2(200, 100)) << c.attributes;
    }
}

TEST(RectTransform, AnchorsAndPivotMoveTheRectangleAndWorldPlaceCanBeKept) {
    World world;
    Object& parent = world.Root().AddChild("parent");
    parent.transform.SetSize({400, 200});
    parent.transform.SetLocalEulerAngles({0, 0, 90});
    Object& child = parent.AddChild("child");
    RectTransform& t = child.transform;
    t.SetAnchoredPosition({10, 20});
    t.SetAnchors({0, 0}, {0, 0});
    EXPECT_EQ(t.AnchoredPosition(), vec2(10, 20));
    EXPECT_EQ(t.LocalPosition(), vec3(-190, -80, 0));
    t.SetSize({50, 60});
    EXPECT_EQ(t.OffsetMin(), vec2(-15, -10));

    const vec3 before = t.Position();
    child.SetParent(world.Root(), Object::Keep::WORLD_PLACE);
    EXPECT_LT(glm::length(t.Position() - before), .001f);
    EXPECT_NEAR(t.LocalEulerAngles().z, 90, .001);
    child.SetParent(parent, Object::Keep::STORED_VALUES);
    EXPECT_NEAR(t.LocalEulerAngles().z, 90, .001);
}

TEST(RectTransform, EulerAnglesSurvive) {
    for (const vec3 degrees : {vec3(0, 90, 0), vec3(30, 200, 10), vec3(350, 5, 170), vec3(90, 40, 0)}) {
        const vec3 back = ToEuler(FromEuler(degrees));
        EXPECT_LT(glm::length(back - degrees), .05f) << degrees.x << " " << degrees.y << " " << degrees.z;
    }
}

}  // namespace
}  // namespace platform
