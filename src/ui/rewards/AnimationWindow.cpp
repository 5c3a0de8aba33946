#include "ui/rewards/AnimationWindow.h"

#include "platform/animation/Animator.h"

namespace client {

void AnimationWindow::Describe(Description& d) {
    PopupInfoWindow::Describe(d);
    d.FIELDS(_animationSpeedMultiplier, &AnimationWindow::OnClick);
}

void AnimationWindow::Open() {
    InitWindow();
    RebindAnimator();
    PopupInfoWindow::Open();
}

void AnimationWindow::Open(const WindowArgs& args) {
    InitWindow(args);
    RebindAnimator();
    PopupInfoWindow::Open(args);
}

void AnimationWindow::ReOpen(const WindowArgs& args) {
    InitWindow(args);
    PopupInfoWindow::ReOpen(args);
}

void AnimationWindow::Close(bool removeFromStack) {
    if (!IsActive()) return;
    if (_sequence) _sequence->Stop();
    PopupInfoWindow::Close(removeFromStack);
}

void AnimationWindow::RebindAnimator() {
    auto* animator = Get<Animator>();
    if (!animator) return;
    animator->SetSpeed(1);
    if (animator->IsEnabled()) animator->Rebind();  // Else it starts anew when it is switched on.
}

void AnimationWindow::ResetAnimator() {
    if (auto* animator = Get<Animator>()) animator->Advance(0);
}

void AnimationWindow::OnClick() {
    if (_sequence) _sequence->SetSpeed(_animationSpeedMultiplier);
    if (auto* animator = Get<Animator>()) animator->SetSpeed(_animationSpeedMultiplier);
}

Tween& AnimationWindow::NewSequence() {
    if (_sequence) _sequence->Stop();
    _sequence = StartTween(*this, Tween());
    return *_sequence;
}

}  // namespace client
