#pragma once

#include "platform/ui/Selectable.h"

namespace platform {

// A value between two ends, set by dragging, or only shown as a bar when it is not interactable. The fill grows from
// the lower end, the handle sits at the value; both lie in areas of their own and only get new anchors.
class Slider : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

    void Describe(Description& d) override;  // "min", "max", "value", "wholeNumbers", "direction", "fill", "handle"
    void OnEnable() override;
    void OnPointerDown(PointerEventData& data) override;
    void OnInitializePotentialDrag(PointerEventData& data) override { data.usesThreshold = false; }
    void OnDrag(PointerEventData& data) override;

    float Value() const { return _value; }
    void SetValue(float value);  // Clamped; heard if it changes.
    void SetSilently(float value);
    void SetRange(float min, float max);
    float Normalized() const { return _max > _min ? (_value - _min) / (_max - _min) : 0; }

    Event<float> OnValueChanged;

private:
    float Fitting(float value) const;
    void Follow(const PointerEventData& data);
    void Show();

    float _min = 0, _max = 1, _value = 0;
    bool _wholeNumbers = false;
    Direction _direction = Direction::LeftToRight;
    Weak<RectTransform> _fill, _handle;
};

}  // namespace platform
