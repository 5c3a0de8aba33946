#include "ui/windows/WindowAnimator.h"

#include "platform/ui/CanvasGroup.h"
#include "ui/windows/Window.h"

#include <algorithm>
#include <cmath>

namespace client {

static const Registered<WindowAnimator> registered("WindowAnimator");

void WindowAnimator::Describe(Description& d) {
    d.Optional("panel", _panel)("seconds", _seconds)("fromScale", _fromScale)("rise", _rise);
}

void WindowAnimator::Play(Window& window, float from, float direction) {
    _window = &window;
    _direction = direction;
    Show(from);
    window.OnOpenCloseAnimationStarted();
}

void WindowAnimator::ShowOpen() {
    _window = nullptr;
    _direction = 1;
    Show(1);
}

void WindowAnimator::Update() {
    if (!_window) return;
    const float step = _seconds > 0 ? static_cast<float>(GetWorld().clock.RealDelta()) * Speed / _seconds : 1;
    Show(std::clamp(_shown + _direction * step, 0.f, 1.f));
    const bool closes = _direction < 0;
    if (_shown != (closes ? 0 : 1)) return;

    const Weak<Window> window = std::exchange(_window, nullptr);
    window->OnOpenCloseAnimationEnded();
    if (closes) window->OnCloseAnimationEnd();
}

void WindowAnimator::Show(float shown) {
    _shown = shown;
    const float eased = 1 - std::pow(1 - shown, 3.f);
    if (auto* group = Get<CanvasGroup>()) {
        group->SetAlpha(eased);
        group->SetBlocksHits(_direction > 0);
    }
    if (!_panel) return;
    const float lowered = _rise * (1 - eased);
    _panel->SetLocalScale(vec3(std::lerp(_fromScale, 1.f, eased)));
    _panel->SetAnchoredPosition(_panel->AnchoredPosition() + vec2(0, std::exchange(_lowered, lowered) - lowered));
}

}  // namespace client
