#pragma once

#include "app/IWindows.h"
#include "app/assets/ResourceNames.h"
#include "ui/windows/MainScreenParts.h"
#include "ui/windows/Popups.h"

#include <functional>

namespace client {

class CanvasHolder;

struct PopupOptions {
    bool backIsActive = true;
    bool persistent = false;  // Outlives scenes and lies over the loading overlay.
    ResourceNames openSound = ResourceNames::NoSound;
};

// One step of the way that the player came.
struct WindowStackItem {
    Weak<Window> Instance;  // None: never opened in this scene.
    PrefabNames Name{};
    WindowArgs Args;
    bool FullScreen = false;
    std::optional<WindowsConfig> Config;
    std::string_view Type = {};  // Which of its template's windows it was; empty until it has been opened.
};

// Owns all windows: at most one popup and one other window are open; those that they displaced wait in the scene's
// stack and come back when the one above is closed.
//
//   Game::WindowsManager().OpenWindow(PrefabNames::Shop, ShopTabType::Packs);
//   WindowsManager::OpenPopup("team_is_full");
//   WindowsManager::OpenPopup<PopupDialogWindow>("sell_question", [id] { Sell(id); });
//
// A window that cannot be made is logged and reads as none.
class WindowsManager : public Target, public IWindows {
public:
    explicit WindowsManager(World& world) : _world(world) {}

    template <class T = Window, class... Args>
    Weak<T> OpenWindow(PrefabNames name, Args&&... args) {
        return dynamic_cast<T*>(Open({.name = name, .args = WindowArgs::Of(std::forward<Args>(args)...)}));
    }
    // For a template that carries several windows: the component of this type is shown, the others are switched off.
    template <class... Args>
    Weak<Window> OpenWindowAs(std::string_view type, PrefabNames name, Args&&... args) {
        return Open({.name = name, .args = WindowArgs::Of(std::forward<Args>(args)...), .type = type});
    }
    // From the template of T's name. `onClick` runs when the player confirms.
    template <class T = PopupInfoWindow>
    static Weak<T> OpenPopup(const std::string& uiTextAlias, std::function<void()> onClick = {},
                             PopupOptions options = {}) {
        return dynamic_cast<T*>(OpenPopupOf(*Registered<T>::type, uiTextAlias, std::move(onClick), options));
    }

    template <class T = Window>
    Weak<T> GetActiveWindow(PrefabNames name) const {
        return dynamic_cast<T*>(FindActive(name));
    }
    Weak<BasePopupWindow> GetCurrentPopup() const;
    Weak<PopupInfoWindow> GetPersistentPopup() const { return _persistentPopup; }
    void ShowMessage(const std::string& textKey) override { OpenPopup(textKey); }
    bool HasOpenedWindow(bool checkActive) const;
    bool IsMainScene() const;

    void CloseWindows(bool selectHome) override;
    void ClearWindowStack();
    void CloseWindowsSimple();  // They stay in the stack.
    void SetupForNoWindows(bool selectHome);
    void Back();
    static void AskToLeave();
    // The one window that keys go to: the topmost. None while the loading overlay or the tutorial is in the way.
    Window* WindowWithKeys() const;

    using Stack = std::vector<std::shared_ptr<WindowStackItem>>;  // Bottom first; saved stacks share the entries.
    // Opens nothing: it is shown when its scene comes to it.
    template <class... Args>
    void AddToStack(const std::string& sceneName, PrefabNames name, bool isFullScreen, Args&&... args) {
        AddToStack(sceneName, {nullptr, name, WindowArgs::Of(std::forward<Args>(args)...), isFullScreen, {}});
    }
    void AddToStack(const std::string& sceneName, WindowStackItem item);
    void RemoveFromStack(const std::string& sceneName, const std::vector<PrefabNames>& names) override;
    void RemoveFromStack(PrefabNames name) { RemoveFirst(_windowsStack, name); }
    bool ContainsInStack(PrefabNames name) const;
    void AddStack(Stack stack, bool removePrevious);
    const Stack& StackOf(const std::string& sceneName) { return Of(sceneName); }

    // Nothing happens in a scene that has no HUD or bottom menu.
    void SetShowHud(bool show);
    void SetShowBottomMenu(bool show);
    void SetBottomMenuFullState(bool full);
    void BottomMenuSetToggle(PrefabNames name, bool checkForHome);
    void BottomMenuSelectHome();
    void UpdateHUDAndBottom(HideElements hideType);
    void CloseMainMenu();
    void OnWindowOpen(bool hideCity);
    void OnMainScreenShow();

    client::CanvasHolder* CanvasHolder() const;
    void SetCanvasHolder(client::CanvasHolder& holder);  // When its scene starts: the scene's windows come back.
    void OnSceneClose();                                 // Before a scene is left.
    void ClearStack();                                   // Of all scenes.
    void ClearStack(const std::string& sceneName) override { Of(sceneName).clear(); }
    void ClearAll();

    // The canvas that outlives scenes. It also takes the windows while there is no scene with a canvas of its own.
    Object& PersistentCanvas();

    // Where windows come from, if not from the content's templates.
    void SetSource(std::function<const Object&(const std::string& name)> source) { _source = std::move(source); }

    Weak<IMainHud> HUD;
    Weak<IBottomMenu> BottomMenu;
    Weak<IBaseCamera> BaseCamera;
    Weak<Object> LoadingOverlay;

    Event<> OnRootTransformSet, OnAllWindowClose;
    Event<PrefabNames, const WindowArgs&> OnWindowAsked;  // Whether it can be made or not.

protected:
    void AskToOpen(PrefabNames name, const WindowArgs& args) override;
    void AskForTurn(PrefabNames name, const WindowArgs& args) override;
    void AskForScene(const std::string& sceneName, PrefabNames name, const WindowArgs& args) override;

private:
    struct Request {
        PrefabNames name;
        WindowArgs args;
        std::string_view type = {};
        bool fromStack = false;
        std::optional<WindowsConfig> config = {};
        Weak<Window> instance = {};  // Where it was shown before: that one still holds what it showed.
    };
    Window* Open(const Request& request);
    Window* OpenFromStack(const WindowStackItem& item);
    void Show(Window& window, const Request& request, bool isNew);
    Window* Instantiate(PrefabNames name, Object& parent);
    Window* FindIdle(const Request& request) const;
    static void CloseSilently(Window& window);
    bool AreKeysHeld() const;
    Window* FindActive(PrefabNames name) const;
    void SetupUIBeforeWindowOpen(Window& target);
    void WindowOnClose(Window& window, bool removeFromStack);
    void Unwind();
    Stack& Of(const std::string& sceneName);
    void RemoveFirst(Stack& stack, PrefabNames name);
    static PopupInfoWindow* OpenPopupOf(const ComponentType& type, const std::string& alias,
                                        std::function<void()> onClick, PopupOptions options);
    PopupInfoWindow* OpenPersistent(PrefabNames name);
    void DestroyPersistentPopup();

    World& _world;
    std::function<const Object&(const std::string&)> _source;
    // Opening and closing call each other: no iterator into these lives across either.
    std::vector<Weak<Window>> _windows, _windowsOpened;
    Stack _windowsStack;
    std::map<std::string, Stack> _stacks;
    Weak<client::CanvasHolder> _canvasHolder;
    Weak<Object> _persistentCanvas;
    Weak<PopupInfoWindow> _persistentPopup;
    bool _windowStartOpening = false, _isMainScreenHide = false;
};

}  // namespace client
