#include "ui/widgets/ScrollRectNested.h"

#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"

namespace client {

namespace {
// Beside a scroll view: a shade is there while it is dragged.
class ScrollRectShade : public Component, public BeginDragHandler, public EndDragHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_shadeGroup, _fadeInTime, _fadeOutTime); }
    void OnEnable() override {
        StopTweens(*this);
        _shadeGroup->SetAlpha(0);
    }
    void OnBeginDrag(PointerEventData&) override { Fade(1, _fadeInTime); }
    void OnEndDrag(PointerEventData&) override { Fade(0, _fadeOutTime); }

private:
    void Fade(float alpha, float seconds) {
        StopTweens(*this);
        StartTween(*this, FadeTo(*_shadeGroup, alpha, seconds));
    }

    Weak<CanvasGroup> _shadeGroup;
    float _fadeInTime = .5f, _fadeOutTime = .5f;
};

const Components<ScrollRectShade, ScrollRectNested> registeredScrollRectNested;
}  // namespace

void ScrollRectNested::Describe(Description& d) {
    ScrollRect::Describe(d);
    d.Optional("ParentScrollRect", ParentScrollRect);
}

bool ScrollRectNested::IsForParent(vec2 way) const {
    if (std::abs(way.x) == std::abs(way.y)) return false;
    const Axis axis = std::abs(way.x) > std::abs(way.y) ? Axis::HORIZONTAL : Axis::VERTICAL;
    return !Scrolls(axis) || NormalizedPosition(axis) == (way[static_cast<int>(axis)] < 0 ? 0.f : 1.f);
}

template <class Handler>
void ScrollRectNested::Forward(void (Handler::*method)(PointerEventData&), std::vector<Weak<Handler>> others,
                               PointerEventData& data) {
    if (ParentScrollRect) (ParentScrollRect.Get()->*method)(data);
    for (const auto& other : others)
        if (other) (other.Get()->*method)(data);
}

void ScrollRectNested::OnInitializePotentialDrag(PointerEventData& data) {
    Forward(&PotentialDragHandler::OnInitializePotentialDrag, PotentialDragHandlers, data);
    ScrollRect::OnInitializePotentialDrag(data);
}
void ScrollRectNested::OnBeginDrag(PointerEventData& data) {
    _routedDrag = IsForParent(-data.delta) ? &data : nullptr;
    _routedDrag ? Forward(&BeginDragHandler::OnBeginDrag, BeginDragHandlers, data) : ScrollRect::OnBeginDrag(data);
}
void ScrollRectNested::OnDrag(PointerEventData& data) {
    _routedDrag ? Forward(&DragHandler::OnDrag, DragHandlers, data) : ScrollRect::OnDrag(data);
}
void ScrollRectNested::OnEndDrag(PointerEventData& data) {
    const bool wasRouted = std::exchange(_routedDrag, nullptr).Get();
    wasRouted ? Forward(&EndDragHandler::OnEndDrag, EndDragHandlers, data) : ScrollRect::OnEndDrag(data);
}
void ScrollRectNested::OnScroll(PointerEventData& data) {
    IsForParent(data.scrollDelta) ? Forward(&ScrollHandler::OnScroll, ScrollHandlers, data)
                                  : ScrollRect::OnScroll(data);
}
void ScrollRectNested::OnDisable() {
    if (_routedDrag) OnEndDrag(*_routedDrag);
    ScrollRect::OnDisable();
}

}  // namespace client
