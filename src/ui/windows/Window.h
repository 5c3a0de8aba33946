#pragma once

#include "app/WindowArgs.h"
#include "app/assets/PrefabNames.h"
#include "platform/scene/Object.h"

#include <optional>

namespace platform {
class Animator;
}

namespace client {

// What a full-screen window hides of the main screen's bars.
enum class HideElements { None, Hud, Bottom, HidderAndBottom };

// What a window wants back when it returns from the stack, such as its tab and how far it was scrolled.
using WindowsConfig = WindowArgs;

// The component on the root of every window's template. The manager makes, reuses and stacks windows; a window fills
// itself in Open and ReOpen, drops its listeners in Close, and calls the base from each.
class Window : public Component {
public:
    void Describe(Description& d) override;

    bool IsActive() const { return _isActive; }  // No longer once its closing has begun.

    virtual void Open() { ActivateWindow(); }
    virtual void Open(const WindowArgs&) { ActivateWindow(); }
    virtual void ReOpen(const WindowArgs&) { ActivateWindow(); }  // This instance comes back from the stack.
    virtual void ActivateWindow();
    virtual void OnActivateWindow() {}
    virtual void Configure(const WindowsConfig&) {}
    virtual void EndOpening(bool fromStack);
    virtual void ResetAnimator() {}  // Shown by the queue: for a window whose own animation must be at its start.

    virtual void Back();  // Only hurries an animation that is running.
    virtual void OnBackReaction();
    // false: at once, and it stays in the stack, as when another window takes its place.
    virtual void Close(bool removeFromStack);
    virtual void OnWindowStackClear() {}
    virtual std::optional<WindowsConfig> GetConfig() { return {}; }
    virtual std::optional<WindowArgs> GetOpenParams() { return {}; }

    // Events of the clips "Open" and "Close", if an Animator stands beside the window: see content/clips/Window.xml.
    virtual void OnOpenCloseAnimationStarted();
    virtual void OnOpenCloseAnimationEnded();
    virtual void OnCloseAnimationEnd();

    PrefabNames prefabName{};
    HideElements hideElements = HideElements::None;
    bool BackIsActive = true;
    bool FullScreen = false;  // Lies beneath the HUD, and decides on HUD and bottom menu.
    bool DestroyOnClose = false;
    bool IgnoreStack = false;
    bool closeOtherWindowsOnOpen = false;
    bool fullBottomMenu = true;

    Event<Window&, bool> OnClose;  // Once, when it is gone from the screen; with `removeFromStack`.
    Event<Window&> OnBeginClosing;
    Event<> OnBack;

protected:
    virtual void BeginClosing();
    bool IsStillOpening() const;
    bool SpeedUpAnimation();
    void RaiseOnClose(bool removeFromStack) { std::exchange(OnClose, {}).Raise(*this, removeFromStack); }

private:
    Weak<Animator> _animator;
    float _animationSpeedFactor = 2, _defaultAnimationSpeed = 1;
    bool _isActive = false, _onCloseRemoveFromStackValue = false, _openCloseAnimationInProgress = false;
};

// A window over the others: one at a time, and it does not hide the main screen.
class BasePopupWindow : public Window {
public:
    void Awake() override { SetupLayer(); }
    virtual void SetupLayer();
};

}  // namespace client
