#pragma once

#include "platform/ui/ScrollRect.h"

namespace client {

// A scroll view within another. A drag goes to the outer one, and whole, if it begins across this one's direction or
// would push it over an end; the same holds for each turn of the wheel.
class ScrollRectNested : public ScrollRect {
public:
    void Describe(Description& d) override;
    void OnDisable() override;

    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData& data) override;
    void OnScroll(PointerEventData& data) override;

    // Those who get what is not for this one.
    Weak<ScrollRect> ParentScrollRect;
    std::vector<Weak<PotentialDragHandler>> PotentialDragHandlers;
    std::vector<Weak<BeginDragHandler>> BeginDragHandlers;
    std::vector<Weak<DragHandler>> DragHandlers;
    std::vector<Weak<EndDragHandler>> EndDragHandlers;
    std::vector<Weak<ScrollHandler>> ScrollHandlers;

private:
    bool IsForParent(vec2 way) const;  // `way`: towards where the view would move over its content.
    template <class Handler>
    void Forward(void (Handler::*method)(PointerEventData&), std::vector<Weak<Handler>> others, PointerEventData& data);

    Weak<PointerEventData> _routedDrag;
};

}  // namespace client
