#include "ui/widgets/TovikUIToggle.h"

#include "ui/styles/StateStyles.h"
#include "ui/styles/StyleAppliers.h"

namespace client {

static const Components<TovikUIToggle, ToggleGroupItem, NumberTabButton> registeredNumberTabButton;

void TovikUIToggle::Describe(Description& d) {
    Toggle::Describe(d);
    d("toggleEnabled", _toggleEnabled)("OnEnterReaction", OnEnterReaction);
}

void TovikUIToggle::Awake() {
    OnValueChanged.Add(this, &TovikUIToggle::OnToggleChange);
    if (!_toggleEnabled || (Group() && IsOn())) SetInteractable(false);
}

void TovikUIToggle::DoStateTransition(State state, bool instant) {
    if (auto* style = Get<UIToggleStyle>())
        style->UpdateColor(_toggleEnabled ? state : State::Disabled, instant);
    else
        Toggle::DoStateTransition(state, instant);
}

void TovikUIToggle::OnToggleChange(bool selected) {
    if (Group()) SetInteractable(_toggleEnabled && !selected);
    UpdateState(false);
}

void TovikUIToggle::SetToggleEnabled(bool enabled) {
    if (std::exchange(_toggleEnabled, enabled) == enabled) return;
    if (!enabled) SetIsOn(false);
    SetInteractable(enabled && !IsOn());
    if (!InteractableFlag()) DoStateTransition(State::Disabled, true);
}

void TovikUIToggle::OnPointerEnter(PointerEventData& data) {
    if (OnEnterReaction) Toggle::OnPointerEnter(data);
}

TovikUIToggle& ToggleGroupItem::Toggle() {
    if (!_toggle) _toggle = Get<TovikUIToggle>();
    if (&_toggle->GetObject() == &GetObject()) _toggle->OnValueChanged.Add(this, &ToggleGroupItem::OnToggleChange);
    return *_toggle;
}

void NumberTabButton::Describe(Description& d) {
    ToggleGroupItem::Describe(d);
    d("number", _number)("OnSelected", OnSelected).Optional("_lineStyle", _lineStyle);
}
void NumberTabButton::OnToggleChange(bool selected) {
    if (selected) OnSelected.Raise(_number);
}
UIToggleStyle* NumberTabButton::ToggleStyle() const { return Get<UIToggleStyle>(); }

}  // namespace client
