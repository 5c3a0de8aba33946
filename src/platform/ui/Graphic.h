#pragma once

#include "platform/render/Material.h"
#include "platform/scene/Object.h"
#include "platform/ui/Layout.h"
#include "platform/ui/UiMesh.h"

namespace platform {

class Canvas;

// Something visible in a window: a picture, a text. Derived classes append their quads in Draw and call SetDirty when
// these would change; drawing, clipping and hits are the canvas's business.
class Graphic : public Component, public LayoutSource {
public:
    void Describe(Description& d) override;  // "color", "hits", "material"
    void OnEnable() override;
    void OnDisable() override;

    const Color& GetColor() const { return _color; }
    virtual void SetColor(const Color& color);

    // Multiplies the colour without changing the quads: for states and fades.
    const Color& Tint() const { return _tint; }
    void SetTint(const Color& tint);
    // From the present tint, in real time, whatever else the game's clock does. A later one replaces it.
    virtual void CrossFade(const Color& tint, float seconds);

    Material GetMaterial() const { return _material; }
    void SetMaterial(Material material);

    bool TakesHits() const { return _hits; }
    void SetTakesHits(bool hits);
    virtual bool IsHitAt(vec2 local) const { return Transform().LocalRect().Contains(local); }
    virtual bool Covers(vec2 local) const { return Transform().LocalRect().Contains(local); }  // As a mask's shape.

    // Appends the quads in the object's own space: Transform().LocalRect() is to be filled.
    virtual void Draw(UiMesh& mesh) = 0;
    LayoutSizes Sizes(Axis) const override { return {}; }

    // Where it is shown; nullptr outside any.
    Canvas* GetCanvas() const;
    // Drawn anew if something changed, with all MeshEffects of the object. `pixelScale` is how many pixels one of its
    // units covers now. While that changes from frame to frame the mesh stays as it is, and is then made sharp again.
    const UiMesh& Mesh(float pixelScale);
    const Rect& MeshBounds() const { return _meshBounds; }
    float PixelScale() const { return _drawnScale; }  // What the mesh is made for.

    void SetDirty();        // The quads change.
    void SetLayoutDirty();  // The wanted size changes as well.

private:
    Color _color, _tint;
    bool _hits = true, _dirty = true;
    vec2 _drawnSize{0};
    vec2 _drawnPivot{0};
    float _drawnScale = 0, _lastScale = 0;
    Material _material = Material::Usual;
    Rect _meshBounds;
    UiMesh _mesh;
};

// Takes hits without showing anything.
class NonDrawingGraphic : public Graphic {
public:
    void Draw(UiMesh&) override {}
};

// A component beside a graphic that changes its quads: a shadow, an outline, a gradient. Applied in component order.
class MeshEffect : public Component {
public:
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    virtual void Modify(UiMesh& mesh, const Graphic& graphic) = 0;

protected:
    void Changed();
};

}  // namespace platform
