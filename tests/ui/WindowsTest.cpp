#include "app/EventManager.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/InputField.h"
#include "tests/app/TestGame.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/CanvasHolder.h"
#include "ui/windows/WindowsQueue.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using Calls = std::vector<std::string>;
Calls calls;
std::map<std::string, std::function<void()>> hooks;  // By "activate Shop" or "close Shop".

template <class Base>
struct Telling : Base {
    void Tell(const char* what, const WindowArgs& args) {
        calls.push_back(what + (" " + ToText(this->prefabName)) +
                        (args.IsEmpty() ? "" : " " + ToText(args.Get<int>(0))));
        this->ActivateWindow();
    }
    void OnActivateWindow() override { Hook("activate"); }
    void Close(bool removeFromStack) override {
        Hook("close");
        Base::Close(removeFromStack);
    }
    void Hook(const char* what) {
        if (const auto hook = hooks.find(what + (" " + ToText(this->prefabName))); hook != hooks.end()) hook->second();
    }
    void Open() override { Tell("open", {}); }
    void Open(const WindowArgs& args) override { Tell("open", args); }
    void ReOpen(const WindowArgs& args) override { Tell("reopen", args); }
    void Configure(const WindowsConfig& config) override { tab = config.Get<int>(0); }
    std::optional<WindowsConfig> GetConfig() override { return WindowsConfig::Of(std::exchange(tab, 0)); }
    int tab = 0;
};
using Screen = Telling<Window>;
const Registered<Screen> screen("TestScreen");
const Registered<Telling<BasePopupWindow>> sheet("TestSheet");

struct Bars : Component, IMainHud, IBottomMenu {
    void HideItemsNow() override {}
    void FadeInItems() override {}
    void CloseMainMenu() override {}
    void SetFullState(bool) override {}
    void SetToggle(PrefabNames, bool) override {}
    void SelectHome() override { ++homes; }
    int homes = 0;
};
const Registered<Bars> bars("TestBars");

constexpr auto A = PrefabNames::Shop, B = PrefabNames::TeamWindow, POPUP = PrefabNames::SettingsWindow,
               TWO = PrefabNames::PlayerProfileWindow, MISSING = PrefabNames::ReplaysWindow;

class Windows : public testing::Test, public Target {
protected:
    Windows() {
        calls.clear();
        hooks.clear();
        manager.SetSource([this](const std::string& name) -> const Object& { return templates.Get(name); });
        game.world.Shared<Scenes>().SetSource(
            [this](const std::string&) -> const Object& { return templates.Get("Scene"); });
        EventManager::AddEventListener({InGameEvent::MainScreenHide, InGameEvent::MainScreenShown}, this,
                                       &Windows::Hear);
        Enter("Main");
    }
    void Hear(const CallEventArgs& args) { events.push_back(ToText(args.Event)); }
    void Enter(const std::string& scene) {
        manager.OnSceneClose();
        game.world.Shared<Scenes>().Load(scene);
        game.Run(.2);
    }
    void Press(Key key) {
        game.Run(.5);
        game.world.Shared<Input>().Add(Input::Press{key});
        game.Run(.5);
    }
    std::vector<PrefabNames> Stack() {
        std::vector<PrefabNames> names;
        for (const auto& item : manager.StackOf("Main")) names.push_back(item->Name);
        return names;
    }
    static std::string Read(const std::string& name) {
        if (name == "Scene")
            return R"(<object><object name="canvas"><Canvas/><CanvasHolder _rootPanelTransform="root"/>
                <object name="root"><object name="hud"><TestBars/></object><object name="bottomMenu"><TestBars/></object>
                </object></object></object>)";
        if (name == ToText(A))
            return R"(<use template="ScreenFrame"><TestScreen FullScreen="true" hideElements="Hud"/></use>)";
        if (name == ToText(B)) return R"(<use template="ScreenFrame"><TestScreen FullScreen="true"/></use>)";
        if (name == ToText(POPUP)) return R"(<use template="PopupFrame"><TestSheet/></use>)";
        if (name == ToText(TWO)) return R"(<use template="PanelFrame"><TestScreen/><TestSheet/></use>)";
        for (const char* folder : {"frames/", "widgets/", "windows/"})
            if (const auto text = ReadAsset("templates/" + (folder + name) + ".xml"); text && name != ToText(MISSING))
                return *text;
        throw std::runtime_error(name);
    }

    Templates templates{&Read};
    TestGame game;
    WindowsManager& manager = Game::WindowsManager();
    WindowsQueue& queue = Game::WindowsQueue();
    Calls events;
};

