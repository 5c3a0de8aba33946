#include "ui/windows/Window.h"

#include "platform/animation/Animator.h"
#include "platform/scene/Layers.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Selectable.h"

namespace client {

namespace {
constexpr std::string_view OPEN_ANIMATION = "Open", CLOSE_ANIMATION = "Close";

// Beside a button: it leaves the window that it lies in, as the back key would, and also where that key is off.
class LeaveButton : public Component {
public:
    void Awake() override { Weak(Get<Button>())->OnClick.Add(this, &LeaveButton::Leave); }

private:
    void Leave() {
        for (const Object* above = &GetObject(); above; above = above->Parent())
            for (const auto& component : above->Components())
                if (auto* window = dynamic_cast<Window*>(component.get()); window && window->IsActive())
                    return window->BackIsActive ? window->OnBackReaction() : window->Close(true);
    }
};
}  // namespace

static const Components<LeaveButton, Window, BasePopupWindow> registeredBasePopupWindow;

void Window::Describe(Description& d) {
    d.FIELDS(hideElements, BackIsActive, FullScreen, DestroyOnClose, IgnoreStack, closeOtherWindowsOnOpen,
             fullBottomMenu, _animationSpeedFactor, &Window::Close, &Window::Back, &Window::OnOpenCloseAnimationStarted,
             &Window::OnOpenCloseAnimationEnded, &Window::OnCloseAnimationEnd);
}

void Window::ActivateWindow() {
    _animator = Get<Animator>();
    if (auto* group = Get<CanvasGroup>()) group->SetBlocksHits(true);
    GetObject().SetActive(true);
    _isActive = true;
    OnActivateWindow();
}

void Window::EndOpening(bool fromStack) {
    if (!_animator || !_isActive) return;
    _animator->Play(OPEN_ANIMATION, fromStack ? 1 : 0);
    _animator->Advance(0);
}

bool Window::IsStillOpening() const {
    return _animator && _animator->StateName() == OPEN_ANIMATION && _animator->NormalizedTime() < 1;
}

void Window::Back() {
    if (!SpeedUpAnimation() && _isActive) OnBackReaction();
}

void Window::OnBackReaction() {
    if (!BackIsActive) return;
    OnBack.Raise();
    Close(true);
}

void Window::Close(bool removeFromStack) {
    if (!_isActive) return;
    _onCloseRemoveFromStackValue = removeFromStack;
    _isActive = false;
    // Below something that is switched off no animation would ever end.
    if (_animator && removeFromStack && _animator->IsEnabled() && _animator->HasState(CLOSE_ANIMATION))
        BeginClosing();
    else
        OnCloseAnimationEnd();
}

void Window::BeginClosing() {
    if (!_animator) return;
    if (auto* group = Get<CanvasGroup>()) group->SetBlocksHits(false);  // A double click buys only once.
    _animator->Play(CLOSE_ANIMATION);
    OnBeginClosing.Raise(*this);
}

void Window::OnCloseAnimationEnd() {
    _isActive = false;
    GetObject().SetActive(false);
    OnBeginClosing = {};
    if (_openCloseAnimationInProgress) OnOpenCloseAnimationEnded();
    RaiseOnClose(_onCloseRemoveFromStackValue);
}

void Window::OnOpenCloseAnimationStarted() {
    // While one runs, the speed may be a hurried one.
    if (_animator && !_openCloseAnimationInProgress) _defaultAnimationSpeed = _animator->Speed();
    _openCloseAnimationInProgress = true;
}

void Window::OnOpenCloseAnimationEnded() {
    if (std::exchange(_openCloseAnimationInProgress, false) && _animator) _animator->SetSpeed(_defaultAnimationSpeed);
}

bool Window::SpeedUpAnimation() {
    if (!_openCloseAnimationInProgress) return false;
    if (_animator) _animator->SetSpeed(_defaultAnimationSpeed * _animationSpeedFactor);
    return true;
}

void BasePopupWindow::SetupLayer() {
    if (int layer = 0; FindLayer("PopupWindow", layer)) SetLayerWithChildren(GetObject(), layer);
}

}  // namespace client
