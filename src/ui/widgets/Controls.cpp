#include "ui/widgets/Controls.h"

#include "platform/time/Changes.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Slider.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
// Lets a vertical slider show and set how far a list is scrolled. It is away while the list fits.
class ScrollBar : public Component {
public:
    void Describe(Description& d) override { d.Optional("_list", _list)("_slider", _slider); }
    void Awake() override { _slider->OnValueChanged.Add(this, &ScrollBar::ScrollTo); }
    void LateUpdate() override {
        const bool isNeeded = _list && _list->Content()->Size().y > _list->Viewport()->Size().y;
        _slider->GetObject().SetActive(isNeeded);
        if (!isNeeded) return;
        if (const float position = _list->NormalizedPosition(Axis::VERTICAL); position != _slider->Value())
            _slider->SetSilently(position);
    }

private:
    void ScrollTo(float position) {
        _list->StopMovement();
        _list->SetNormalizedPosition(Axis::VERTICAL, position);
    }

    Weak<ScrollRect> _list;
    Weak<Slider> _slider;
};
const Components<TovikUIInput, TovikUITween, ToggleManipulator, WindowButton, WindowHint, ScrollBar>
    registeredScrollBar;
}  // namespace

void TovikUIInput::Describe(Description& d) {
    InputField::Describe(d);
    d.Optional("_noFocusObj", _noFocusObj);
}

void TovikUIInput::OnSelect(SelectEventData& data) {
    InputField::OnSelect(data);
    if (Graphic* placeholder = Placeholder()) {
        _tempPlaceholder = placeholder;
        placeholder->SetEnabled(false);
        SetPlaceholder(nullptr);
    }
    if (_noFocusObj) _noFocusObj->SetActive(false);
}

void TovikUIInput::OnDeselect(SelectEventData& data) {
    InputField::OnDeselect(data);
    if (_tempPlaceholder) {
        SetPlaceholder(_tempPlaceholder.Get());
        _tempPlaceholder->SetEnabled(GetText().empty());
    }
    if (_noFocusObj) _noFocusObj->SetActive(true);
}

void TovikUITween::Describe(Description& d) { d.FIELDS(_speed); }

void TovikUITween::Update() {
    if (_isTweening) LerpToPos();
}

void TovikUITween::TweenToTarget(vec2 localPosition, float squaredPrecision) {
    _targetPos = localPosition;
    _precisionError = squaredPrecision;
    _isTweening = true;
}

void TovikUITween::LerpToPos() {
    const float part = std::min(GetWorld().clock.Delta() * _speed, 1.f);
    const vec2 position = glm::mix(vec2(Transform().LocalPosition()), _targetPos, part), rest = _targetPos - position;
    Transform().SetLocalPosition(vec3(position, 0));
    _isTweening = glm::dot(rest, rest) > _precisionError;
}

void ToggleManipulator::Describe(Description& d) {
    d.FIELDS(_toggle, _holder, _deltaShiftX, _duration, _styles, &ToggleManipulator::SetIsOn);
}

void ToggleManipulator::Initialize(bool state, std::function<void(bool)> onChange) {
    SetIsOn(state);
    _onChange = std::move(onChange);
}

void ToggleManipulator::SetIsOn(bool on) {
    if (_isSetting) return;  // The template leads the toggle's change back here.
    _isSetting = true;
    _toggle->SetIsOn(on);
    _isSetting = false;

    if (!_onPosition) _onPosition = _holder->AnchoredPosition();
    if (_slide) _slide->Stop();
    _slide =
        StartTween(*this, MoveTo(*_holder, *_onPosition + vec2(on ? 0 : _deltaShiftX, 0), _duration).OnComplete([this] {
            for (const auto& style : _styles) style->UpdateStyle(IsOn() ? 0 : 1);
        }));
    if (_onChange) _onChange(on);
}

void WindowButton::Describe(Description& d) {
    TovikUIButton::Describe(d);
    d("_type", _type).Optional("_label", _label)("_labelStyle", _labelStyle)("_imageStyle", _imageStyle);
}

void WindowButton::SetButtonEnabled(bool enabled) {
    TovikUIButton::SetButtonEnabled(enabled);
    ApplyStyles(enabled ? _type : WindowButtonType::Disable);
}

void WindowButton::ApplyStyles(WindowButtonType type) {
    if (_label && _labelStyle) _label->SetColor(_labelStyle->GetColorByIndex(static_cast<int>(type)));
    if (auto* image = Get<Graphic>(); image && _imageStyle)
        image->SetColor(_imageStyle->GetColorByIndex(static_cast<int>(type)));
}

void WindowHint::Describe(Description& d) { d.FIELDS(label, &WindowHint::Destroy); }

}  // namespace client
