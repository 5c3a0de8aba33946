#pragma once

#include "platform/scene/Object.h"

#include <span>

namespace platform {

// What a component would like for its object's size; below 0: no opinion.
struct LayoutSizes {
    float minimum = -1, preferred = -1, flexible = -1;
};

// Whoever has a say in an object's size: its graphic, its layout element, its layout group. What the element gives
// wins, else the largest value.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    // Widths are asked first; heights when the object has its final width.
    virtual LayoutSizes Sizes(Axis axis) const = 0;
};

// What all of them together ask for; 0 where nobody has an opinion.
LayoutSizes SizesOf(const Object& object, Axis axis);

// Arranges everything below the object at once, for those who must measure it now. Otherwise this happens by itself
// before the frame is drawn, for whatever changed.
void RebuildLayout(Object& object);

// Gives sizes by hand.
class LayoutElement : public Component, public LayoutSource {
public:
    void Describe(Description& d) override;  // "minWidth", "preferredHeight" and so on, "ignoreLayout"
    void OnEnable() override;
    void OnDisable() override;

    void SetMinimum(vec2 size) { Set(_minimum, size); }
    void SetPreferred(vec2 size) { Set(_preferred, size); }
    vec2 Minimum() const { return _minimum; }
    vec2 Preferred() const { return _preferred; }
    bool IgnoresLayout() const { return _ignoreLayout; }  // The group above leaves the object where it is.

    LayoutSizes Sizes(Axis axis) const override;

    virtual void OnLayoutCalculated(Axis) {}  // The group above asked for this element's sizes.
    virtual void OnResize() {}                // The rectangle has another size; may set it.

private:
    void Set(vec2& stored, vec2 size);
    vec2 _minimum{-1}, _preferred{-1}, _flexible{-1};
    bool _ignoreLayout = false;
};

// Makes its own rectangle as large as its contents ask for.
class SizeFitter : public Component {
public:
    enum class Fit { OFF, MINIMUM, PREFERRED };
    void Describe(Description& d) override { d("width", _width)("height", _height); }
    void OnEnable() override;
    void OnDisable() override;
    Fit On(Axis axis) const { return axis == Axis::HORIZONTAL ? _width : _height; }

private:
    Fit _width = Fit::OFF, _height = Fit::OFF;
};
inline std::array<std::pair<std::string_view, SizeFitter::Fit>, 3> Names(SizeFitter::Fit) {
    return {{{"Off", SizeFitter::Fit::OFF},
             {"Minimum", SizeFitter::Fit::MINIMUM},
             {"Preferred", SizeFitter::Fit::PREFERRED}}};
}

enum class Alignment {
    UPPER_LEFT,
    UPPER_CENTER,
    UPPER_RIGHT,
    MIDDLE_LEFT,
    MIDDLE_CENTER,
    MIDDLE_RIGHT,
    LOWER_LEFT,
    LOWER_CENTER,
    LOWER_RIGHT,
};
std::span<const std::pair<std::string_view, Alignment>> Names(Alignment);
// 0, 0.5 or 1: how much of the free room lies before the content, from the left or the top.
float Lead(Alignment alignment, Axis axis);

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
    float Before(Axis axis) const { return axis == Axis::HORIZONTAL ? left : top; }
    float Both(Axis axis) const { return axis == Axis::HORIZONTAL ? left + right : top + bottom; }
};
bool FromText(std::string_view text, Padding& value);  // "left right top bottom", or one number for all.

// Arranges the active children of its object. Switched off, it leaves them to whoever moves them.
class LayoutGroup : public Component, public LayoutSource {
public:
    void Describe(Description& d) override { d("padding", _padding)("alignment", _alignment); }
    void OnEnable() override;
    void OnDisable() override;

    const Padding& GetPadding() const { return _padding; }
    void SetPadding(const Padding& padding) { Set(_padding, padding); }

    LayoutSizes Sizes(Axis axis) const override { return _sizes[static_cast<int>(axis)]; }
    void Calculate(Axis axis) { _sizes[static_cast<int>(axis)] = Sum(axis); }
    virtual void Arrange(Axis axis) = 0;

protected:
    virtual LayoutSizes Sum(Axis axis) const = 0;
    std::vector<Object*> Arranged() const;  // Children that are active and don't ignore the layout.
    float FreeRoom(Axis axis) const;        // Inside the padding.
    template <class T>
    void Set(T& stored, const T& value) {
        if (stored == value) return;
        stored = value;
        SetDirty();
    }
    void SetDirty();

    Padding _padding;
    Alignment _alignment = Alignment::UPPER_LEFT;

private:
    LayoutSizes _sizes[2];
};

// A row or a column. `control` gives children the sizes they ask for, otherwise they keep their own; `expand` spreads
// the free room over all of them. Each for "Width", "Height", "Both" or "None".
class LineLayout : public LayoutGroup {
public:
    enum class Axes { NONE, WIDTH, HEIGHT, BOTH };
    void Describe(Description& d) override;  // "spacing", "control", "expand"
    void SetSpacing(float spacing) { Set(_spacing, spacing); }
    void Arrange(Axis axis) override;

protected:
    explicit LineLayout(Axis along) : _along(along) {}
    LayoutSizes Sum(Axis axis) const override;

private:
    LayoutSizes Wanted(const Object& child, Axis axis) const;
    Axis _along;
    float _spacing = 0;
    Axes _control = Axes::BOTH, _expand = Axes::NONE;
};
inline std::array<std::pair<std::string_view, LineLayout::Axes>, 4> Names(LineLayout::Axes) {
    using Axes = LineLayout::Axes;
    return {{{"None", Axes::NONE}, {"Width", Axes::WIDTH}, {"Height", Axes::HEIGHT}, {"Both", Axes::BOTH}}};
}
class RowLayout : public LineLayout {
public:
    RowLayout() : LineLayout(Axis::HORIZONTAL) {}
};
class ColumnLayout : public LineLayout {
public:
    ColumnLayout() : LineLayout(Axis::VERTICAL) {}
};

// Cells of one size, row by row from the upper left.
class GridLayout : public LayoutGroup {
public:
    void Describe(Description& d) override;  // "cell", "spacing", "columns"
    void SetCell(vec2 size) { Set(_cell, size); }
    void SetSpacing(vec2 spacing) { Set(_spacing, spacing); }
    void SetColumns(int columns) { Set(_columns, columns); }  // 0: as many as fit.
    void Arrange(Axis axis) override;

protected:
    LayoutSizes Sum(Axis axis) const override;

private:
    int Columns() const;
    vec2 _cell{100}, _spacing{0};
    int _columns = 0;
};

}  // namespace platform
