#pragma once

#include "platform/space/Camera.h"

#include <unordered_set>

namespace platform {

class Collider;
class Visual;

// The cameras of a world and all that they can see: `world.Shared<Space>()`.
//
// What lies below a stage is a small world of its own, measured from there: only its own cameras see it, and they see
// nothing else. A ModelView is one.
class Space {
public:
    explicit Space(World& world);

    MeshMaterial globals;  // Uniforms for every material that doesn't set them.

    struct Quality {
        bool multisampling = false, anisotropicFiltering = false;
        int droppedMipmaps = 0;  // That many of the finest levels are not used.
        bool operator==(const Quality&) const = default;
    } quality;

    const std::vector<Camera*>& Cameras();  // Those that are enabled, by their depth.
    DrawQueue Collect(const Camera& camera, const View& view) const;

    // Draws at once, without a camera: to photograph something into a sheet, say. `view.size` pixels are filled from
    // `upperLeft` on, multisampled; the rest of the target stays, and is clear at first. false: there is no renderer.
    bool DrawInto(const Texture& target, DrawQueue& queue, ivec2 upperLeft = ivec2(0),
                  const Color& background = {0, 0, 0, 0});

    void AddStage(const Object& stage) { _stages.insert(&stage); }
    void RemoveStage(const Object& stage) { _stages.erase(&stage); }
    const Object* StageOf(const Object& object) const;  // nullptr: the world itself.
    mat4 PlaceOf(const Object& object) const;           // On its stage.

    // Canvases with space="World" are shown by the last screen camera that sees their layer: where their object lies,
    // as large as its scale and distance make them, always facing the viewer and hidden by nothing but other canvases.
    // So their texts are as sharp, and their buttons as much at hand, as any. This runs before every layout.
    void PlaceWorldCanvases();

private:
    friend class Camera;
    friend class Collider;
    friend class Visual;

    World& _world;
    std::vector<Camera*> _cameras;
    std::vector<Visual*> _visuals;
    std::vector<Collider*> _colliders;
    std::unordered_set<const Object*> _stages;
};

}  // namespace platform