TEST_F(Windows, ComeBackOneByOneWithTheirArgumentsAndState) {
    const auto first = manager.OpenWindow<Screen>(A, 7);
    first->tab = 2;
    manager.OpenWindow(POPUP, 8);
    manager.OpenWindow(B);
    EXPECT_FALSE(first->IsActive());
    EXPECT_THAT(Stack(), ElementsAre(A, POPUP, B));

    calls.clear();
    Press(Key::ESCAPE);
    EXPECT_THAT(calls, ElementsAre("reopen SettingsWindow 8"));
    Press(Key::ESCAPE);
    EXPECT_EQ(calls.back(), "reopen Shop 7");
    EXPECT_EQ(first->tab, 2);
    EXPECT_THAT(events, ElementsAre("MainScreenHide"));
    Press(Key::ESCAPE);
    EXPECT_THAT(events, ElementsAre("MainScreenHide", "MainScreenShown"));
    EXPECT_FALSE(manager.HasOpenedWindow(false));
}

TEST_F(Windows, AFullScreenLiesBeneathTheHudAndDecidesOnIt) {
    Object& hud = *FindByName(game.world, "hud");
    const auto window = manager.OpenWindow(A);
    EXPECT_FALSE(hud.IsActive());
    EXPECT_EQ(window->GetObject().SiblingIndex() + 1, hud.SiblingIndex());
    game.Run(.5);
    window->GetObject().Find("header/back")->Get<Button>()->Press();
    game.Run(.5);
    EXPECT_TRUE(hud.IsActive());
    EXPECT_EQ(FindByName(game.world, "bottomMenu")->Get<Bars>()->homes, 1);
}

TEST_F(Windows, OneThatIsStillClosingIsNotOpenedAgain) {
    const auto first = manager.OpenWindow(POPUP);
    game.Run(.5);
    first->Close(true);
    const auto second = manager.OpenWindow(POPUP);
    EXPECT_FALSE(first == second);
    game.Run(.5);
    EXPECT_TRUE(second->IsActive());
    Press(Key::ESCAPE);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
}

TEST_F(Windows, TheBackKeyOnlyHurriesAnOpeningAndOnlyThatOne) {
    const auto window = manager.OpenWindow(POPUP);
    game.Run(.02, .01);
    manager.Back();
    manager.Back();
    EXPECT_TRUE(window->IsActive());
    game.Run(.12, .01);
    manager.Back();
    EXPECT_FALSE(window->IsActive());
    game.Run(.12, .01);  // Hurried, it would be gone by now.
    EXPECT_TRUE(window->GetObject().IsActive());
}

TEST_F(Windows, AMissingOneChangesNothingAndIsPassedOverInTheStack) {
    EXPECT_FALSE(manager.OpenWindow(MISSING));
    EXPECT_THAT(game.log, Contains("[Warning] window not found: ReplaysWindow"));
    EXPECT_FALSE(manager.HasOpenedWindow(false));

    manager.OpenWindow(A);
    manager.AddToStack("Main", MISSING, true);
    manager.OpenWindow(B)->Close(true);
    game.Run(.5);
    EXPECT_TRUE(manager.GetActiveWindow(A));
}

TEST_F(Windows, ASceneGetsItsTopmostFullScreenBackAndWhatLayAbove) {
    manager.OpenWindow(A, 1);
    Enter("Match");
    EXPECT_FALSE(manager.HasOpenedWindow(false));
    manager.AddToStack("Main", B, true, 2);
    manager.AddToStack("Main", POPUP, false);
    calls.clear();
    Enter("Main");
    EXPECT_THAT(calls, ElementsAre("open TeamWindow 2", "open SettingsWindow"));
    EXPECT_THAT(Stack(), ElementsAre(A, B, POPUP));
    manager.RemoveFromStack("Main", {POPUP, B});
    game.Run(.5);
    EXPECT_EQ(calls.back(), "open Shop 1");
}

TEST_F(Windows, OneThatFadesOutAsItsSceneEndsStaysClosed) {
    manager.OpenWindow(A)->Close(true);
    Enter("Match");
    Enter("Main");
    EXPECT_FALSE(manager.HasOpenedWindow(false));
}

TEST_F(Windows, OneTemplateCanBeSeveralWindows) {
    const auto first = manager.OpenWindowAs("TestScreen", TWO);
    Press(Key::ESCAPE);
    const auto second = manager.OpenWindowAs("TestSheet", TWO);
    EXPECT_EQ(&first->GetObject(), &second->GetObject());
    EXPECT_FALSE(first->IsEnabled());
    manager.OpenWindow(B);
    Press(Key::ESCAPE);
    EXPECT_TRUE(second->IsActive());
    Press(Key::ESCAPE);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
}

