#include "app/EventManager.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "base/Random.h"
#include "model/Settings.h"
#include "platform/animation/ClipPlayer.h"
#include "tests/ui/WidgetRig.h"
#include "ui/hints/HintsController.h"
#include "ui/sound/SoundManager.h"
#include "ui/widgets/CustomInput.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/ScrollRectNested.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/widgets/TapEffect.h"
#include "ui/widgets/UIParticles.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Widgets = WidgetRig;

// Names each view after the index that it shows.
struct Numbers : Target, IDynamicScrollViewDataSource {
    explicit Numbers(DynamicScrollView& list) : list(list) {}
    int ItemCount() const override { return count; }
    Component& GetItem() override { return list.Content().AddChild("").Add<Image>(); }
    void ReturnItem(Component& view) override { view.GetObject().Destroy(); }
    void UpdateItem(int index, Component& view) override {
        view.GetObject().name = ToText(index);
        ++updates;
    }
    DynamicScrollView& list;
    int count = 1000, updates = 0;
};

TEST_F(Widgets, AListAlwaysHasTheRightViewsInSightAndFillsFew) {
    auto& list = *Make(R"(<use template="RecyclingList" size="900 450">
        <DynamicVScrollView _itemSize="100" _columns="3" _topPadding="150"/></use>)")
                      .Get<DynamicScrollView>();
    Numbers numbers(list);
    list.Init(numbers);
    const auto expectFilled = [&] {
        const Rect view = PlaceOf(list.Transform());
        for (int index = 0; index < numbers.count; ++index) {
            const float top = view.max.y - list.ContentAnchoredPosition() - 150 - static_cast<float>(index / 3) * 100;
            if (top <= view.min.y || top - 100 >= view.max.y) continue;
            const auto views = list.ActiveItems();
            const auto item = std::ranges::find(views, ToText(index), [](Component* c) { return c->GetObject().name; });
            ASSERT_NE(item, views.end()) << index << " at " << list.ContentAnchoredPosition();
            EXPECT_NEAR(PlaceOf((*item)->Transform()).max.y, top, .1);
            EXPECT_NEAR(PlaceOf((*item)->Transform()).min.x, view.min.x + static_cast<float>(index % 3) * 304, .1);
        }
    };
    for (const float position : {0, -110, -260, -349, -351, -340, -20000, -19990, -19700, -33100, -5, -900}) {
        numbers.updates = 0;
        list.SetContentAnchoredPosition(position);
        Run(.02);
        expectFilled();
        EXPECT_LE(numbers.updates, 21);
    }
    list.Transform().SetSize(Axis::VERTICAL, 1000);
    Run(.02);
    expectFilled();
    list.ScrollTo(999);
    numbers.count = 4;
    list.UpdateData();
    EXPECT_EQ(list.ActiveItems().size(), 4u);
    list.Clear();
    EXPECT_THAT(list.Content().Children(), IsEmpty());
}

TEST_F(Widgets, FocusLeavesOneRowAboveAndNoGapBelow) {
    auto& scroll = *Make("<object size='300'><ScrollRect/><object name='content' at='top' size='300 1000'/></object>")
                        .Get<ScrollRect>();
    for (const auto& [index, y] : {std::pair(1, 0), {9, 300}, {18, 700}}) {
        FocusOn(scroll, index, 2, nullptr, 19);
        EXPECT_EQ(scroll.Content()->AnchoredPosition().y, y);
    }
}

