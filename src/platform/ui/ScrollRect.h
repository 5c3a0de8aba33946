#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace platform {

// Shows a part of its content through its viewport, moved by dragging and by the wheel. Thrown content rolls on and
// stops; pulled over an end it gives way and springs back. Where the content is, is only its anchored position: code
// may set that at any time.
class ScrollRect : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    enum class Movement { Elastic, Clamped };

    void Describe(Description& d) override;  // "content", "viewport", "horizontal", "vertical", "movement" and so on
    void OnDisable() override;
    void LateUpdate() override;

    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData& data) override;
    void OnScroll(PointerEventData& data) override;

    RectTransform* Content() const { return _content.Get(); }
    RectTransform* Viewport() const { return _viewport ? _viewport.Get() : &Transform(); }
    bool Scrolls(Axis axis) const { return axis == Axis::HORIZONTAL ? _horizontal : _vertical; }
    void SetScrolls(Axis axis, bool scrolls) { (axis == Axis::HORIZONTAL ? _horizontal : _vertical) = scrolls; }

    // 0: left or bottom, 1: right or top; exactly that at the ends.
    float NormalizedPosition(Axis axis) const;
    void SetNormalizedPosition(Axis axis, float position);
    vec2 Velocity() const { return _velocity; }  // Canvas units a second.
    void StopMovement() { _velocity = vec2(0); }

    Event<vec2> OnValueChanged;  // The normalised position.

private:
    Rect ContentInView() const;      // In the viewport's space, at least as large as the viewport.
    vec2 WayBack(vec2 moved) const;  // From there to the nearest place without a gap at an end.
    vec2 ToContentUnits(const PointerEventData& data) const;
    void MoveTo(vec2 position);

    Weak<RectTransform> _content, _viewport;  // No viewport: its own object.
    bool _horizontal = false, _vertical = true, _inertia = true;
    Movement _movement = Movement::Elastic;
    float _wheelSpeed = 100;  // Canvas units for a line.

    bool _dragging = false;
    vec2 _dragStart{0}, _contentStart{0}, _velocity{0}, _before{0}, _told{-1};
};

}  // namespace platform
