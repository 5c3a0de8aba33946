#include "base/Content.h"
#include "platform/animation/Animator.h"
#include "platform/animation/ClipPlayer.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Hearer : Component {
    void Describe(Description& d) override { d.FIELDS(&Hearer::Hear, &Hearer::Hide); }
    void Hear(int number) { heard.push_back(number); }
    void Hide() { GetObject().SetActive(false); }
    std::vector<int> heard;
};
const Registered<Hearer> hearer("Hearer");

constexpr const char* CLIPS = R"(<clips>
  <clip name="Open"><curve path="panel" of="x" keys="0: 10; 1: 110"/>
    <event time="0" call="Hear" with="1"/><event time="1" call="Hear" with="2"/></clip>
  <clip name="Idle" length="1" loop="true"><event time="0.5" call="Hear" with="3"/></clip>
  <clip name="Close"><curve path="panel" of="x" keys="0: 0"/><curve path="missing" of="alpha" keys="0: 0"/>
    <event time="1" call="Hide"/><event time="1" call="Hear" with="4"/></clip>
  <transition to="Close" when="close; !busy; level>2" fade="0.5"/>
  <transition from="Open" to="Idle"/>
</clips>)";

template <class Player>
struct Stage {
    Stage() { player.SetClips(ClipSet::Read("test", CLIPS)); }
    float X() const { return panel.transform.AnchoredPosition().x; }
    std::vector<int> Heard(double seconds) {
        world.Frame(seconds);
        return std::exchange(listener.heard, {});
    }
    World world;
    Object& object = world.Root().AddChild("window");
    Object& panel = object.AddChild("panel");
    Hearer& listener = object.Add<Hearer>();
    Player& player = object.Add<Player>();
};

TEST(Animator, PlaysThroughItsStatesAndCallsWhatItPasses) {
    Stage<Animator> stage;
    EXPECT_THAT(stage.Heard(.25), ElementsAre(1));
    EXPECT_EQ(stage.X(), 35);
    stage.player.SetSpeed(2);
    EXPECT_THAT(stage.Heard(.5), ElementsAre(2));
    EXPECT_EQ(stage.X(), 110);
    EXPECT_THAT(stage.Heard(.375), ElementsAre(3));
    EXPECT_THAT(stage.Heard(.25), IsEmpty());
    EXPECT_THAT(stage.Heard(.25), ElementsAre(3));
}

TEST(Animator, SamplesWithoutEvents) {
    Stage<Animator> stage;
    stage.player.Play("Open", .5f);
    stage.player.Advance(0);
    EXPECT_EQ(stage.X(), 60);
    stage.player.Play("Open", 1);
    EXPECT_THAT(stage.Heard(.1), IsEmpty());
    EXPECT_EQ(stage.X(), 110);
}

TEST(Animator, ATriggerWaitsForItsOtherConditionsAndDeactivationResetsAll) {
    Stage<Animator> stage;
    stage.player.SetTrigger("close");
    stage.player.SetBool("busy", true);
    stage.player.SetFloat("level", 3);
    stage.Heard(.5);
    EXPECT_EQ(stage.player.StateName(), "Open");
    stage.player.SetBool("busy", false);
    stage.Heard(.25);
    EXPECT_EQ(stage.X(), 30) << "half way through the fade";
    EXPECT_EQ(stage.player.GetFloat("close"), 0);
    EXPECT_THAT(stage.Heard(1), IsEmpty()) << "nothing is called after the event that hides it";
    ASSERT_FALSE(stage.object.IsActive());
    stage.object.SetActive(true);
    EXPECT_EQ(stage.X(), 10);
    EXPECT_EQ(stage.player.GetFloat("level"), 0);
}

TEST(Animator, PausesWhileSwitchedOff) {
    Stage<Animator> stage;
    stage.Heard(.25);
    stage.player.SetEnabled(false);
    stage.Heard(.25);
    stage.player.SetEnabled(true);
    stage.Heard(.25);
    EXPECT_EQ(stage.X(), 60);
}

TEST(ClipPlayer, PlaysBackwardsFromAGivenTimeAndStopsAtTheEnd) {
    Stage<ClipPlayer> stage;
    ClipPlayer::State& state = *stage.player.FindState("Open");
    state.speed = -1;
    state.time = state.Length();
    ASSERT_TRUE(stage.player.Play());
    stage.Heard(.25);
    EXPECT_EQ(stage.X(), 85);
    EXPECT_THAT(stage.Heard(2), ElementsAre(1));
    EXPECT_EQ(stage.X(), 10);
    EXPECT_FALSE(stage.player.IsPlaying());
    EXPECT_FALSE(stage.player.Play("Unknown"));
}

TEST(ClipSet, NamesTheLineOfAMistake) {
    for (const std::string line :
         {"<clip name='a'><curve of='weight' keys='0: 1'/></clip>",
          "<clip name='a'><curve of='x' keys='1: 1; 0: 2'/></clip>",
          "<clip name='a'><curve of='color' keys='0: 1'/></clip>",
          "<clip name='a' length='1'><event time='2' call='b'/></clip>", "<clip name='a'/><transition to='b'/>"})
        EXPECT_THAT([&] { ClipSet::Read("test", "<clips>\n" + line + "</clips>"); },
                    testing::ThrowsMessage<std::runtime_error>(testing::StartsWith("test.xml:2:")))
            << line;
}

TEST(ClipSet, EveryFileOfTheContentCanBeRead) {
    for (const auto& file : ContentFiles("clips", ".xml"))
        EXPECT_TRUE(ClipSet::Find(file.lexically_relative(ContentPath("clips")).replace_extension().string())) << file;
}

}  // namespace
}  // namespace platform
