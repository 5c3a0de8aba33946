#include "ui/widgets/DynamicScrollView.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {
const Components<DynamicVScrollView, DynamicHScrollView> registeredDynamicHScrollView;

constexpr float STANDSTILL = .01f;
constexpr int SPARE_LINES = 2;

int LinesFor(int items, int inLine) { return (items + inLine - 1) / inLine; }
}  // namespace

void DynamicScrollView::Describe(Description& d) {
    d.FIELDS(_scroll, _itemSize, _forceItemSize, _resetItemAnchors, _stretchGap, _leastBreadth);
}

float DynamicScrollView::ContentAnchoredPosition() const {
    const vec2 position = Content().transform.AnchoredPosition();
    return _axis == Axis::VERTICAL ? -position.y : position.x;
}
void DynamicScrollView::SetContentAnchoredPosition(float position) {
    vec2 place = Content().transform.AnchoredPosition();
    place[Along()] = _axis == Axis::VERTICAL ? -position : position;
    Content().transform.SetAnchoredPosition(place);
}
float DynamicScrollView::LastPosition() const {
    return std::min(0.f, (_scroll->Viewport()->Size() - Content().transform.Size())[Along()]);
}

void DynamicScrollView::Init(IDynamicScrollViewDataSource& src, bool setupItems) {
    if (_itemSize <= 0 || _divider < 1) throw std::runtime_error(GetObject().name + ": a list needs an item size");
    _dataSrc = &src;
    _nextInsertItemNo = 0;
    FitViews();
    UpdateSize();
    if (setupItems) UpdateData();
    _prevAnchoredPosition = ContentAnchoredPosition();
}

void DynamicScrollView::UpdateSize() {
    RectTransform& content = Content().transform;
    const float before = content.Size()[Along()];
    const float size = _itemSize * static_cast<float>(LinesFor(_dataSrc->ItemCount(), _divider)) + Paddings();
    content.SetSize(_axis, size);
    // A list that became much shorter would be empty until it has sprung back.
    if (size < before && ContentAnchoredPosition() < LastPosition()) SetContentAnchoredPosition(LastPosition());
}

void DynamicScrollView::FitViews() {
    _viewportSize = _scroll->Viewport()->Size();
    if (_leastBreadth > 0) {
        const float room = Content().transform.Size()[Across()] + _stretchGap;
        _divider = std::max(1, static_cast<int>(room / (_leastBreadth + _stretchGap)));
    }
    const int lines = static_cast<int>(std::ceil(std::max(0.f, _viewportSize[Along()]) / _itemSize)) + SPARE_LINES;
    while (std::ssize(_items) < _divider * lines) _items.emplace_back(&_dataSrc->GetItem());

    for (; std::ssize(_items) % _divider != 0; _items.pop_back()) _dataSrc->ReturnItem(*_items.back());
    const float breadth = (Content().transform.Size()[Across()] + _stretchGap) / static_cast<float>(_divider);
    for (const auto& item : _items) {
        RectTransform& view = item->Transform();
        vec2 size = view.Size();
        for (const int axis : {0, 1})
            if (_forceItemSize[axis] > 0) size[axis] = _forceItemSize[axis];
        if (_stretchGap >= 0) size[Across()] = breadth - _stretchGap;
        if (_resetItemAnchors) view.SetAnchors({0, 1}, {0, 1});
        view.SetSize(size);
    }
}

void DynamicScrollView::UpdateData() {
    if (!_dataSrc) return;
    UpdateSize();
    UpdateItems(_divider * std::max(0, static_cast<int>(LinesScrolled())));
}

int DynamicScrollView::UpdateItems(int startIndex) {
    _nextInsertItemNo = startIndex;
    for (size_t i = 0; i < _items.size(); ++i) UpdateItem(startIndex++, *_items[i]);
    return startIndex;
}

void DynamicScrollView::UpdateItem(int index, Component& view) {
    const bool exists = index >= 0 && index < _dataSrc->ItemCount();
    view.GetObject().SetActive(exists);
    if (!exists) return;
    view.Transform().SetAnchoredPosition(PositionForItem(index, view.Transform()));
    _dataSrc->UpdateItem(index, view);
}

