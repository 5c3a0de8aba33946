#include "platform/ui/Layout.h"

#include "platform/ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace platform {

static const Components<LayoutElement, SizeFitter, RowLayout, ColumnLayout, GridLayout> registeredGridLayout;

namespace {
void AskForLayout(const Component& component) {
    if (Canvas* canvas = component.Transform().RootCanvas()) canvas->SetLayoutDirty(component.GetObject());
}
constexpr int Index(Axis axis) { return static_cast<int>(axis); }
constexpr Axis AXES[] = {Axis::HORIZONTAL, Axis::VERTICAL};
}  // namespace

LayoutSizes SizesOf(const Object& object, Axis axis) {
    const auto& parts = object.transform.parts;
    const auto ask = [axis](const LayoutSource* source) { return source ? source->Sizes(axis) : LayoutSizes(); };
    const LayoutSizes graphic = ask(parts.graphic), element = ask(parts.layoutElement), group = ask(parts.layoutGroup);
    const auto choose = [&](float LayoutSizes::*value) {
        return element.*value >= 0 ? element.*value : std::max({graphic.*value, group.*value, 0.f});
    };
    const float minimum = choose(&LayoutSizes::minimum);
    return {minimum, std::max(choose(&LayoutSizes::preferred), minimum), choose(&LayoutSizes::flexible)};
}

void LayoutElement::Describe(Description& d) {
    d("minWidth", _minimum.x)("minHeight", _minimum.y)("preferredWidth", _preferred.x)("preferredHeight", _preferred.y);
    d("flexibleWidth", _flexible.x)("flexibleHeight", _flexible.y)("ignoreLayout", _ignoreLayout);
}
void LayoutElement::OnEnable() {
    Transform().parts.layoutElement = this;
    AskForLayout(*this);
}
void LayoutElement::OnDisable() {
    Transform().parts.layoutElement = nullptr;
    AskForLayout(*this);
}
void LayoutElement::Set(vec2& stored, vec2 size) {
    if (stored == size) return;
    stored = size;
    AskForLayout(*this);
}
LayoutSizes LayoutElement::Sizes(Axis axis) const {
    const int i = Index(axis);
    return {_minimum[i], _preferred[i], _flexible[i]};
}

void SizeFitter::OnEnable() {
    Transform().parts.sizeFitter = this;
    AskForLayout(*this);
}
void SizeFitter::OnDisable() { Transform().parts.sizeFitter = nullptr; }

std::span<const std::pair<std::string_view, Alignment>> Names(Alignment) {
    static constexpr std::pair<std::string_view, Alignment> names[] = {
        {"UpperLeft", Alignment::UPPER_LEFT},       {"UpperCenter", Alignment::UPPER_CENTER},
        {"UpperRight", Alignment::UPPER_RIGHT},     {"MiddleLeft", Alignment::MIDDLE_LEFT},
        {"MiddleCenter", Alignment::MIDDLE_CENTER}, {"MiddleRight", Alignment::MIDDLE_RIGHT},
        {"LowerLeft", Alignment::LOWER_LEFT},       {"LowerCenter", Alignment::LOWER_CENTER},
        {"LowerRight", Alignment::LOWER_RIGHT},
    };
    return names;
}
float Lead(Alignment alignment, Axis axis) {
    const int place = static_cast<int>(alignment);
    return (axis == Axis::HORIZONTAL ? place % 3 : place / 3) * .5f;
}
bool FromText(std::string_view text, Padding& value) { return ReadNumbers(text, &value.left, 4); }

void LayoutGroup::OnEnable() {
    Transform().parts.layoutGroup = this;
    SetDirty();
}
void LayoutGroup::OnDisable() {
    SetDirty();
    Transform().parts.layoutGroup = nullptr;
}
void LayoutGroup::SetDirty() { AskForLayout(*this); }
std::vector<Object*> LayoutGroup::Arranged() const {
    std::vector<Object*> children;
    for (const auto& child : GetObject().Children()) {
        const LayoutElement* e = child->transform.parts.layoutElement;
        if (child->IsActive() && !(e && e->IgnoresLayout())) children.push_back(child.get());
    }
    return children;
}
float LayoutGroup::FreeRoom(Axis axis) const { return Transform().Size()[Index(axis)] - _padding.Both(axis); }

