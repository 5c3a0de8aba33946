#pragma once

#include "platform/scene/Object.h"
#include "platform/ui/Graphic.h"

#include <vector>

namespace platform {

// One step of drawing a canvas, in order.
struct CanvasItem {
    enum Kind : uint8_t {
        DRAW,
        PUSH_MASK,  // What follows shows only where this graphic covers, and all that were pushed before.
        POP_MASK,
    } kind = DRAW;
    bool takesHits = false;
    Graphic* graphic = nullptr;
    mat4 toCanvas{1};  // From the graphic's space to that of the canvas.
    Color tint;        // The graphic's own times the alpha of the canvas groups above.
    Rect clip;         // In the canvas's space; what lies outside is cut off.
};

// Draws what lies below it, in tree order: later siblings over earlier, children over parents.
// The topmost canvas of a tree fits itself to the screen, or stands in the 3D world. One further below only counts
// when it overrides the sorting: then it draws its part of the tree by itself, at its own sorting order.
class Canvas : public Component {
public:
    enum class Space { SCREEN, WORLD };

    void Describe(Description& d) override;  // "space", "reference", "match", "expand", "sortingOrder" and so on
    void OnEnable() override;
    void OnDisable() override;

    Space GetSpace() const { return _space; }
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);  // And lets it count.
    bool IsRoot() const { return Transform().RootCanvas() == this; }

    // Pixels for one canvas unit; texts are drawn for this size.
    float Scale() const { return _scale; }

    // What is to be drawn, in the space of the root canvas: multiply by its ToScreen(). It is put together
    // anew only after a change; then Version() is another one. Canvases::InDrawOrder has the canvases to ask.
    const std::vector<CanvasItem>& Items();
    unsigned Version();

    // Of a root canvas: from its space to pixels. One in the world is told its place, with its distance as z, and how
    // many pixels one of its units would cover there; with 0 it is not seen. "smallest" and "largest" limit that, as
    // shares of what a unit of a screen's canvas covers.
    mat4 ToScreen() const;
    bool IsSeen() const { return _space == Space::SCREEN || _isPlaced; }
    void PlaceOnScreen(vec3 place, float pixelsPerUnit);

    void SetDirty() { _dirty = true; }
    void SetLayoutDirty(Object& object);

private:
    friend class Canvases;
    struct Above;  // What those below inherit.
    void FitToScreen(vec2 pixels);
    void Collect();
    void Collect(Object& object, const Above& above);

    Space _space = Space::SCREEN;
    vec2 _reference{1920, 1080};
    float _match = 0, _scale = 1;
    float _smallest = .1f, _largest = 4;
    vec3 _placeOnScreen{0};
    bool _isPlaced = false;
    int _sortingOrder = 0;
    bool _expands = false;  // Instead of `match`: all of the reference fits, and one side has more room.
    bool _overrideSorting = false;
    bool _dirty = true, _layoutDirty = true, _relayoutAll = true;  // Kept by the root.
    unsigned _version = 0;
    std::vector<CanvasItem> _items;
};
inline std::array<std::pair<std::string_view, Canvas::Space>, 2> Names(Canvas::Space) {
    return {{{"Screen", Canvas::Space::SCREEN}, {"World", Canvas::Space::WORLD}}};
}

// All canvases of a world and the size of its screen: `world.Shared<Canvases>()`.
class Canvases {
public:
    explicit Canvases(World& world);

    vec2 ScreenSize() const { return _screenSize; }  // Pixels.
    void SetScreenSize(vec2 pixels);
    Event<> OnResize;

    // Back to front. Those in the world come first, and those of the screen are laid over them.
    const std::vector<Canvas*>& InDrawOrder();
    const std::vector<Canvas*>& All() const { return _all; }

    std::function<void()> BeforeLayout;  // For whoever places the canvases of the world.

    void UpdateLayout();  // Once a frame, before drawing.

private:
    friend class Canvas;
    vec2 _screenSize{1280, 720};
    std::vector<Canvas*> _all, _inOrder;
    bool _orderDirty = true;
};

}  // namespace platform