TEST_F(Widgets, TabsSlideByOnePageAndKeepTheirHighlight) {
    auto& menu = *Make(R"(<use template="TabsMenu" margins="460 0 460 0">
        <at path="bar"><use template="MenuTab"/><use template="MenuTab"/><use template="MenuTab"/><use template="MenuTab"/></at>
        <at path="view/pages"><use template="TabPage"/><use template="TabPage"/><use template="TabPage"/><use template="TabPage"/></at>
        </use>)")
                      .Get<TabsMenu>();
    std::vector<int> selected;
    int moves = 0;
    menu.OnSelectContentTab.Do(this, [&](int index) { selected.push_back(index); });
    menu.OnTabMoveComplete.Do(this, [&](Object*) { ++moves; });
    const auto leftOf = [&](int page) { return PlaceOf(*menu.Contents[page]).min.x - PlaceOf(menu.Transform()).min.x; };
    Run(.1);
    for (const int index : {3, 1, 2, 0, 3}) {
        const int before = menu.CurrentIndex();
        Click(menu.Buttons[index]->GetObject());
        Run(.5);
        EXPECT_NEAR(leftOf(index), 0, .1);
        EXPECT_NEAR(leftOf(before), index > before ? -1000 : 1000, .1);
        const vec2 highlight = PlaceOf(menu.GetObject().Find("bar/highlight")->transform).max;
        EXPECT_LT(glm::distance(highlight, PlaceOf(menu.Buttons[index]->Transform()).max), .1);
    }
    EXPECT_EQ(moves, 5);
    menu.Transform().SetSize(Axis::HORIZONTAL, 1400);
    Run(.1);
    EXPECT_NEAR(leftOf(3), 0, .1);

    menu.SelectMenu(3);
    EXPECT_FALSE(menu.MoveToMenu(3));
    EXPECT_TRUE(menu.MoveToMenu(1));
    menu.SelectMenu(1, true, true);
    EXPECT_NEAR(leftOf(1), 0, .1);
    EXPECT_THAT(selected, ElementsAre(3, 1, 2, 0, 3, 1));
}

TEST_F(Widgets, ATabCanBeChosenBeforeTheMenuIsFirstShown) {
    auto& menu = *Make(R"(<use template="TabsMenu" active="false">
        <at path="bar"><use template="MenuTab"/><use template="MenuTab"/></at>
        <at path="view/pages"><use template="TabPage"/><use template="TabPage"/></at></use>)")
                      .Get<TabsMenu>();
    menu.SelectMenu(1, true);
    menu.GetObject().SetActive(true);
    Run(.1);
    EXPECT_NEAR(PlaceOf(*menu.Contents[1]).min.x, 0, .1);
    Click(menu.Buttons[0]->GetObject());
    EXPECT_EQ(menu.CurrentIndex(), 0);
    Click(menu.Buttons[1]->GetObject());
    EXPECT_EQ(menu.CurrentIndex(), 1);
}

TEST_F(Widgets, ABadgeShowsRedBeforeGreenAndHearsOnlyWhatItIsToldTo) {
    auto& badge = *Make("<use template='NotificationIcon'/>").Get<NotificationIcon>();
    const struct {
        int red, green;
        std::string text, shown;
        bool isRed;
    } cases[] = {{3, 5, "", "3", true}, {0, 2, "", "2", false}, {-1, -1, "!", "!", false}, {1, 0, "!", "!", true}};
    for (const auto& one : cases) {
        for (int i = 0; i < 10; ++i) badge.SetValue(one.red, one.green, one.text), Run(.04);  // Never starts anew.
        EXPECT_THAT(TextsOf(badge.GetObject()), ElementsAre(one.shown));
        EXPECT_EQ(badge.GetObject().Find("counter")->Get<Graphic>()->GetColor().a, 1);
        EXPECT_EQ(badge.Get<Image>()->GetColor() == GameColorPalette::GetColor("danger"), one.isRed);
    }
    int asked = 0;
    badge.SetUpdateNotificationAction([&](int&, int&, std::string&) { ++asked; });
    const auto raiseAll = [&] {
        asked = 0;
        EventManager::CallEvent(InGameEvent::UpdateNotificationIcon);
        EventManager::CallEvent(InGameEvent::ReferralsShown);
        game.Ask(ServerCmd::WorldTournamentSchedule);
        return asked;
    };
    badge.SetEvents({InGameEvent::ReferralsShown});
    badge.SetServerEvents({ServerCmd::WorldTournamentSchedule});
    EXPECT_EQ(raiseAll(), 3);
    EXPECT_EQ(badge.Get<CanvasGroup>()->Alpha(), 0);
    badge.ClearListeners();
    badge.SetEvents({InGameEvent::ReferralsShown});
    EXPECT_EQ(raiseAll(), 1);
    badge.ManualUpdate = true;
    EXPECT_EQ(raiseAll(), 0);
}

