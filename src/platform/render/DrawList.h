#pragma once

#include "platform/ui/Canvas.h"

#include <vector>

namespace platform {

// All that the screen's canvases show, as quads in pixels and as few draw calls as their order allows. It knows no
// graphics driver.
class DrawList {
public:
    struct Batch {
        enum Action : uint8_t { DRAW, PUSH_MASK, POP_MASK };
        Action action = DRAW;
        bool grey = false;
        int masks = 0;  // It shows where this many shapes cover.
        Rect clip;
        std::shared_ptr<const Texture> texture;  // nullptr: plain colours.
        size_t firstQuad = 0, quads = 0;
    };

    bool Update(Canvases& canvases);  // false: it would show the same as before.

    // Colours are multiplied by their alpha; places are pixels from the lower left corner.
    const std::vector<UiVertex>& Vertices() const { return _vertices; }
    const std::vector<Batch>& Batches() const { return _batches; }

private:
    struct Placement;
    void Add(const CanvasItem& item, const mat4& canvasToScreen);
    void AddMesh(const UiMesh& mesh, const Placement& placement, Batch state, const Color& tint, bool additive);
    void PopMask();
    Batch& BatchFor(const Batch& state, bool isSmall);

    std::vector<UiVertex> _vertices;
    std::vector<Batch> _batches;
    std::vector<std::pair<size_t, size_t>> _masks;  // The batches of each shape that is pushed.
    std::vector<std::pair<Weak<Canvas>, unsigned>> _versions;
    Rect _screen;
    bool _isSharp = false;  // Every mesh is made for the scale at which it is shown.
};

}  // namespace platform
