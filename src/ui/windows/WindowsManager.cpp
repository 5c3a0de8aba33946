#include "ui/windows/WindowsManager.h"

#include "app/Game.h"
#include "model/Tutorial.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Application.h"
#include "platform/scene/TemplateReader.h"
#include "platform/ui/Canvas.h"
#include "ui/sound/SoundManager.h"
#include "ui/windows/CanvasHolder.h"
#include "ui/windows/WindowsQueue.h"

#include <algorithm>
#include <ranges>

namespace client {

namespace {
constexpr int ABOVE_TUTORIAL = 999;
#ifdef __ANDROID__
constexpr bool BACK_KEY_QUITS = true;
#else
constexpr bool BACK_KEY_QUITS = false;
#endif

bool IsPopup(const Weak<Window>& window) { return dynamic_cast<BasePopupWindow*>(window.Get()); }

// Leaves only the object's window of this type switched on.
Window* SwitchTo(std::string_view type, const Object& object) {
    Window* chosen = nullptr;
    for (const auto& component : object.Components())
        if (auto* window = dynamic_cast<Window*>(component.get())) {
            window->SetEnabled(window->Type()->name == type);
            if (window->Type()->name == type) chosen = window;
        }
    return chosen;
}

// A window's mistake must not leave the manager in the middle of an opening.
template <class Step>
bool Succeeds(const char* what, Step step) try {
    step();
    return true;
} catch (...) {
    LogException(what);
    return false;
}
}  // namespace

Window* WindowsManager::Instantiate(PrefabNames name, Object& parent) {
    const std::string notFound = "window not found: " + ToText(name);
    try {
        const Object& pattern = _source ? _source(ToText(name)) : ContentTemplates().Get(ToText(name));
        if (pattern.Get<Window>()) return pattern.CloneInto(parent).Get<Window>();
        Log(LogLevel::Error, notFound);
    } catch (const TemplateReader::Missing&) { Log(LogLevel::Warning, notFound); } catch (const std::exception& error) {
        Log(LogLevel::Error, notFound + ": " + error.what());
    }
    return nullptr;
}

// One that is still fading out is not free: its close would end the new opening.
Window* WindowsManager::FindIdle(const Request& request) const {
    Window* first = nullptr;
    for (const auto& window : _windows) {
        if (window->prefabName != request.name || window->GetObject().IsActive()) continue;
        if (window == request.instance) return window.Get();
        if (!first) first = window.Get();
    }
    return first;
}

Window* WindowsManager::Open(const Request& request) {
    const std::string_view type = request.type.empty() ? "Window" : request.type;
    Log(LogLevel::Info, Format("OpenWindow<{0}> of name {1}", type, ToText(request.name)));
    OnWindowAsked.Raise(request.name, request.args);

    std::erase(_windows, nullptr);
    std::erase(_windowsOpened, nullptr);
    Window* const idle = FindIdle(request);
    Window* const instance =
        idle ? idle : Instantiate(request.name, _canvasHolder ? _canvasHolder->RootPanel() : PersistentCanvas());
    if (!instance) return nullptr;
    std::erase(_windows, instance);  // What closes for it may open another of its kind, which must not be this one.

    Window* const window = request.type.empty() ? instance : SwitchTo(request.type, instance->GetObject());
    if (!window) {
        Log(LogLevel::Error, "window not found: " + ToText(request.name));
        instance->GetObject().Destroy();
        return nullptr;
    }
    window->prefabName = request.name;
    Show(*window, request, !idle || window != idle);
    return window;
}

void WindowsManager::Show(Window& window, const Request& request, bool isNew) {
    const bool wasOpening = std::exchange(_windowStartOpening, true);
    window.OnClose.Add(this, &WindowsManager::WindowOnClose);
    SetupUIBeforeWindowOpen(window);
    _windows.emplace_back(&window);
    if (!window.IgnoreStack)
        _windowsStack.push_back(std::make_shared<WindowStackItem>(
            WindowStackItem{&window, request.name, request.args, window.FullScreen, {}, window.Type()->name}));
    const size_t beneath = _windowsOpened.size();  // What it opens itself meanwhile lies above it.
    const auto fill = [&] {
        if (request.fromStack && !isNew)
            window.ReOpen(request.args);
        else
            request.args.IsEmpty() ? window.Open() : window.Open(request.args);
        if (request.config) window.Configure(*request.config);
    };
    // Half filled, but the player can close it.
    if (!Succeeds("OpenWindow", fill) && !window.IsActive())
        Succeeds("OpenWindow", [&] { window.Window::ActivateWindow(); });
    Succeeds("OpenWindow", [&] { window.EndOpening(request.fromStack); });
    _windowStartOpening = wasOpening;
    if (!window.GetObject().IsActive()) return;  // It closed itself at once.

    _windowsOpened.emplace(_windowsOpened.begin() + std::min(beneath, _windowsOpened.size()), &window);
    if (request.name == PrefabNames::BuildingWindow)
        OnMainScreenShow();
    else
        OnWindowOpen(!IsPopup(&window));
}

void WindowsManager::SetupUIBeforeWindowOpen(Window& target) {
    if (target.closeOtherWindowsOnOpen) {
        CloseWindows(false);
        BottomMenuSetToggle(target.prefabName, false);
    } else if (const auto popup = GetCurrentPopup()) {
        if (Game::SoundManager) Game::SoundManager->BlockSound = true;
        CloseSilently(*popup);
        if (Game::SoundManager) Game::SoundManager->BlockSound = false;
    }
    if (!IsPopup(&target)) {
        const auto other = std::find_if(_windowsOpened.rbegin(), _windowsOpened.rend(),
                                        [](const Weak<Window>& w) { return w && !IsPopup(w); });
        if (other != _windowsOpened.rend()) CloseSilently(**other);
    }

    Object& object = target.GetObject();
    object.SetSiblingIndex(SIZE_MAX);
    if (!target.FullScreen) return;
    UpdateHUDAndBottom(target.hideElements);
    SetBottomMenuFullState(target.fullBottomMenu);
    if (const auto* hud = dynamic_cast<Component*>(HUD.Get()); hud && hud->GetObject().Parent() == object.Parent())
        object.SetSiblingIndex(hud->GetObject().SiblingIndex());
}

void WindowsManager::CloseSilently(Window& window) {
    if (!Succeeds("CloseWindow", [&] { window.Close(false); })) window.Window::Close(false);
}

void WindowsManager::WindowOnClose(Window& window, bool removeFromStack) {
    std::erase(_windowsOpened, &window);
    if (window.DestroyOnClose) std::erase(_windows, &window);  // Before the entry below could be opened in it.

    const auto entry = std::find_if(_windowsStack.rbegin(), _windowsStack.rend(), [&](const auto& item) {
        return removeFromStack ? item->Instance == &window : item->Name == window.prefabName;
    });
    if (removeFromStack) {
        if (entry != _windowsStack.rend()) _windowsStack.erase(std::next(entry).base());
        Game::WindowsQueue().GoOnAfter(window);
        Unwind();
    } else if (!window.IgnoreStack && entry != _windowsStack.rend()) {
        const auto item = *entry;
        if (auto args = window.GetOpenParams()) item->Args = std::move(*args);
        item->Config = window.GetConfig();
    }
    if (window.DestroyOnClose) window.GetObject().Destroy();
}

void WindowsManager::Unwind() {
    // A message that was opened meanwhile is in no stack and would be lost. Its own close leads here again.
    if (const auto popup = GetCurrentPopup(); popup && popup->IsActive() && popup->IgnoreStack) return;
    while (!_windowsStack.empty()) {
        const auto top = _windowsStack.back();
        if (top->Instance && top->Instance->GetObject().IsActive()) {
            // A popup may have opened while the window that hid the scene was still fading out.
            const bool isUncovered = !IsMainScene() && std::ranges::all_of(_windowsOpened, IsPopup);
            if (top->Name == PrefabNames::BuildingWindow || isUncovered) OnMainScreenShow();
            return;
        }
        _windowsStack.pop_back();
        if (OpenFromStack(*top)) return;
    }
    SetupForNoWindows(true);
}

Window* WindowsManager::OpenFromStack(const WindowStackItem& item) {
    return Open({item.Name, item.Args, item.Type, true, item.Config, item.Instance});
}

Window* WindowsManager::FindActive(PrefabNames name) const {
    for (const auto& window : _windows)
        if (window && window->IsActive() && window->prefabName == name) return window.Get();
    return nullptr;
}

Weak<BasePopupWindow> WindowsManager::GetCurrentPopup() const {
    for (const auto& window : _windowsOpened | std::views::reverse)
        if (auto* popup = dynamic_cast<BasePopupWindow*>(window.Get())) return popup;
    return nullptr;
}

bool WindowsManager::HasOpenedWindow(bool checkActive) const {
    if (_windowStartOpening) return true;
    for (const auto& window : _windowsOpened)
        if (window) return !checkActive || window->IsActive();
    return false;
}

void WindowsManager::CloseWindows(bool selectHome) {
    ClearWindowStack();
    CloseWindowsSimple();
    // The queue takes each close for its turn. What it opened meanwhile would else turn up much later.
    _windowsStack.empty() ? SetupForNoWindows(selectHome) : Unwind();
}

void WindowsManager::CloseWindowsSimple() {
    const auto opened = _windowsOpened;
    for (const auto& window : opened | std::views::reverse)
        if (window) CloseSilently(*window);
}

bool WindowsManager::AreKeysHeld() const {
    return (LoadingOverlay && LoadingOverlay->IsActiveInHierarchy()) || IsInTutorial();
}

Window* WindowsManager::WindowWithKeys() const {
    if (_persistentPopup) return _persistentPopup.Get();  // It lies over both.
    if (AreKeysHeld()) return nullptr;
    if (const auto popup = GetCurrentPopup()) return popup.Get();
    for (const auto& window : _windowsOpened | std::views::reverse)
        if (window) return window.Get();
    return nullptr;
}

void WindowsManager::Back() {
    if (Window* window = WindowWithKeys())
        window->Back();
    else if (BACK_KEY_QUITS && IsMainScene() && !AreKeysHeld())
        AskToLeave();
}

void WindowsManager::AskToLeave() {
    const auto question = OpenPopup<PopupDialogWindow>("game_exit", [] { Game::World().Shared<Application>().Quit(); });
    if (question) question->RightButtonText().SetAlias("leave_game");
}

PopupInfoWindow* WindowsManager::OpenPopupOf(const ComponentType& type, const std::string& alias,
                                             std::function<void()> onClick, PopupOptions options) {
    PrefabNames name{};
    if (!FromText(type.name, name)) {
        Log(LogLevel::Error, "window not found: " + std::string(type.name));
        return nullptr;
    }
    WindowsManager& manager = Game::WindowsManager();
    PopupInfoWindow* popup =
        options.persistent ? manager.OpenPersistent(name) : manager.OpenWindow<PopupInfoWindow>(name).Get();
    if (!popup) return nullptr;
    popup->UiText().SetAlias(alias);
    popup->SetOpenSound(options.openSound);
    if (onClick) popup->RightButton().OnClick.Do(popup, std::move(onClick));
    popup->BackIsActive = options.backIsActive;
    return popup;
}

PopupInfoWindow* WindowsManager::OpenPersistent(PrefabNames name) {
    OnWindowAsked.Raise(name, {});
    DestroyPersistentPopup();
    Object& parent = LoadingOverlay && LoadingOverlay->Parent() ? *LoadingOverlay->Parent() : PersistentCanvas();
    auto* popup = dynamic_cast<PopupInfoWindow*>(Instantiate(name, parent));
    if (!popup) return nullptr;

    Object& object = popup->GetObject();
    popup->prefabName = name;
    popup->CloseOnButtonClick = true;
    popup->ActivateWindow();
    popup->EndOpening(false);
    object.tag = "PersistentPopup";
    if (LoadingOverlay) object.SetSiblingIndex(LoadingOverlay->SiblingIndex() + 1);
    if (IsInTutorial()) {
        object.Add<Canvas>().SetSortingOrder(ABOVE_TUTORIAL);
        object.Add<GraphicRaycaster>();
    }
    popup->OnClose.Do(&object, [](Window& closed, bool) { closed.GetObject().Destroy(); });
    _persistentPopup = popup;
    return popup;
}

void WindowsManager::DestroyPersistentPopup() {
    if (const auto popup = std::exchange(_persistentPopup, nullptr)) popup->GetObject().Destroy();
}

Object& WindowsManager::PersistentCanvas() {
    if (!_persistentCanvas) _persistentCanvas = &ContentTemplates().Make("PersistentCanvas", _world.Root());
    return *_persistentCanvas;
}

}  // namespace client