TEST_F(Widgets, PressesBecomeTapsDoubleTapsAndLongTaps) {
    auto& gestures = *Make("<object><Image/><AdvancedInputScript/></object>").Get<AdvancedInputScript>();
    std::string heard;
    for (const auto& [event, sign] : {std::pair(&gestures.OnTap, 't'),
                                      {&gestures.OnDoubleTap, 'd'},
                                      {&gestures.OnLongTapStart, '('},
                                      {&gestures.OnLongTap, 'L'},
                                      {&gestures.OnLongTapEnd, ')'}})
        event->Do(this, [&heard, sign](PointerEventData&) { heard += sign; });
    const struct {
        int presses;
        double held;
        float moved;
        const char* expected;
    } cases[] = {{1, 0, 0, "t"}, {2, 0, 0, "d"}, {1, .3, 0, "(t"}, {1, 1, 0, "(L)"}, {1, 0, 6, ""}, {1, 1, 6, "(L"}};
    for (const auto& [presses, held, moved, expected] : cases) {
        for (int i = 0; i < presses; ++i) {
            Press({960, 540});
            Run(held);
            Signal(Input::MoveTo{{960 + moved, 540}});
            Release();
        }
        Run(1);
        EXPECT_EQ(std::exchange(heard, ""), expected);
    }
    EXPECT_EQ(Game::TapEffectSpawner->GetObject().Children().size(), 3u);  // The sample, and two for the double tap.
}

class Nested : public WidgetRig {
protected:
    // How far the inner and the outer content went.
    std::pair<vec2, vec2> Drag(vec2 first, vec2 then) {
        const vec2 start(960, 540), innerWas = inner.Content()->AnchoredPosition();
        const vec2 outerWas = outer.Content()->AnchoredPosition();
        Press(start);
        Signal(Input::MoveTo{start + first});
        Signal(Input::MoveTo{start + first + then});
        Release();
        return {inner.Content()->AnchoredPosition() - innerWas, outer.Content()->AnchoredPosition() - outerWas};
    }
    Object& made = Make(R"(<object name="outer" size="600">
        <ScrollRect horizontal="true" inertia="false" movement="Clamped" content="page"/>
        <object name="page" size="3000"><object name="inner" size="500"><Image/>
          <ScrollRectNested ParentScrollRect="outer" horizontal="true" vertical="false" inertia="false" content="row"/>
          <object name="row" at="left" size="2000 500"/></object></object></object>)");
    ScrollRect &outer = *made.Get<ScrollRect>(), &inner = *made.Find("page/inner")->Get<ScrollRect>();
};

TEST_F(Nested, ADragBelongsWholeToTheViewThatCanFollowItsStart) {
    EXPECT_EQ(Drag({20, 0}, {-50, 0}), std::pair(vec2(0), vec2(-50, 0)));
    EXPECT_EQ(Drag({-20, 0}, {-50, 0}), std::pair(vec2(-50, 0), vec2(0)));
    EXPECT_EQ(Drag({20, 0}, {10, 0}), std::pair(vec2(10, 0), vec2(0)));
    EXPECT_EQ(Drag({5, 20}, {0, 30}), std::pair(vec2(0), vec2(0, 30)));
    Signal(Input::Wheel{{0, -1}});
    EXPECT_GT(outer.Content()->AnchoredPosition().y, 30);
}