void DynamicScrollView::LateUpdate() {
    if (!_dataSrc) return;
    if (_scroll->Viewport()->Size() != _viewportSize) {
        FitViews();
        UpdateData();
    }
    const float position = ContentAnchoredPosition(), moved = position - _prevAnchoredPosition;
    if (std::abs(moved) <= STANDSTILL) return;
    _prevAnchoredPosition = position;

    // Going on, the first line kept is the one under the view's edge; going back, the one before it.
    const int first = _nextInsertItemNo / _divider;
    if (moved < 0)
        MoveToLine(std::max(first, static_cast<int>(std::ceil(LinesScrolled())) - 1));
    else
        MoveToLine(std::min(first, static_cast<int>(std::floor(LinesScrolled())) - 1));
}

void DynamicScrollView::MoveToLine(int line) {
    const int start = line * _divider, views = static_cast<int>(_items.size());
    if (std::abs(start - _nextInsertItemNo) >= views) {  // What a jump passes over is never filled in.
        UpdateItems(start);
        return;
    }
    while (_nextInsertItemNo < start) {
        std::ranges::rotate(_items, _items.begin() + 1);
        UpdateItem(views + _nextInsertItemNo++, *_items.back());
    }
    while (_nextInsertItemNo > start) {
        std::ranges::rotate(_items, _items.end() - 1);
        UpdateItem(--_nextInsertItemNo, *_items.front());
    }
}

void DynamicScrollView::ScrollTo(int index) {
    _scroll->StopMovement();
    SetContentAnchoredPosition(std::clamp(_leadPadding - LineStart(index), LastPosition(), 0.f));
    _prevAnchoredPosition = ContentAnchoredPosition();
    UpdateData();
}

void DynamicScrollView::Clear() {
    const auto source = std::exchange(_dataSrc, nullptr);
    for (const auto& item : std::exchange(_items, {}))
        if (source && item) source->ReturnItem(*item);
}

std::vector<Component*> DynamicScrollView::AllItems() const {
    std::vector<Component*> views;
    for (const auto& item : _items) views.push_back(&*item);
    return views;
}
std::vector<Component*> DynamicScrollView::ActiveItems() const {
    auto views = AllItems();
    std::erase_if(views, [](const Component* view) { return !view->GetObject().IsActive(); });
    return views;
}

float DynamicScrollView::LineStart(int index) const {
    return static_cast<float>(index / _divider) * _itemSize + _leadPadding;
}
float DynamicScrollView::SlotStart(int index) const {
    const float breadth = Content().transform.Size()[Across()] + std::max(0.f, _stretchGap);
    return breadth / static_cast<float>(_divider) * static_cast<float>(index % _divider);
}

void DynamicVScrollView::Describe(Description& d) {
    DynamicScrollView::Describe(d);
    d("_topPadding", _leadPadding)("_bottomPadding", _endPadding)("_columns", _divider);
}
vec2 DynamicVScrollView::PositionForItem(int index, const RectTransform& view) const {
    return vec2(SlotStart(index), -LineStart(index) - view.Size().y) + view.Size() * view.Pivot();
}

void DynamicHScrollView::Describe(Description& d) {
    DynamicScrollView::Describe(d);
    d("_leftPadding", _leadPadding)("_rightPadding", _endPadding)("_rows", _divider);
}
vec2 DynamicHScrollView::PositionForItem(int index, const RectTransform& view) const {
    // Rows hang from anchors at the top, and stand on a view's own.
    const float bottom = _resetItemAnchors ? -SlotStart(index) - view.Size().y : SlotStart(index);
    return vec2(LineStart(index), bottom) + view.Size() * view.Pivot();
}

void FocusOn(ScrollRect& scroll, int elementIndex, int countItemInRow, const RectTransform* content, int childsCount) {
    RectTransform& scrolled = *Weak(scroll.Content());
    if (!content) content = &scrolled;
    if (childsCount < 0) childsCount = static_cast<int>(content->GetObject().Children().size());
    if (childsCount == 0 || countItemInRow < 1) return;
    const float rowHeight = content->Size().y / static_cast<float>(LinesFor(childsCount, countItemInRow));
    const float offset = content == &scrolled ? 0 : content->AnchoredPosition().y;
    const float y = rowHeight * static_cast<float>(elementIndex / countItemInRow - 1) - offset;
    const float hidden = std::max(0.f, scrolled.Size().y - scroll.Viewport()->Size().y);
    scroll.StopMovement();
    scrolled.SetAnchoredPosition({scrolled.AnchoredPosition().x, std::clamp(y, 0.f, hidden)});
}
void FocusOn(ScrollRect& scroll, const RectTransform& element, int countItemInRow, const RectTransform* content,
             int childsCount) {
    FocusOn(scroll, static_cast<int>(element.GetObject().SiblingIndex()), countItemInRow, content, childsCount);
}

}  // namespace client
