#include "platform/animation/ClipPlayer.h"
#include "platform/audio/Speakers.h"
#include "tests/ui/WidgetRig.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TabsMenu.h"

namespace client {
namespace {

using Effects = WidgetRig;

TEST_F(Effects, BannersRestAndMoveOnByOneWithoutEnd) {
    const auto& image = *Make(R"(<object name="board"><RawImage/>
        <BannersScroller _bannersMesh="board" _strip="flags/de" _yOffset="0.25" _duration="0.2" _delay="0.8"/></object>)")
                             .Get<RawImage>();
    Run(.4);
    EXPECT_TRUE(image.GetTexture());
    for (const float offset : {0.f, .25f, .5f, .75f, 1.f, .25f}) {
        EXPECT_TRUE(image.UvRect() == (Rect{{0, offset}, {1, offset + .25f}})) << offset;
        Run(1);
    }
}

TEST_F(Effects, TheEndPlaysTheLastClipBackwardsWithItsListedSounds) {
    std::vector<std::string> heard;
    Game::World().Shared<Speakers>().OnPlay.Do(this, [&](const AudioClip& clip, float) { heard.push_back(clip.name); });
    Object& made = Make(R"(<object><ClipPlayer/><AnimationTheEnd delay="0.5"/>
        <SoundListAnimationPlayer _soundList="NopeSound"/></object>)");
    ClipPlayer& player = *made.Get<ClipPlayer>();
    player.SetClips(ClipSet::Read("test", R"(<clips>
        <clip name="Idle" length="1" loop="true"><curve of="y" keys="0: 0; 1: 10"/></clip>
        <clip name="Come" length="1"><curve of="x" keys="0: -100; 1: 0"/>
          <event time="0.5" call="PlaySoundNum" with="NopeSound"/><event time="0.6" call="PlaySoundNum" with="Click2Sound"/>
        </clip></clips>)"));
    player.Play();
    Run(1);
    EXPECT_NEAR(made.transform.AnchoredPosition().x, -50, 6);
    Run(1);
    EXPECT_EQ(made.transform.AnchoredPosition().x, -100);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_THAT(heard, testing::ElementsAre("ui/nope"));
}

TEST_F(Effects, APanelSlidesOnlyWhileItIsShown) {
    Object& made = Make("<object><TweenPosition _startPos='0 -200 0' _endPos='0 40 0' _duration='0.5'/></object>");
    TweenPosition& slide = *made.Get<TweenPosition>();
    slide.PlayBackward();
    Run(.2);
    slide.PlayForward();
    EXPECT_EQ(made.transform.AnchoredPosition().y, -200);
    Run(.6);
    made.SetActive(false);
    slide.PlayBackward();
    Run(.6);
    EXPECT_EQ(made.transform.AnchoredPosition().y, 40);
}

TEST_F(Effects, TabsOverAFixedRowStopAtItsEndAndCrossFadeTheirBackgrounds) {
    Object& made = Make(R"(<object size="1000 600">
        <object name="a"><CanvasGroup/></object><object name="b"><CanvasGroup/></object><object name="c"><CanvasGroup/></object>
        <object name="menu" at="stretch"><TabsMenu _scrollTransitionController="view" _movingSelectedBg="highlight"/>
          <use template="TabBar"><object name="highlight"><LayoutElement ignoreLayout="true"/><Image/></object>
            <use template="MenuTab"><MenuTabButton _windowBg="a"/></use>
            <use template="MenuTab"><MenuTabButton _windowBg="b"/></use>
            <use template="MenuTab"><MenuTabButton _windowBg="c"/></use></use>
          <object name="view" at="stretch"><ContentTransitionController _panel="row" _viewPort="view" PositionOffset="-20"/>
            <object name="row" at="left" size="2000 400"><object at="left"/><object at="left" position="700 0"/>
              <object at="left" position="1600 0"/></object></object></object></object>)");
    TabsMenu& menu = *made.Find("menu")->Get<TabsMenu>();
    const auto rowX = [&] { return made.Find("menu/view/row")->transform.AnchoredPosition().x; };
    const auto alpha = [&](const char* name) { return made.Find(name)->Get<CanvasGroup>()->Alpha(); };
    const auto alphas = [&] { return vec3(alpha("a"), alpha("b"), alpha("c")); };
    EXPECT_EQ(alphas(), vec3(1, 0, 0));
    menu.SelectMenu(1);
    Run(.5);
    EXPECT_TRUE(alpha("a") == 1 && alpha("b") > 0 && alpha("b") < 1);
    EXPECT_EQ(made.Find("b")->SiblingIndex(), 2u);
    menu.SelectMenu(2);
    Run(1.1);
    EXPECT_EQ(alphas(), vec3(0, 0, 1));
    EXPECT_EQ(rowX(), -1000);
    menu.SelectMenu(1, true);
    EXPECT_EQ(alphas(), vec3(0, 1, 0));
    EXPECT_EQ(rowX(), -680);
}

}  // namespace
}  // namespace client