TEST_F(Nested, TheTutorialCanForbidDragsWheelAndOtherButtons) {
    CustomInputSystem::DisableLeftMouseDrag = CustomInputSystem::DisableScroll = true;
    CustomInputSystem::DisableMouseRightButton = true;
    Press({960, 540}, PointerButton::RIGHT);
    Release(PointerButton::RIGHT);
    EXPECT_EQ(Game::TapEffectSpawner->GetObject().Children().size(), 1u);
    Signal(Input::Wheel{{0, -1}});
    Drag({5, 20}, {0, 30});
    EXPECT_EQ(outer.Content()->AnchoredPosition(), vec2(0));
    game.LogOut();
    EXPECT_EQ(Drag({5, 20}, {0, 30}).second, vec2(0, 30));
}

TEST_F(Widgets, WhatComesUnderTheRestingPointerCanBeReadBeforeItIsPressed) {
    Object& made = Make(R"(<object size='600'><Window/><ScrollRect content='button'/>
        <object name='button' size='300'><Image/><Button/><object><TovikUIText key='ok' hits='false'/></object></object>
        </object>)");
    auto& label = *GetAllInChildren<TovikUIText>(made).front();
    auto& button = *made.Find("button")->Get<Button>();
    int presses = 0;
    std::string next;
    button.OnClick.Do(this, [&] {
        ++presses;
        label.SetAlias(next);
    });
    const auto press = [&](const char* thenSays) {
        next = thenSays;
        Press({960, 540});
        Release();
        return presses;
    };
    EXPECT_EQ(press("ok"), 1);
    EXPECT_EQ(press("cancel"), 2);  // As fast as he likes while it says the same.
    EXPECT_EQ(press("cancel"), 2);  // The second half of a double click.
    Run(.4);
    EXPECT_EQ(press("start_training"), 3);
    label.Format("resources/Money", 500);
    Run(1);
    EXPECT_EQ(press("start_training"), 3);
    Run(.3);
    EXPECT_EQ(press("ok"), 4);
    Run(1.2);
    Object& veil = Make("<object size='600'><Image/></object>");
    EXPECT_EQ(press("ok"), 4);
    veil.SetActive(false);
    label.SetAlias("cancel");
    EXPECT_EQ(press("ok"), 4);  // Nor does one who grew impatient while he had to wait.

    Signal(Input::Wheel{{0, -1}});  // Whoever has brought it there means it.
    EXPECT_EQ(press("ok"), 5);
    Signal(Input::Press{Key::RIGHT});
    EXPECT_EQ(press("cancel"), 6);
    Press({960, 540});  // What can't be pressed yet can be dragged.
    EXPECT_EQ(button.GetState(), Selectable::State::Highlighted);
    for (const float y : {560, 600}) Signal(Input::MoveTo{{960, y}});
    EXPECT_GT(button.Transform().AnchoredPosition().y, 0);
    Release();
    EXPECT_EQ(presses, 6);
    Press({1000, 540});  // Whoever has moved there means it too.
    Release();
    EXPECT_EQ(presses, 7);

    int answers = 0;  // To a question that has just opened there.
    const char* question =
        "<object size='600'><Window/><object name='{0}' size='300'><Image/><Button/></object></object>";
    const auto ask = [&](const char* name) {
        GetAllInChildren<Button>(Make(Format(question, name))).front()->OnClick.Do(this, [&] { ++answers; });
    };
    ask("sell");
    for (const int heard : {0, 1}) {
        Press({1000, 540});
        Release();
        EXPECT_EQ(answers, heard);
        Run(.5);
    }
    Object& animation = Make("<object size='600'><Window/><Image/></object>");
    Run(.5);
    Press({1000, 540});  // To cut it short, and on through what follows.
    Release();
    animation.SetActive(false);
    Press({1000, 540});
    Release();
    EXPECT_EQ(answers, 2);
    ask("buy");
    Game::World().Shared<Input>().Add(Input::Button{PointerButton::LEFT, true});
    game.Run(1, 1);  // Its first picture takes so long.
    Release();
    EXPECT_EQ(answers, 2);
    Make("<object size='600'><Window/><object name='card' size='300'><Image/><ClickSoundPlayer/></object></object>");
    Run(.5);
    Press({1000, 540});
    Release();
    ask("next");  // It opened the card's man.
    Press({1000, 540});
    Release();
    EXPECT_EQ(answers, 2);
}