void LineLayout::Describe(Description& d) {
    LayoutGroup::Describe(d);
    d("spacing", _spacing)("control", _control)("expand", _expand);
}
namespace {
bool Has(LineLayout::Axes axes, Axis axis) { return static_cast<int>(axes) & (axis == Axis::HORIZONTAL ? 1 : 2); }
}  // namespace
LayoutSizes LineLayout::Wanted(const Object& child, Axis axis) const {
    const float own = child.transform.SizeDelta()[Index(axis)];
    LayoutSizes sizes = Has(_control, axis) ? SizesOf(child, axis) : LayoutSizes{own, own, 0};
    if (Has(_expand, axis)) sizes.flexible = std::max(sizes.flexible, 1.f);
    return sizes;
}
LayoutSizes LineLayout::Sum(Axis axis) const {
    LayoutSizes all{0, 0, 0};
    const auto children = Arranged();
    for (const Object* child : children) {
        const LayoutSizes s = Wanted(*child, axis);
        if (axis == _along)
            all = {all.minimum + s.minimum, all.preferred + s.preferred, all.flexible + s.flexible};
        else
            all = {std::max(all.minimum, s.minimum), std::max(all.preferred, s.preferred),
                   std::max(all.flexible, s.flexible)};
    }
    float extra = _padding.Both(axis);
    if (axis == _along && !children.empty()) extra += _spacing * (children.size() - 1);
    return {all.minimum + extra, all.preferred + extra, all.flexible};
}
void LineLayout::Arrange(Axis axis) {
    const auto children = Arranged();
    const bool controls = Has(_control, axis);
    const float lead = Lead(_alignment, axis), room = FreeRoom(axis);
    const auto place = [&](Object& child, float start, float slot) {
        const float size = controls ? slot : child.transform.SizeDelta()[Index(axis)];
        child.transform.Place(axis, start + (slot - size) * lead, size);
    };
    if (axis != _along) {
        for (Object* child : children) {
            const LayoutSizes s = Wanted(*child, axis);
            const float slot = std::max(s.minimum, s.flexible > 0 ? room : std::min(room, s.preferred));
            place(*child, _padding.Before(axis) + (room - slot) * lead, slot);
        }
        return;
    }
    const float between = _spacing * (std::max<size_t>(children.size(), 1) - 1), free = room - between;
    const LayoutSizes all = Sizes(axis);
    const float edges = _padding.Both(axis) + between;
    const float minimum = all.minimum - edges, preferred = all.preferred - edges;
    const float grown = preferred > minimum ? std::clamp((free - minimum) / (preferred - minimum), 0.f, 1.f) : 0;
    const float surplus = std::max(0.f, free - preferred);
    float at = _padding.Before(axis) + (all.flexible > 0 ? 0 : surplus * lead);
    for (Object* child : children) {
        const LayoutSizes s = Wanted(*child, axis);
        const float slot =
            std::lerp(s.minimum, s.preferred, grown) + (all.flexible > 0 ? s.flexible * surplus / all.flexible : 0);
        place(*child, at, slot);
        at += slot + _spacing;
    }
}

void GridLayout::Describe(Description& d) {
    LayoutGroup::Describe(d);
    d("cell", _cell)("spacing", _spacing)("columns", _columns);
}
int GridLayout::Columns() const {
    if (_columns > 0) return _columns;
    const float step = _cell.x + _spacing.x;
    return step <= 0 ? 1 : std::max(1, static_cast<int>((FreeRoom(Axis::HORIZONTAL) + _spacing.x + .001f) / step));
}
LayoutSizes GridLayout::Sum(Axis axis) const {
    const int i = Index(axis), count = static_cast<int>(Arranged().size());
    const auto length = [&](int cells) {
        return _padding.Both(axis) + std::max(0.f, cells * (_cell[i] + _spacing[i]) - _spacing[i]);
    };
    if (axis == Axis::VERTICAL) {
        const float height = length((count + Columns() - 1) / Columns());
        return {height, height, -1};
    }
    if (_columns > 0) return {length(_columns), length(_columns), -1};
    return {length(1), length(std::max(1, static_cast<int>(std::ceil(std::sqrt(count))))), -1};
}
void GridLayout::Arrange(Axis axis) {
    const int i = Index(axis), columns = Columns();
    const auto children = Arranged();
    const int count = static_cast<int>(children.size());
    const int cells = axis == Axis::HORIZONTAL ? std::min(columns, count) : (count + columns - 1) / columns;
    const float used = cells * (_cell[i] + _spacing[i]) - _spacing[i];
    const float start = _padding.Before(axis) + (FreeRoom(axis) - used) * Lead(_alignment, axis);
    for (int n = 0; n < count; ++n) {
        const int cell = axis == Axis::HORIZONTAL ? n % columns : n / columns;
        children[n]->transform.Place(axis, start + cell * (_cell[i] + _spacing[i]), _cell[i]);
    }
}

