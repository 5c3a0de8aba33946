#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/InputField.h"
#include "platform/ui/Toggle.h"
#include "ui/widgets/TovikUIButton.h"

#include <functional>

namespace client {

class TovikUIText;
class UIColorStyle;
struct ColorStyle;

// While it has the focus its placeholder and a decoration are hidden.
class TovikUIInput : public InputField {
public:
    void Describe(Description& d) override;
    void OnSelect(SelectEventData& data) override;
    void OnDeselect(SelectEventData& data) override;

private:
    Weak<Object> _noFocusObj;
    Weak<Graphic> _tempPlaceholder;
};

// Glides towards a place, the slower the nearer it comes, and stops short of it.
class TovikUITween : public Component {
public:
    void Describe(Description& d) override;
    void Update() override;

    void TweenToTarget(vec2 localPosition, float squaredPrecision = .01f);
    bool IsTweening() const { return _isTweening; }
    void LerpToPos();

private:
    vec2 _targetPos{0};
    float _speed = 10, _precisionError = 0;
    bool _isTweening = false;
};

// A switch whose knob slides. It does not listen to its toggle: whatever changes it calls SetIsOn.
class ToggleManipulator : public Component {
public:
    void Describe(Description& d) override;

    void Initialize(bool state, std::function<void(bool)> onChange);  // The new action does not hear of `state`.
    bool IsOn() const { return _toggle->IsOn(); }
    void SetIsOn(bool on);

private:
    Weak<Toggle> _toggle;
    Weak<RectTransform> _holder;  // The knob, authored where it stands when the switch is on.
    float _deltaShiftX = 0, _duration = .5f;
    std::vector<Weak<UIColorStyle>> _styles;  // Index 0: on, 1: off.

    std::function<void(bool)> _onChange;
    std::optional<vec2> _onPosition;
    TweenId _slide;
    bool _isSetting = false;
};

enum class WindowButtonType { Blue, Green, Yellow, Red, Purple, Disable };

// A button whose picture and label take their colours from two lists, by its type.
class WindowButton : public TovikUIButton {
public:
    void Describe(Description& d) override;
    void Awake() override { ApplyStyles(ButtonEnabled() ? _type : WindowButtonType::Disable); }

    TovikUIText* Label() const { return _label.Get(); }
    WindowButtonType ButtonType() const { return _type; }
    void SetButtonType(WindowButtonType type) {
        _type = type;
        ApplyStyles(ButtonEnabled() ? type : WindowButtonType::Disable);
    }
    void SetButtonEnabled(bool enabled) override;

private:
    void ApplyStyles(WindowButtonType type);

    WindowButtonType _type = WindowButtonType::Blue;
    Weak<TovikUIText> _label;
    const ColorStyle *_labelStyle = nullptr, *_imageStyle = nullptr;
};

// A label that its window can take away.
class WindowHint : public Component {
public:
    void Describe(Description& d) override;
    void Destroy() { GetObject().Destroy(); }

    Weak<TovikUIText> label;
};

}  // namespace client