TEST_F(Windows, AnEntryComesBackAsTheKindOfWindowThatItWas) {
    manager.OpenWindowAs("TestSheet", TWO, 1);
    manager.OpenWindow(B);
    manager.OpenWindowAs("TestScreen", TWO, 2);  // In the same object.
    manager.RemoveFromStack(B);
    Press(Key::ESCAPE);
    ASSERT_TRUE(manager.GetActiveWindow<BasePopupWindow>(TWO));
    EXPECT_EQ(calls.back(), "open PlayerProfileWindow 1");
    Enter("Match");
    Enter("Main");
    EXPECT_TRUE(manager.GetActiveWindow<BasePopupWindow>(TWO));
}

TEST_F(Windows, AnEntryComesBackInTheInstanceThatShowedIt) {
    manager.OpenWindow(A, 1);
    const auto second = manager.OpenWindow(A, 2);
    manager.OpenWindow(B);
    Press(Key::ESCAPE);
    EXPECT_TRUE(second->IsActive());
}

TEST_F(Windows, OneThatThrowsStandsInNobodysWay) {
    hooks["activate Shop"] = hooks["close Shop"] = [] { throw std::runtime_error("a mistake"); };
    const auto faulty = manager.OpenWindow(A);
    EXPECT_TRUE(faulty->IsActive());
    EXPECT_TRUE(manager.OpenWindow(B)->IsActive());
    EXPECT_FALSE(faulty->GetObject().IsActive());
    manager.CloseWindows(true);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
}

TEST_F(Windows, OneMayOpenAnotherOrCloseAllWhileItOpens) {
    hooks["activate Shop"] = [&] { manager.OpenWindow(B); };
    manager.OpenWindow(A);
    Press(Key::ESCAPE);
    EXPECT_THAT(Stack(), ElementsAre(A));

    hooks["activate TeamWindow"] = [&] { manager.CloseWindows(true); };
    manager.OpenWindow(B);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
    EXPECT_EQ(events.back(), "MainScreenShown");
}

TEST_F(Windows, KeysGoOnlyToWhatThePlayerSees) {
    int confirmed = 0;
    const auto message = [&] { return Weak<Window>(WindowsManager::OpenPopup("a", [&] { ++confirmed; }).Get()); };
    for (int i = 0; i < 2; ++i) queue.AddShowWindowFunc(message, true);
    manager.OpenWindow(POPUP);  // Displaces the first, and so comes to lie over the second.
    Press(Key::RETURN);
    Press(Key::ESCAPE);
    EXPECT_FALSE(manager.GetActiveWindow(POPUP));

    manager.LoadingOverlay = &manager.PersistentCanvas().AddChild("overlay");
    Press(Key::RETURN);
    manager.LoadingOverlay->SetActive(false);
    WindowsManager::OpenPopup("error", {}, {.backIsActive = false, .persistent = true});
    Press(Key::ESCAPE);
    Press(Key::RETURN);
    EXPECT_EQ(confirmed, 0);
    Press(Key::RETURN);
    EXPECT_EQ(confirmed, 1);
}

TEST_F(Windows, AMessageWithoutItsButtonCanStillBeLeft) {
    const auto popup = WindowsManager::OpenPopup("wait");
    popup->RightButton().GetObject().SetActive(false);
    Press(Key::ESCAPE);
    EXPECT_FALSE(popup);
}

TEST_F(Windows, AConfirmationMayLeaveTheScene) {
    manager.OpenWindow(A, 1);
    WindowsManager::OpenPopup<PopupDialogWindow>("question", [&] {
        manager.OnSceneClose();
        game.world.Shared<Scenes>().Load("Match");
        manager.OpenWindow(B);  // Too late.
    });
    Press(Key::RETURN);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
    EXPECT_THAT(manager.StackOf("Match"), testing::IsEmpty());
    Enter("Main");
    EXPECT_THAT(Stack(), ElementsAre(A));
    EXPECT_TRUE(manager.GetActiveWindow(A));
}

TEST_F(Windows, TheBackKeyLeavesATextFieldFirst) {
    const auto window = manager.OpenWindow(POPUP);
    manager.PersistentCanvas();
    ContentTemplates().Make("TextField", window->GetObject()).Get<InputField>()->Focus();
    Press(Key::ESCAPE);
    EXPECT_TRUE(window->IsActive());
    Press(Key::ESCAPE);
    EXPECT_FALSE(window->IsActive());
}

