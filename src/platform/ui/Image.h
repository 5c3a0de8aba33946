#pragma once

#include "platform/render/Sprite.h"
#include "platform/ui/Graphic.h"

namespace platform {

// A sprite in its colour, stretched over the rectangle; without one a plain rectangle. A sprite with a border is drawn
// in nine slices, and its corners shrink where the rectangle has no room for them.
//   <Image sprite="ui/panel" color="#203040" borderScale="0.5" keepAspect="true" fill="0.3" fillFrom="Right"/>
class Image : public Graphic {
public:
    enum class Side { Left, Right, Bottom, Top };

    void Describe(Description& d) override;

    const SpriteRef& GetSprite() const { return _sprite; }
    void SetSprite(SpriteRef sprite);

    // The part of it that is shown, from 0 to 1; the rest is cut off.
    float FillAmount() const { return _fill; }
    void SetFillAmount(float amount);

    void SetNativeSize();  // The sprite's own; without one nothing changes.

    void Draw(UiMesh& mesh) override;
    LayoutSizes Sizes(Axis axis) const override;
    bool Covers(vec2 local) const override;

private:
    vec2 WholeSize(vec2 room) const;
    float CornerScale(vec2 room) const;
    void DrawWhole(UiMesh& mesh, Rect place);
    void DrawSlices(UiMesh& mesh, const Rect& place);
    void AddFilled(UiMesh& mesh, const Rect& whole, const Rect& place, const Rect& uv) const;

    SpriteRef _sprite;
    float _borderScale = 1, _fill = 1;
    Side _fillFrom = Side::Left;
    bool _keepAspect = false;
};

// Any texture, such as one that was drawn into; without one a plain rectangle.
class RawImage : public Graphic {
public:
    const std::shared_ptr<const Texture>& GetTexture() const { return _texture; }
    void SetTexture(std::shared_ptr<const Texture> texture);

    // The part of the texture that is shown: 0 to 1 from its lower left corner.
    const Rect& UvRect() const { return _uv; }
    void SetUvRect(const Rect& uv);

    void Draw(UiMesh& mesh) override;

private:
    std::shared_ptr<const Texture> _texture;
    Rect _uv{{0, 0}, {1, 1}};
};

}  // namespace platform
