#include "base/Log.h"
#include "platform/space/Collider.h"
#include "platform/space/ModelView.h"
#include "platform/space/Skin.h"
#include "platform/space/Space.h"
#include "platform/system/Display.h"
#include "platform/ui/Selectable.h"
#include "tests/platform/ui/Screen.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

constexpr uint32_t PURE_RED = 0xff0000ff, PURE_BLUE = 0xffff0000, PURE_BLACK = 0xff000000;

// A metre covers 100 pixels, and the origin lies in the middle of the screen.
constexpr const char* FLAT_CAMERA = "<object position='0 0 -10'><Camera orthographicSize='3' edges='Raw'/></object>";

struct DrawnSpace : PointerScreen {
    Object& Put(const std::string& text) { return Make(text, world.Root()); }
    uint32_t At(int x, int y) { return display.Screenshot().At(400 + x, 299 - y); }

    Display display{world, {.size = {800, 600}, .mode = Display::Mode::OFFSCREEN}};
};

TEST(Space, ACameraSeesItsLayersTheRightWayRoundAndDrawsOnlyAfterAChange) {
    NameLayers({"Hidden"});
    DrawnSpace screen;
    screen.Put(FLAT_CAMERA).Get<Camera>()->layers.mask = LayerMask({"Default"});
    Object& sprite = screen.Put("<object position='2 1 0'><WorldSprite color='red'/></object>");
    screen.Put("<object layer='Hidden'><WorldSprite color='blue'/></object>");
    EXPECT_EQ(screen.At(200, 100), PURE_RED);
    EXPECT_EQ(screen.At(0, 0), PURE_BLACK);

    Renderer& renderer = screen.display.GetRenderer();
    renderer.DrawFrame();
    screen.Frame();
    EXPECT_FALSE(renderer.DrawFrame());
    sprite.Get<WorldSprite>()->color = {0, 0, 1, 1};
    EXPECT_TRUE(renderer.DrawFrame());
    EXPECT_EQ(screen.At(200, 100), PURE_BLUE);
    EXPECT_FALSE(renderer.LastFrame().movedSpace);

    renderer.LosePictures();
    EXPECT_TRUE(renderer.DrawFrame());
    EXPECT_TRUE(renderer.LastFrame().movedSpace);
}

TEST(Space, AModelInAScrollingWindowIsMaskedAndSeenByNoOtherCamera) {
    DrawnSpace screen;
    screen.Put(FLAT_CAMERA);
    Object& list = screen.Make(R"(<object size="200"><Mask/>
        <object name="view" size="100"><ModelView live="false"/>
          <object name="camera" position="0 0 -10"><Camera orthographicSize="1"/></object>
          <object name="model"><WorldSprite color="red"/></object>
        </object></object>)");
    EXPECT_EQ(screen.At(0, 0), PURE_RED);
    EXPECT_EQ(screen.At(40, 0), PURE_BLACK);

    list.Find("view")->transform.SetAnchoredPosition({0, 100});
    list.Find("view/model")->Get<WorldSprite>()->color = {0, 0, 1, 1};
    EXPECT_EQ(screen.At(0, 90), PURE_RED);
    EXPECT_EQ(screen.At(0, 110), PURE_BLACK);
    list.Find("view")->Get<ModelView>()->Redraw();
    EXPECT_EQ(screen.At(0, 90), PURE_BLUE);
}

TEST(Space, ShadersCompileAndTheDriverFindsNoFault) {
    DrawnSpace screen;
    std::vector<std::string> logged;
    const LogSink former = SetLogSink([&](LogLevel, std::string_view text) { logged.emplace_back(text); });
    for (const char* name : {"Sprite", "Painted", "Trophy", "Baked", "Unbaked"}) {
        const MeshMaterial material(name);
        DrawQueue queue(View::LookingAt({0, 5, 0}, {0, 5, -30}, {}, {32, 32}));
        queue.Add(Mesh::Everything(), material);
        while (!screen.world.Shared<Space>().Rehearse(queue)) {}
    }
    Camera& camera = *screen.Put(FLAT_CAMERA).Get<Camera>();
    for (const auto& [name, edges] : base::Names(Camera::Edges{})) {
        camera.edges = edges;
        camera.sharpTo += 5;
        screen.display.Screenshot();
    }
    SetLogSink(former);
    EXPECT_THAT(logged, testing::IsEmpty());
}

