#pragma once

#include "platform/space/Space.h"
#include "platform/space/paint/MeshPainter.h"

#include <functional>
#include <list>
#include <set>

namespace platform {

// The renderer's part that takes the cameras' pictures, and shows those of the screen.
class CameraPainter {
public:
    CameraPainter(World& world, Gpu& gpu);
    ~CameraPainter();

    // Takes the pictures that are out of date; those of stages only if they are shown. true: the screen changes.
    bool Update(const std::function<bool(const Texture&)>& isShown, bool isScreenCovered);
    bool IsSettling() const { return _isSettling; }  // The next Update would make a picture smoother still.

    bool CoversScreen() const { return !_onScreen.empty() && _onScreen[0].isSolid; }
    void Show(ivec2 size, float upwards);  // Into what is bound.

    bool Rehearse(DrawQueue& queue, Space::Shown shown);  // See Space.

private:
    struct Shown {
        std::shared_ptr<const Texture> picture;
        bool isSolid, needsSoftening;
        bool isFinished;  // Even in its alpha: it can be copied as it is, which costs a fiftieth of a shader.
    };
    struct Multisampled;
    struct Shot {
        Color background;
        bool multisampled = false;
        vec2 shift{0};
        const MeshMaterial* backdrop = nullptr;  // Behind all that is opaque.
        bool alphaIsDepth = false;
    };

    bool Update(Camera& camera, bool isOnScreen);
    uint64_t SignatureOf(DrawQueue& queue, const Camera& camera);
    void TakeCloseUp(Camera& camera, const Texture& target, Shot shot);
    void TakeOverTime(Camera& camera, DrawQueue& queue, bool rests);
    void Take(DrawQueue& queue, const Texture& target, const Shot& shot);
    void Fill(const Texture& target, const MeshMaterial& material);
    Multisampled& MultisampledOf(ivec2 size);
    bool IsMultisampled(const Camera& camera) const;

    World& _world;
    Space& _space;
    Gpu& _gpu;
    MeshPainter _meshes;
    std::list<Multisampled> _multisampled;
    std::vector<Shown> _onScreen;
    std::set<std::tuple<const Shader*, std::string, bool>> _rehearsed;  // With its defines, and if multisampled.
    Space::Quality _quality;
    bool _isSettling = false;
};

}  // namespace platform
