#pragma once

#include "platform/ui/Graphic.h"

namespace platform {

// One copy of the graphic behind it: <Shadow color="#00000080" distance="0 -2" useGraphicAlpha="true"/>
class Shadow : public MeshEffect {
public:
    void Describe(Description& d) override;

    const Color& EffectColor() const { return _color; }
    void SetEffectColor(const Color& color);
    vec2 EffectDistance() const { return _distance; }
    void SetEffectDistance(vec2 distance);
    bool UsesGraphicAlpha() const { return _useGraphicAlpha; }
    void SetUsesGraphicAlpha(bool uses);

    void Modify(UiMesh& mesh, const Graphic& graphic) override;

protected:
    void AddCopies(UiMesh& mesh, const Graphic& graphic, std::initializer_list<vec2> directions) const;

private:
    Color _color{0, 0, 0, .5f};
    vec2 _distance{1, -1};
    bool _useGraphicAlpha = true;
};

// Four copies, one towards each corner.
class Outline : public Shadow {
public:
    void Modify(UiMesh& mesh, const Graphic& graphic) override;
};

// Colours along a way from 0 to 1. In templates: "#102030 #405060", evenly spread, or each with its place: "red@0.2".
struct ColorGradient {
    struct Key {
        float position;
        Color color;
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys{{0, {0, 0, 0, 1}}, {1, {1, 1, 1, 1}}};  // By position.

    Color At(float position) const;
    bool operator==(const ColorGradient&) const = default;
};
bool FromText(std::string_view text, ColorGradient& gradient);

// Colours the graphic from left to right, from bottom to top, or from its middle outwards.
//   <Gradient type="Vertical" blend="Multiply" offset="0" colors="#808080 white"/>
class Gradient : public MeshEffect {
public:
    enum class Shape { Horizontal, Vertical, Radial, Diamond };
    enum class Blend { Override, Add, Multiply };

    void Describe(Description& d) override;
    void Set(Shape shape, Blend blend, float offset, ColorGradient colors);

    void Modify(UiMesh& mesh, const Graphic& graphic) override;

private:
    std::vector<float> Cuts(int axis) const;
    uint32_t Colored(uint32_t color, vec2 part) const;

    Shape _shape = Shape::Horizontal;
    Blend _blend = Blend::Multiply;
    float _offset = 0;
    ColorGradient _colors;
};

}  // namespace platform