TEST_F(Windows, TheQueueShowsOneAfterTheOtherAndCompletesOnce) {
    int completions = 0;
    queue.OnQueueCompleted.Do(this, [&] { ++completions; });
    for (const PrefabNames name : {A, MISSING, B}) queue.AddWindow(name, true, 5);
    EXPECT_THAT(calls, ElementsAre("open Shop 5"));
    Press(Key::ESCAPE);
    EXPECT_EQ(calls.back(), "open TeamWindow 5");
    EXPECT_EQ(completions, 0);
    Press(Key::ESCAPE);
    EXPECT_EQ(completions, 1);

    for (const PrefabNames name : {A, B}) queue.AddWindow(name, true);
    queue.Clear();
    EXPECT_TRUE(manager.GetActiveWindow(A));
    Press(Key::ESCAPE);
    EXPECT_FALSE(manager.HasOpenedWindow(false));
    EXPECT_EQ(completions, 1);
}

TEST_F(Windows, ClosingAllLeadsOnToWhatWaitsInTheQueue) {
    for (const PrefabNames name : {A, B}) queue.AddWindow(name, true);
    manager.CloseWindows(true);
    EXPECT_TRUE(manager.GetActiveWindow(B));
    EXPECT_THAT(events, ElementsAre("MainScreenHide"));
}

TEST_F(Windows, KeysConfirmAMessageOnceAndDeclineAQuestion) {
    int confirmed = 0;
    const auto confirm = [&] {
        ++confirmed;
        manager.Back();
    };
    WindowsManager::OpenPopup("replaced", [] { FAIL(); });
    WindowsManager::OpenPopup("game_exit", confirm);
    EXPECT_EQ(game.windows.Popup()->UiText().GetText(), "Do you want to leave the game?");
    Press(Key::ESCAPE);
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(manager.HasOpenedWindow(false));

    WindowsManager::OpenPopup<PopupDialogWindow>("game_exit", confirm);
    Press(Key::ESCAPE);
    EXPECT_EQ(confirmed, 1);
    WindowsManager::OpenPopup<PopupDialogWindow>("game_exit", confirm, {.backIsActive = false});
    Press(Key::ESCAPE);
    Press(Key::RETURN);
    EXPECT_EQ(confirmed, 2);
}

TEST_F(Windows, AMessageThatAConfirmationOpensOutlastsTheQuestion) {
    manager.OpenWindow(POPUP);
    WindowsManager::OpenPopup<PopupDialogWindow>("question", [] { WindowsManager::OpenPopup("answer"); });
    game.Run(.5);
    game.windows.Confirm();
    game.Run(.5);
    EXPECT_EQ(game.windows.PopupKey(), "answer");
    Press(Key::RETURN);
    EXPECT_TRUE(manager.GetActiveWindow(POPUP));
}

TEST_F(Windows, OnePersistentPopupOutlivesScenes) {
    const auto first = WindowsManager::OpenPopup("first", {}, {.persistent = true});
    const auto second = WindowsManager::OpenPopup("second", {}, {.persistent = true});
    Enter("Match");
    EXPECT_FALSE(first);
    EXPECT_EQ(game.windows.PopupKey(), "second");
    game.windows.Confirm();
    game.Run(.5);
    EXPECT_FALSE(second);
}

TEST_F(Windows, TermsAreAcceptedOnlyWithTheTick) {
    const auto terms = manager.OpenWindow<PopupInfoWindow>(PrefabNames::TermOfUse);
    Press(Key::RETURN);
    Press(Key::ESCAPE);
    ASSERT_TRUE(terms && terms->IsActive());
    FindComponent<TovikUIToggle>(game.world)->SetIsOn(true);
    Press(Key::RETURN);
    EXPECT_FALSE(terms);
}

TEST_F(Windows, TheLanguageChangesWithOkOnly) {
    game.SetTables({});
    const auto choose = [&](const char* button) {
        Object& window = manager.OpenWindow(PrefabNames::LanguageWindow)->GetObject();
        FindByName(game.world, "grid")->Children()[1]->Get<Button>()->Press();
        window.Find(std::string("panel/buttons/") + button)->Get<Button>()->Press();
        game.Run(.5);
        return window.Find("panel/header/title")->Get<TovikUIText>()->GetText();
    };
    EXPECT_EQ(choose("cancel"), "Language");
    EXPECT_EQ(choose("ok"), "Sprache");
    EXPECT_EQ(game.preferences.GetText("LocalizationLanguage"), "German");
}

TEST_F(Windows, WideScreensGetASmallerPanel) {
    for (const auto& [width, scale] : {std::pair(1440.f, 1.f), {1920.f, 1.f}, {2160.f, .98f}, {2340.f, .965f}}) {
        game.world.Shared<Canvases>().SetScreenSize({width, 1080});
        EXPECT_NEAR(manager.CanvasHolder()->RootPanel().transform.LocalScale().x, scale, .001f) << width;
    }
}

}  // namespace
}  // namespace client
