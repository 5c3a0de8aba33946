#include "platform/scene/Application.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

std::string sceneSteps;

class SceneTeller : public Component {
public:
    void Awake() override { sceneSteps += GetObject().name + ".wake "; }
    void Start() override { sceneSteps += GetObject().name + ".start "; }
    void OnDestroy() override { sceneSteps += GetObject().name + ".end "; }
};
const Registered<SceneTeller> registeredSceneTeller("SceneTeller");

class ScenesTest : public testing::Test, public Target {
protected:
    ScenesTest() {
        sceneSteps.clear();
        scenes.SetSource([this](const std::string& name) -> const Object& { return templates.Get(name); });
        scenes.OnLoaded.Do(this, [](const std::string& name) { sceneSteps += "loaded:" + name + " "; });
    }
    Templates templates{[](const std::string& name) {
        if (name != "A" && name != "B") throw std::runtime_error("none");
        return "<object name='" + name + "'><object name='root" + name +
               "' tag='Root'><SceneTeller/></object></object>";
    }};
    World world;
    Scenes& scenes = world.Shared<Scenes>();
};

TEST_F(ScenesTest, TheNextOneTakesThePlaceOfTheLast) {
    scenes.Load("A");
    EXPECT_EQ(scenes.Active(), nullptr);
    world.Frame(0);
    EXPECT_EQ(std::exchange(sceneSteps, {}), "rootA.wake loaded:A ");
    scenes.Load("B");
    world.Frame(0);
    EXPECT_EQ(std::exchange(sceneSteps, {}), "rootA.start rootA.end rootB.wake loaded:B ");
    EXPECT_EQ(scenes.ActiveName(), "B");
    EXPECT_EQ(FindByName(world, "rootA"), nullptr);

    scenes.Keep(*FindByTag(world, "Root"));
    scenes.Load("C");  // There is no such scene: a line in the log.
    world.Frame(0);
    EXPECT_EQ(scenes.ActiveName(), "B");
    scenes.Load("A");
    world.Frame(0);
    EXPECT_EQ(std::exchange(sceneSteps, {}), "rootB.start rootA.wake loaded:A ");
    EXPECT_EQ(FindAllByTag(world, "Root").size(), 2u);
}

TEST_F(ScenesTest, ASlowOneTellsHowFarItIs) {
    const auto loading = scenes.LoadSlowly("A");
    float last = -1;
    int frames = 0;
    for (; loading; ++frames) {
        EXPECT_GT(loading->progress, last);
        last = loading->progress;
        world.Frame(0);
    }
    EXPECT_GT(frames, 1);
    EXPECT_EQ(last, 1);
    EXPECT_EQ(scenes.ActiveName(), "A");
}

TEST(Application, RunsUntilSomebodyQuits) {
    World world;
    auto& application = world.Shared<Application>();
    application.SetFrameRate(1000);
    Target owner;
    bool heard = false;
    application.OnQuit.Do(&owner, [&heard] { heard = true; });
    world.At(World::Step::INPUT, [&] {
        if (world.clock.Frame() == 20) application.Quit();
    });
    application.Run();
    EXPECT_TRUE(heard);
    EXPECT_EQ(world.clock.Frame(), 20);
    EXPECT_GT(world.clock.RealNow(), 0.015);
}

}  // namespace
}  // namespace platform
