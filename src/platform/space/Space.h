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

    // A driver prepares each shader when it is first drawn with, and a scene's dozen would stop the picture. This draws
    // unseen with those that are new, close-ups included, for a frame's time at most. Call it until it gives true.
    enum class Shown { ON_SCREEN, IN_WINDOW };
    bool Rehearse(DrawQueue queue, Shown shown = Shown::ON_SCREEN);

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
