#pragma once

#include "platform/scene/Layers.h"
#include "platform/scene/Object.h"
#include "platform/space/View.h"

namespace platform {

// Layers by their names in templates: layers="Default; Buildings".
struct LayerSet {
    uint32_t mask = ALL_LAYERS;
};
bool FromText(std::string_view names, LayerSet& layers);

// Looks along its object's z and shows what it sees behind all canvases, or in a texture. It keeps its picture, and
// draws a new one only when something in sight has changed: a scene at rest costs next to nothing.
//
//   <Camera fieldOfView="30" near="1" far="400" background="#0d1219" layers="Default" depth="0" edges="Preset"/>
//
// With orthographicSize it has no perspective; see Lens for leastAspect. Cameras of the screen are laid over each other
// by their depth, lowest first; one with a clear background lets those before it show.
class Camera : public Component {
public:
    enum class Edges {
        Preset,    // Multisampled if the quality preset says so, else softened by a cheap filter.
        Smooth,    // Always multisampled: for small pictures.
        OverTime,  // For a scene that stands still. Without multisampling each picture is blended with those before;
                   // its shaders must write SOLID as their alpha.
        Raw,
    };

    Lens lens;
    Color background{0, 0, 0, 1};
    LayerSet layers;
    int depth = 0;
    Edges edges = Edges::Preset;
    float sharpTo = 0;  // Above 0: a close-up. What is further away than this is drawn small and blurred.

    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;

    // Of the screen's cameras that with the tag "MainCamera", else the lowest. nullptr: there is none.
    static Camera* Main(World& world);

    const std::shared_ptr<Texture>& TargetTexture() const { return _target; }
    void SetTargetTexture(std::shared_ptr<Texture> target);  // nullptr: the screen.
    bool DrawsOntoScreen() const;

    // A frozen camera keeps its picture whatever happens; it still takes one if it has none, and after Redraw.
    void SetFrozen(bool frozen) { _isFrozen = frozen; }
    void Redraw() { _signature = 0; }

    View GetView() const;
    float Aspect() const;
    Ray ScreenPointToRay(vec2 pixel) const { return GetView().RayThrough(pixel); }
    vec3 WorldToScreenPoint(vec3 world) const { return GetView().ToPicture(world); }

private:
    friend class CameraPainter;
    struct Film;
    ivec2 PictureSize() const;

    std::shared_ptr<Texture> _target;
    std::shared_ptr<Film> _film;
    uint64_t _signature = 0;  // Of what its picture shows.
    bool _isFrozen = false;
};

}  // namespace platform
