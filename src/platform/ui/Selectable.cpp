#include "platform/ui/Selectable.h"

#include "platform/ui/CanvasGroup.h"

namespace platform {

static const Components<Selectable, Button> registeredButton;

void Selectable::Describe(Description& d) {
    d("interactable", _interactable).Optional("graphic", _graphic);
    d("normal", _colors[0])("highlighted", _colors[1])("pressed", _colors[2])("disabled", _colors[3]);
    d("fade", _fadeSeconds);
}
void Selectable::OnEnable() {
    Transform().parts.selectable = this;
    if (!_graphic) _graphic = Get<Graphic>();
    _shown = GetState();
    DoStateTransition(_shown, true);
}
void Selectable::OnDisable() {
    Transform().parts.selectable = nullptr;
    _inside = _down = false;
}

bool Selectable::IsInteractable() const {
    if (!_interactable) return false;
    for (const RectTransform* t = &Transform(); t; t = t->Parent())
        if (t->parts.group && !t->parts.group->IsInteractable()) return false;
    return true;
}
void Selectable::SetInteractable(bool interactable) {
    if (_interactable == interactable) return;
    _interactable = interactable;
    RefreshState(false);
}
Selectable::State Selectable::GetState() const {
    if (!IsInteractable()) return State::Disabled;
    if (!_inside) return State::Normal;
    return _down ? State::Pressed : State::Highlighted;
}
void Selectable::RefreshState(bool instant) {
    if (!IsEnabled()) return;
    const State now = GetState();
    if (std::exchange(_shown, now) != now) DoStateTransition(now, instant);
}
void Selectable::DoStateTransition(State state, bool instant) {
    if (_graphic) _graphic->CrossFade(_colors[static_cast<int>(state)], instant ? 0 : _fadeSeconds);
}

void Selectable::OnPointerEnter(PointerEventData&) {
    _inside = true;
    RefreshState(false);
}
void Selectable::OnPointerExit(PointerEventData&) {
    _inside = false;
    RefreshState(false);
}
void Selectable::OnPointerDown(PointerEventData& data) {
    if (data.button != PointerButton::LEFT) return;
    _inside = _down = true;  // The first touch comes without a movement before it.
    RefreshState(false);
}
void Selectable::OnPointerUp(PointerEventData& data) {
    if (data.button != PointerButton::LEFT) return;
    _down = false;
    RefreshState(false);
}

void Button::Describe(Description& d) {
    Selectable::Describe(d);
    d.FIELDS(OnClick);
}
void Button::OnPointerClick(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) Press();
}
void Button::Press() {
    if (!IsEnabled() || !IsInteractable() || _isClicking) return;
    const auto click = OnClick;  // Those who are removed during the click are still heard.
    _isClicking = true;
    click.Raise();
    _isClicking = false;
}

}  // namespace platform
