#pragma once

#include "platform/ui/ScrollRect.h"

#include <deque>

namespace client {

// What a screen does for its recycling list.
class IDynamicScrollViewDataSource {
public:
    virtual ~IDynamicScrollViewDataSource() = default;
    virtual int ItemCount() const = 0;
    virtual Component& GetItem() = 0;  // A new or pooled view, already below the list's Content().
    virtual void ReturnItem(Component& view) = 0;
    virtual void UpdateItem(int index, Component& view) = 0;
};

// Shows a list of any length with as many views as fit, and two lines more: those that leave at one end come back at
// the other. It stands behind its ScrollRect, to follow it within the frame. See the template RecyclingList.
class DynamicScrollView : public Component {
public:
    void Describe(Description& d) override;
    void LateUpdate() override;

    void Init(IDynamicScrollViewDataSource& src, bool setupItems = true);  // Without them: call UpdateData later.
    void UpdateData();                                                     // After count or contents changed.
    void Clear();                                                          // Gives the views back.
    int UpdateItems(int startIndex);                                       // The index after the last.
    void ScrollTo(int index);  // Its line comes to the start of the view, as far as the list's end allows.

    std::vector<Component*> ActiveItems() const;  // Both by their indices.
    std::vector<Component*> AllItems() const;
    Object& Content() const { return _scroll->Content()->GetObject(); }
    ScrollRect& Scroll() const { return *_scroll; }

    // 0 at the list's start, and falling from there.
    float ContentAnchoredPosition() const;
    void SetContentAnchoredPosition(float position);

protected:
    explicit DynamicScrollView(Axis axis) : _axis(axis) {}
    virtual vec2 PositionForItem(int index, const RectTransform& view) const = 0;
    virtual float Paddings() const = 0;
    float LineStart(int index) const;
    float SlotStart(int index) const;

    int _divider = 1;  // Items in a line.
    float _leadPadding = 0, _endPadding = 0;
    bool _resetItemAnchors = true;

private:
    int Along() const { return static_cast<int>(_axis); }
    int Across() const { return 1 - Along(); }
    float LinesScrolled() const { return (-ContentAnchoredPosition() - _leadPadding) / _itemSize; }
    float LastPosition() const;
    void UpdateSize();
    void FitViews();
    void MoveToLine(int line);
    void UpdateItem(int index, Component& view);

    const Axis _axis;
    Weak<ScrollRect> _scroll;
    float _itemSize = -1;    // From one line to the next.
    vec2 _forceItemSize{0};  // Counts where it is above 0.
    float _stretchGap = -1;  // From 0 on the views share the list's breadth, with this gap between them.

    float _leastBreadth = 0;  // Above 0: a line has as many views as fit with this breadth each.
    Weak<IDynamicScrollViewDataSource> _dataSrc;
    std::deque<Weak<Component>> _items;
    int _nextInsertItemNo = 0;  // The index of the first.
    float _prevAnchoredPosition = 0;
    vec2 _viewportSize{0};  // That the views were made for.
};

class DynamicVScrollView : public DynamicScrollView {
public:
    DynamicVScrollView() : DynamicScrollView(Axis::VERTICAL) {}
    void Describe(Description& d) override;  // "_topPadding", "_bottomPadding", "_columns"

private:
    vec2 PositionForItem(int index, const RectTransform& view) const override;
    float Paddings() const override { return _leadPadding + _endPadding; }
};

class DynamicHScrollView : public DynamicScrollView {
public:
    DynamicHScrollView() : DynamicScrollView(Axis::HORIZONTAL) {}
    void Describe(Description& d) override;  // "_leftPadding", "_rightPadding" (room is below 0), "_rows"

private:
    vec2 PositionForItem(int index, const RectTransform& view) const override;
    float Paddings() const override { return _leadPadding - _endPadding; }
};

// For a list that holds all its elements: scrolls until the row before that of the element is at the top.
// `content` is the elements' parent, where that is only a part of what scrolls.
void FocusOn(ScrollRect& scroll, int elementIndex, int countItemInRow = 1, const RectTransform* content = nullptr,
             int childsCount = -1);
void FocusOn(ScrollRect& scroll, const RectTransform& element, int countItemInRow = 1,
             const RectTransform* content = nullptr, int childsCount = -1);

}  // namespace client
