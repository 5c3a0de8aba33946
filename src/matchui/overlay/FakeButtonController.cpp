#include "matchui/overlay/FakeButtonController.h"

#include "platform/scene/World.h"
#include "platform/ui/Image.h"
#include "platform/ui/Selectable.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TweenAnimators.h"

namespace client {

static const Registered<FakeButtonController> registeredFakeButtonController("FakeButtonController");

void FakeButtonController::Describe(Description& d) { d.FIELDS(_animation, _buttons, _fills, _cooldown); }

void FakeButtonController::Awake() {
    for (const auto& button : _buttons) button->OnClick.Do(this, [this, button] { OnButtonClick(*button); });
}

void FakeButtonController::Update() {
    if (_progress < MAX_PROGRESS) SetProgress(std::min(_progress + GetWorld().clock.Delta() / _cooldown, MAX_PROGRESS));
}

void FakeButtonController::Show() {
    if (!std::exchange(_shown, true)) _animation->PlayBackward();
}

void FakeButtonController::Hide() {
    if (std::exchange(_shown, false)) _animation->PlayForward();
}

void FakeButtonController::OnButtonClick(Button& button) {
    Weak(button.Get<FakeButtonAnimator>())->Animate();
    SetProgress(MIN_PROGRESS);
}

void FakeButtonController::SetProgress(float progress) {
    _progress = progress;
    for (const auto& button : _buttons) button->SetInteractable(progress >= MAX_PROGRESS);
    for (const auto& fill : _fills) fill->SetFillAmount(progress);
}

}  // namespace client