TEST_F(Widgets, ASpunObjectComesBackToItsRestUnlessItIsTakenAgain) {
    Object& made =
        Make("<object size='600'><Image/><ObjectRotation _transform='model'/><object name='model'/></object>");
    const auto turned = [&] {
        return std::abs(std::remainder(made.Find("model")->transform.LocalEulerAngles().y, 360));
    };
    Press({960, 540});
    Signal(Input::MoveTo{{1000, 540}});
    Run(.5);
    EXPECT_NEAR(turned(), 40, .1);  // A pointer that rests turns nothing.
    Release();
    Run(1.5);
    Press({960, 540});
    Signal(Input::MoveTo{{975, 540}});
    Run(3);
    EXPECT_NEAR(turned(), 55, .1);
    Game::World().Shared<Input>().Add(Input::MoveTo{{1000, 540}});
    Release();
    Run(4);
    EXPECT_NEAR(turned(), 0, .1);
}

TEST_F(Widgets, ObjectsAreSwitchedByNamesAndWithTheMainScreen) {
    Object& made = Make(R"(<object><SceneObjectController _usePreviousState="true" _sceneObjects="a; b"/>
        <object name="a" active="false"/><object name="b"/></object>)");
    const auto states = [&] { return std::pair(made.Find("a")->IsActive(), made.Find("b")->IsActive()); };
    ObjectsEnabler enabler(made);
    enabler.SetupObjects({"a"}, {"b"});
    EXPECT_EQ(states(), std::pair(true, false));
    enabler.SetupObjects({"c"}, {});
    EXPECT_THAT(TakeProblems(), ElementsAre(testing::EndsWith("Enabling object. Object with name 'c' not found")));
    EventManager::CallEvent(InGameEvent::MainScreenHide);
    EXPECT_EQ(states(), std::pair(false, false));
    EventManager::CallEvent(InGameEvent::MainScreenShown);
    EXPECT_EQ(states(), std::pair(false, true));
}

TEST_F(Widgets, ASizeStaysBetweenItsLimits) {
    Object& made = Make("<object size='350 50'><LayoutMinMaxSize MaxWidth='300' minHeight='100'/></object>");
    Run(.02);
    EXPECT_EQ(made.transform.Size(), vec2(300, 100));
}

TEST_F(Widgets, ARainbowRunsThereAndBackAndKeepsTheAlpha) {
    Object& made = Make(R"(<object name="bar"><Image color="#00000080"/><RainbowEffect _colorsNumber="3" _time="0.99">
        <_recolorData><of _image="bar" _colors="#FF0000; #00FF00; #0000FF"/></_recolorData></RainbowEffect></object>)");
    std::string seen;
    for (int i = 0; i < 8; ++i) {
        Run(1);
        const Color color = made.Get<Image>()->GetColor();
        seen += color.r > .9 ? 'r' : color.g > .9 ? 'g' : color.b > .9 ? 'b' : '?';
        EXPECT_NEAR(color.a, .5, .01);
    }
    EXPECT_EQ(seen, "rgbbgrrg");
}

