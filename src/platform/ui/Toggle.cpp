#include "platform/ui/Toggle.h"

#include <algorithm>

namespace platform {

static const Components<Toggle, ToggleGroup> registeredToggleGroup;

namespace {
constexpr float CHECK_FADE_SECONDS = .1f;
}

void Toggle::Describe(Description& d) {
    Selectable::Describe(d);
    d("isOn", _isOn).Optional("check", _check).Optional("group", _group);
    d.FIELDS(OnValueChanged, &Toggle::SetIsOn);
}
void Toggle::OnEnable() {
    Selectable::OnEnable();
    ShowCheck(true);
    if (_group) _group->Join(*this);
}
void Toggle::OnPointerClick(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) Press();
}
void Toggle::Press() {
    if (!IsEnabled() || !IsInteractable()) return;
    if (_isOn && _group) return;
    SetIsOn(!_isOn);
}
void Toggle::SetIsOn(bool on) {
    if (_isOn == on) return;
    _isOn = on;
    ShowCheck(false);
    const Weak<Toggle> self(this);
    if (on && _group) _group->Join(*this);
    if (self) OnValueChanged.Raise(_isOn);
}
void Toggle::SetSilently(bool on) {
    _isOn = on;
    ShowCheck(true);
}
void Toggle::SetGroup(ToggleGroup* group) {
    if (_group.Get() == group) return;
    if (_group) std::erase(_group->_toggles, Weak<Toggle>(this));
    _group = group;
    if (group && IsEnabled()) group->Join(*this);
}
void Toggle::ShowCheck(bool instant) {
    if (_check) _check->CrossFade(_check->Tint().WithAlpha(_isOn ? 1.f : 0.f), instant ? 0 : CHECK_FADE_SECONDS);
}

void ToggleGroup::Join(Toggle& one) {
    std::erase(_toggles, nullptr);
    if (std::ranges::find(_toggles, Weak(&one)) == _toggles.end()) _toggles.emplace_back(&one);
    // A copy: who hears of it may add or remove some, or choose another.
    for (const auto& toggle : Members())
        if (one.IsOn() && toggle && toggle.Get() != &one) toggle->SetIsOn(false);
}

}  // namespace platform