namespace {
// Groups within groups are measured from the inside out, then sized from the outside in.
void Measure(Object& object, Axis axis) {
    auto& parts = object.transform.parts;
    if (parts.layoutGroup) {
        for (const auto& child : object.Children())
            if (child->IsActive()) Measure(*child, axis);
        parts.layoutGroup->Calculate(axis);
    }
    if (parts.layoutElement) parts.layoutElement->OnLayoutCalculated(axis);
}
// The last word on a size has the element; setting it there is no reason for another layout.
void TellNewSize(RectTransform& t) {
    const vec2 size = t.Size();
    if (!t.parts.layoutElement || size == t.layout.seen) return;
    t.layout.hears = true;
    try {
        t.parts.layoutElement->OnResize();
    } catch (...) { LogException("OnResize"); }
    t.layout.hears = false;
    t.layout.seen = t.Size();
}
void Arrange(Object& object, Axis axis) {
    RectTransform& t = object.transform;
    if (const SizeFitter* fit = t.parts.sizeFitter; fit && fit->On(axis) != SizeFitter::Fit::OFF) {
        const LayoutSizes sizes = SizesOf(object, axis);
        t.SetLayoutSize(axis, fit->On(axis) == SizeFitter::Fit::MINIMUM ? sizes.minimum : sizes.preferred);
    }
    TellNewSize(t);
    if (t.parts.layoutGroup) {
        t.parts.layoutGroup->Arrange(axis);
        for (const auto& child : object.Children())
            if (child->IsActive()) Arrange(*child, axis);
    }
    t.layout.dirty = false;
    t.layout.arranged = t.Size();
}
enum class Extent { CHANGED, ALL };
void Settle(Object& object, Extent extent, vec2 parentSize, bool arrangedFromAbove = false) {
    RectTransform& t = object.transform;
    auto& parts = t.parts;
    vec2 size = t.Size(parentSize);
    if (parts.layoutElement && size != t.layout.seen) {
        TellNewSize(t);
        size = t.Size(parentSize);
    }
    if (parts.layoutGroup || parts.sizeFitter) {
        if (t.layout.dirty || size != t.layout.arranged || (extent == Extent::ALL && !arrangedFromAbove)) {
            for (const Axis axis : AXES) {
                Measure(object, axis);
                Arrange(object, axis);
            }
            size = t.Size(parentSize);
            arrangedFromAbove = true;
        }
    }
    arrangedFromAbove = arrangedFromAbove && parts.layoutGroup;
    // By index: those who hear of a new size may add children.
    for (size_t i = 0; i < object.Children().size(); ++i)
        if (Object& child = *object.Children()[i]; child.IsActive()) Settle(child, extent, size, arrangedFromAbove);
}
constexpr int MOST_ROUNDS = 4;  // Those who set a size when it changes need another one.
}  // namespace

void RebuildLayout(Object& object) {
    const RectTransform* parent = object.transform.Parent();
    const vec2 parentSize = parent ? parent->Size() : vec2(0);
    for (const Extent extent : {Extent::ALL, Extent::CHANGED}) Settle(object, extent, parentSize);
}

void Canvas::SetLayoutDirty(Object& object) {
    _layoutDirty = true;
    Object* top = &object;
    while (top->Parent() && top->Parent()->transform.parts.layoutGroup) top = top->Parent();
    top->transform.layout.dirty = true;
}
void Canvases::UpdateLayout() {
    if (BeforeLayout) BeforeLayout();
    for (size_t i = 0; i < _all.size(); ++i) {
        Canvas& canvas = *_all[i];
        if (!canvas.IsRoot()) continue;
        for (int round = 0; round < MOST_ROUNDS && std::exchange(canvas._layoutDirty, false); ++round)
            Settle(canvas.GetObject(), std::exchange(canvas._relayoutAll, false) ? Extent::ALL : Extent::CHANGED,
                   vec2(0));
    }
}

}  // namespace platform