TEST(Space, ARayHitsTheNearestColliderOfItsLayers) {
    NameLayers({"Ignore Raycast", "Far"});
    Screen screen;
    const auto put = [&](const std::string& text) -> Object& { return screen.Make(text, screen.world.Root()); };
    const Camera& camera = *put("<object position='0 0 -10'><Camera/></object>").Get<Camera>();
    put("<object layer='Ignore Raycast' position='1.5 0 -5'><BoxCollider/></object>");
    Object& near = put("<object position='3 0 0' rotation='0 90 0' scale='2'><BoxCollider/></object>");
    Object& far = put("<object layer='Far' position='0 0 10'><MeshRenderer/><MeshCollider/></object>");
    MeshData triangle;
    triangle.AddTriangle({.position = {4, -1, 0}}, {.position = {6, 2, 0}}, {.position = {8, -1, 0}});
    far.Get<MeshRenderer>()->SetMesh(std::make_shared<Mesh>(triangle));

    const Ray ray = camera.ScreenPointToRay(camera.WorldToScreenPoint({3, 0, 0}));
    const auto hit = Collider::Raycast(screen.world, ray, 100);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->object.Get(), &near);
    EXPECT_NEAR(hit->point.z, -1, 1e-3);
    EXPECT_EQ(Collider::Raycast(screen.world, ray, 100, LayerMask({"Far"}))->object.Get(), &far);
    EXPECT_FALSE(Collider::Raycast(screen.world, ray, 5));
    EXPECT_FALSE(Collider::Raycast(screen.world, camera.ScreenPointToRay({400, 300}), 100));
}

TEST(Space, ACanvasInTheWorldTakesTapsWhereTheCameraShowsIt) {
    PointerScreen screen;
    Object& camera = screen.Make(FLAT_CAMERA, screen.world.Root());
    Object& sign = screen.Make(R"(<object position="2 1 0" scale="0.01"><Canvas space="World" reference="800 600"/>
        <GraphicRaycaster/><object name="button" size="40"><Image/><Button/></object></object>)",
                               screen.world.Root());
    int clicks = 0;
    sign.Find("button")->Get<Button>()->OnClick.Do(&sign, [&] { ++clicks; });
    screen.Frame();
    screen.Click({615, 415});
    screen.Click({625, 400});
    EXPECT_EQ(clicks, 1);
    camera.transform.SetLocalPosition({0, 0, 5});
    screen.Frame();
    screen.Click({600, 400});
    EXPECT_EQ(clicks, 1) << "it lies behind the camera";
}

TEST(Space, ASkinKeepsAJointThickAndTakesItsShapes) {
    MeshData arm;
    arm.AddTriangle({.position = {0, 1, 0}}, {.position = {1, 1, 0}}, {.position = {2, 1, 0}});
    arm.influences = {{{0}}, {{0, 1}, {.5f, .5f, 0, 0}}, {{1}}};
    arm.shapes = {{vec3(0, 1, 0), vec3(0), vec3(0)}};
    const MeshRef mesh = std::make_shared<Mesh>(MeshData::Decode(arm.Encode()));
    Skin skin;
    skin.SetRestPose(std::vector<BonePlace>{{}, {{1, 0, 0}}});
    skin.SetPose(std::vector<BonePlace>{{}, {{1, 0, 0}, FromEuler({90, 0, 0})}});
    skin.SetShapeWeight(0, .5f);

    const MeshRef bent = skin.Bent(mesh);
    const vec3 expected[] = {{0, 1.5f, 0}, {1, std::sqrt(.5f), std::sqrt(.5f)}, {2, 0, 1}};
    for (size_t i = 0; i < 3; ++i) EXPECT_LT(glm::distance(bent->Data().vertices[i].position, expected[i]), 1e-4) << i;
    const uint64_t stamp = bent->Stamp();
    EXPECT_EQ(skin.Bent(mesh)->Stamp(), stamp) << "the same pose costs nothing";
}

TEST(Space, ADamagedMeshIsRefused) {
    MeshData mesh;
    mesh.AddTriangle({}, {}, {});
    const std::string file = mesh.Encode();
    EXPECT_THROW(MeshData::Decode(file.substr(0, file.size() - 9)), std::runtime_error);
    mesh.indices[2] = 3;
    EXPECT_THROW(MeshData::Decode(mesh.Encode()), std::runtime_error);
}

}  // namespace
}  // namespace platform