TEST_F(Widgets, DecorationsKeepTheirTimesAndLimits) {
    const RandomSource chance = SetRandomSource([] { return 0.; });  // The shimmer always rises.
    Object& made = Make(Format(R"(<object>
        <object name="ParticleSystem"><UIParticles lifeTime="0.2"/><object name="particle" active="false"><Image/></object></object>
        <object name="timed"><UIParticles/><ParticleTimer timer="1"/><object name="particle" active="false"><Image/></object></object>
        <object name="prize"><Image/><AlphaScaleV2 animationDelay="{0}" a="0.5"/></object>
        <object name="shimmer"><Image color="#FFFFFF40"/><RandomAnimationAlphaGradient speed="2"/></object>
        <object name="echo"><Text/><InheritanceAlpha gmo="shimmer"/></object>
        <object name="late"><ClipPlayer clips="Pulse" playsByItself="false"/><AnimationDelay delay="{0}"/></object>
        </object>)",
                               Game::World().clock.Now() + .5));
    const auto alphaOf = [&](const char* name) { return made.Find(name)->Get<Graphic>()->GetColor().a; };
    const auto emits = [&](const char* name) { return made.Find(name)->Get<UIParticles>()->IsEmitting(); };
    const auto plays = [&] { return made.Find("late")->Get<ClipPlayer>()->IsPlaying(); };
    Run(.4);
    EXPECT_EQ(alphaOf("prize"), 0);
    EXPECT_FALSE(emits("ParticleSystem") || plays());
    Run(.4);
    EXPECT_TRUE(emits("ParticleSystem") && emits("timed") && plays());
    Run(1);
    EXPECT_FALSE(emits("ParticleSystem") || emits("timed"));
    EXPECT_NEAR(alphaOf("prize"), 1, .01);
    EXPECT_NEAR(made.Find("prize")->transform.LocalScale().x, 1, .01);
    EXPECT_NEAR(alphaOf("shimmer"), .33, .01);
    EXPECT_EQ(alphaOf("echo"), alphaOf("shimmer"));
    SetRandomSource(chance);
}

class Sounds : public WidgetRig {
protected:
    Sounds() {
        Game::World().Shared<Speakers>().OnPlay.Do(
            this, [this](const AudioClip& clip, float) { _heard.push_back(clip.name); });
    }
    std::vector<std::string> Heard() {
        Run(.3);
        return std::exchange(_heard, {});
    }
    static std::string Loops() {
        std::string names;
        for (const AudioSource* source : GetAllInChildren<AudioSource>(Game::SoundManager->GetObject()))
            if (source->IsPlaying() && !source->IsMuted()) names += source->GetClip()->name;
        return names;
    }

private:
    std::vector<std::string> _heard;
};

TEST_F(Sounds, MusicAmbienceAndCrowdFollowTheSwitchesAndTheScene) {
    SoundManager& sound = *Game::SoundManager;
    Make("<object><MainSceneSoundManager/></object>");
    EXPECT_EQ(Loops(), "music");
    sound.SetMusicOn(false);
    EXPECT_EQ(Loops(), "ambience");
    sound.SetSoundOn(false);
    EXPECT_EQ(Loops(), "");
    sound.SetMusicOn(true);
    EXPECT_EQ(Loops(), "music");
    sound.PlayBgSound(false);
    EXPECT_EQ(Loops(), "");
    EXPECT_FALSE(Game::Settings().SoundOn());
    sound.SetSoundOn(true);
    EXPECT_EQ(Loops(), "crowd");
    sound.StopMatchBgSound();
    EXPECT_EQ(Loops(), "");

    for (const auto& [name, resource] : Names(ResourceNames{}))
        if (name.ends_with("Sound") && resource != ResourceNames::NoSound) {
            EXPECT_TRUE(Game::AssetsManager().GetSound(resource)) << name;
        }
}

TEST_F(Sounds, ControlsAndPopupsAreHeardAtTheirMoments) {
    Object &button = Make("<use template='Button'/>"), &tab = Make("<use template='Tab' position='500 0'/>");
    Click(button);
    button.Get<TovikUIButton>()->SetDisabledInteractable();
    Click(button);
    Click(tab);
    Click(tab);
    EXPECT_THAT(Heard(), ElementsAre("ui/click", "ui/tap"));

    WindowsManager::OpenPopup("error", {}, {.openSound = ResourceNames::NopeSound});
    EXPECT_THAT(Heard(), ElementsAre("ui/nope"));
    WindowsManager::OpenPopup("retry");  // Takes its place without a sound.
    EXPECT_THAT(Heard(), IsEmpty());
    windows.Confirm();
    EXPECT_THAT(Heard(), ElementsAre("ui/close"));
    Game::SoundManager->SetSoundOn(false);
    Click(tab);
    EXPECT_THAT(Heard(), IsEmpty());
}

}  // namespace
}  // namespace client
