#include "platform/ui/Slider.h"

#include <algorithm>
#include <cmath>

namespace platform {

static const Registered<Slider> registeredSlider("Slider");

void Slider::Describe(Description& d) {
    Selectable::Describe(d);
    d("min", _min)("max", _max)("value", _value)("wholeNumbers", _wholeNumbers)("direction", _direction);
    d.Optional("fill", _fill).Optional("handle", _handle);
    d.FIELDS(OnValueChanged);
}
void Slider::OnEnable() {
    Selectable::OnEnable();
    _value = Fitting(_value);
    Show();
}

float Slider::Fitting(float value) const {
    const float inside = std::clamp(value, _min, std::max(_min, _max));
    return _wholeNumbers ? std::round(inside) : inside;
}
void Slider::SetValue(float value) {
    const float before = _value;
    SetSilently(value);
    if (_value != before) OnValueChanged.Raise(_value);
}
void Slider::SetSilently(float value) {
    _value = Fitting(value);
    Show();
}
void Slider::SetRange(float min, float max) {
    _min = min;
    _max = max;
    SetValue(_value);
}

void Slider::OnPointerDown(PointerEventData& data) {
    Selectable::OnPointerDown(data);
    Follow(data);
}
void Slider::OnDrag(PointerEventData& data) { Follow(data); }
void Slider::Follow(const PointerEventData& data) {
    if (data.button != PointerButton::LEFT || !IsInteractable()) return;
    const RectTransform* moved = _handle ? _handle.Get() : _fill.Get();
    const RectTransform* area = moved ? moved->Parent() : &Transform();
    const Rect room = area->LocalRect();
    const int axis = _direction >= Direction::BottomToTop;
    const float length = room.Size()[axis];
    if (length <= 0) return;
    float part = (area->ToLocal(data.WorldPosition())[axis] - room.min[axis]) / length;
    if (_direction == Direction::RightToLeft || _direction == Direction::TopToBottom) part = 1 - part;
    SetValue(_min + std::clamp(part, 0.f, 1.f) * (_max - _min));
}
void Slider::Show() {
    const int axis = _direction >= Direction::BottomToTop;
    const bool reversed = _direction == Direction::RightToLeft || _direction == Direction::TopToBottom;
    const float at = reversed ? 1 - Normalized() : Normalized();
    const auto place = [axis](RectTransform& t, float from, float to) {
        vec2 min(0), max(1);
        min[axis] = from;
        max[axis] = to;
        t.SetAnchors(min, max);
    };
    if (_fill) place(*_fill, reversed ? at : 0, reversed ? 1 : at);
    if (_handle) place(*_handle, at, at);
}

}  // namespace platform
