#pragma once

#include "platform/ui/Canvas.h"

#include <vector>

namespace platform {

// All that the screen's canvases show, as quads in pixels and as few draw calls as their order allows. It knows no
// graphics driver.
class DrawList {
public:
    static constexpr int NONE = -1;

    // What a mask's graphic covers. Shapes are drawn first, side by side on sheets, and read from there by what shows
    // through them: unlike with a stencil their edges are smooth. One within another goes on the next sheet.
    struct Shape {
        size_t sheet = 0;
        Rect place;      // On the screen.
        vec2 offset{0};  // From there to its place on the sheet.
    };
    struct Batch {
        int into = NONE;     // The shape that it draws, in place of the screen.
        int through = NONE;  // The shape through which it shows.
        bool grey = false;
        bool isWhite = true;  // All its vertices are: the texture is shown as it is.
        Rect clip;
        std::shared_ptr<const Texture> texture;  // nullptr: plain colours.
        size_t firstQuad = 0, quads = 0;
    };
    struct Sheet {
        vec2 size{0};
        vec2 next{0};  // Where the last row of shapes goes on.
    };

    bool Update(Canvases& canvases);               // false: it would show the same as before.
    bool IsCovered() const { return _isCovered; }  // It begins with a Cover: nothing behind the canvases is seen.

    // Colours are multiplied by their alpha; places are pixels from the lower left corner.
    const std::vector<UiVertex>& Vertices() const { return _vertices; }
    const std::vector<Batch>& Batches() const { return _batches; }
    const Shape& ShapeAt(int index) const { return _shapes[static_cast<size_t>(index)]; }
    const std::vector<Sheet>& Sheets() const { return _sheets; }

private:
    struct Placement;
    void Add(const CanvasItem& item, const mat4& canvasToScreen);
    void AddMesh(const UiMesh& mesh, const Placement& placement, Batch state, const Color& tint, bool additive);
    void AddFringes(std::span<const UiVertex> quads, size_t first, const Placement& placement);
    void PlaceOnSheet(Shape& shape, const Rect& place);
    Batch& BatchFor(const Batch& state, bool isSmall);

    std::vector<UiVertex> _vertices;
    std::vector<Batch> _batches;
    std::vector<Shape> _shapes;
    std::vector<Sheet> _sheets;
    std::vector<int> _pushed;  // Shapes, the innermost last.
    std::vector<std::pair<Weak<Canvas>, unsigned>> _versions;
    Rect _screen;
    bool _isCovered = false;
    bool _isSharp = false;  // Every mesh is made for the scale at which it is shown.
};

}  // namespace platform
