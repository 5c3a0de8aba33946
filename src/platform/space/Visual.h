#pragma once

#include "platform/render/Sprite.h"
#include "platform/scene/Object.h"
#include "platform/space/View.h"

namespace platform {

// Something that cameras see. Derive from it to choose by yourself what is drawn: a level of detail, say.
class Visual : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    // For every picture that might show it, after all late updates; never without a renderer. It must not make,
    // destroy, enable or disable anything. As long as it adds the same, unchanged, no new picture is drawn.
    virtual void Submit(DrawQueue& queue, const mat4& toWorld) = 0;
};

// A mesh with a material for each of its parts.
//   <MeshRenderer mesh="cups/urn" material="Metal"/>
class MeshRenderer : public Visual {
public:
    std::vector<MeshMaterial> materials{1};

    void Describe(Description& d) override;
    void Awake() override;

    const MeshRef& GetMesh() const { return _mesh; }
    void SetMesh(MeshRef mesh) { _mesh = std::move(mesh); }
    void Submit(DrawQueue& queue, const mat4& toWorld) override { queue.Add(_mesh, materials, toWorld); }

private:
    std::string _meshName;
    MeshMaterial _givenMaterial;
    MeshRef _mesh;
};

// A picture in the plane of its object's x and y, around its origin. For a text in the world, see Space.
//   <WorldSprite sprite="match/ring" color="gold" size="1.9 0.12" order="2"/>
class WorldSprite : public Visual {
public:
    SpriteRef sprite;  // None: a plain rectangle.
    Color color;
    vec2 size{1};
    vec2 pivot{.5f};
    int order = 0;  // A higher one is drawn over a lower one.
    bool facesCamera = false;

    void Describe(Description& d) override;
    void Submit(DrawQueue& queue, const mat4& toWorld) override;

private:
    MeshMaterial _material;
    SpriteRef _shown;
};

// Thousands of upright cards that face the camera, as one object: a crowd. Neighbours are drawn, or left out, together.
// Its shader gets the card's foot as `position`, the corner's metres from there to the right and up as `normal.xy`,
// the corner (0 to 1) as `uv.xy`, and the card's `color` and `data` as `color` and `uv.zw`.
class Billboards : public Visual {
public:
    struct Card {
        vec3 foot{0};
        vec2 size{1};
        vec4 color{1};
        vec2 data{0};
    };

    MeshMaterial material;

    void Describe(Description& d) override;  // "material"
    // Within a cell they are drawn in this order: for cards that blend, those at the back go first.
    void SetCards(std::span<const Card> cards);
    void Submit(DrawQueue& queue, const mat4& toWorld) override { queue.Add(_mesh, material, toWorld); }

private:
    MeshRef _mesh;
};

}  // namespace platform
