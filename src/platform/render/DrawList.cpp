#include "platform/render/DrawList.h"

#include "platform/render/Texture.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {
constexpr float LARGEST_SCALE = 8;
constexpr float SMALL_AREA = 128 * 128;  // Below it a draw call costs more than reading a texture for each pixel.

// To the nearest pixel. Not from exactly one half: layouts hit that often, and rounding errors would then decide.
vec2 Snapped(vec2 point) { return glm::floor(point + .51f); }

uint32_t Multiplied(uint32_t packed, const Color& tint, bool additive) {
    const Color c = Unpacked(packed) * tint;
    return Packed({c.r * c.a, c.g * c.a, c.b * c.a, additive ? 0 : c.a});
}
}  // namespace

// From a graphic's space to the screen.
struct DrawList::Placement {
    explicit Placement(const mat4& m) : x(m[0]), y(m[1]), origin(m[3]) {}
    vec2 operator()(vec2 point) const { return origin + x * point.x + y * point.y; }
    Rect operator()(const Rect& r) const {
        const vec2 center = (*this)(r.Center()), half = (glm::abs(x) * r.Size().x + glm::abs(y) * r.Size().y) * .5f;
        return {center - half, center + half};
    }
    float Scale() const { return std::max(glm::length(x), glm::length(y)); }

    vec2 x, y, origin;
    bool snaps = false;
};

bool DrawList::Update(Canvases& canvases) {
    std::vector<std::pair<Weak<Canvas>, unsigned>> versions;
    for (Canvas* canvas : canvases.InDrawOrder())
        if (canvas->Transform().RootCanvas()->GetSpace() == Canvas::Space::SCREEN)
            versions.emplace_back(canvas, canvas->Version());
    const Rect screen{vec2(0), canvases.ScreenSize()};
    if (_isSharp && versions == _versions && screen == _screen) return false;
    _versions = std::move(versions);
    _screen = screen;
    _isSharp = true;
    _vertices.clear();
    _batches.clear();
    for (const auto& [canvas, version] : _versions) {
        const mat4 toScreen = canvas->Transform().RootCanvas()->Transform().ToWorld();
        for (const CanvasItem& item : canvas->Items())
            item.kind == CanvasItem::POP_MASK ? PopMask() : Add(item, toScreen);
    }
    return true;
}

void DrawList::Add(const CanvasItem& item, const mat4& canvasToScreen) {
    const bool isMask = item.kind == CanvasItem::PUSH_MASK;
    Batch state;
    state.action = isMask ? Batch::PUSH_MASK : Batch::DRAW;
    state.masks = static_cast<int>(_masks.size());
    if (isMask) _masks.emplace_back(_batches.size(), _batches.size());
    if (!isMask && item.tint.a <= 0) return;

    const Placement canvas(canvasToScreen);
    state.clip = Intersection(_screen, {Snapped(canvas(item.clip.min)), Snapped(canvas(item.clip.max))});
    Placement placement(canvasToScreen * item.toCanvas);
    const float scale = std::min(placement.Scale(), LARGEST_SCALE);
    // A text may reach out of its rectangle, but what is far away needs no mesh: most rows of a long list.
    Graphic& graphic = *item.graphic;
    const Rect near{state.clip.min - state.clip.Size(), state.clip.max + state.clip.Size()};
    const Rect rect = placement(graphic.Transform().LocalRect());
    if (state.clip.IsEmpty() || !(scale > 1e-3f) || Intersection(near, {rect.min, rect.max + 1.f}).IsEmpty()) return;

    const UiMesh& mesh = graphic.Mesh(scale);
    const bool fits = std::abs(graphic.PixelScale() - scale) <= scale * 1e-3f;
    _isSharp = _isSharp && fits;
    if (Intersection(state.clip, placement(graphic.MeshBounds())).IsEmpty()) return;
    placement.snaps = fits && placement.x.y == 0 && placement.y.x == 0;
    state.grey = graphic.GetMaterial() == Material::Grey;
    AddMesh(mesh, placement, state, isMask ? Color{} : item.tint, graphic.GetMaterial() == Material::Additive);
    if (isMask) _masks.back().second = _batches.size();
}

void DrawList::AddMesh(const UiMesh& mesh, const Placement& placement, Batch state, const Color& tint, bool additive) {
    uint32_t given = 0, multiplied = 0;  // Most vertices have the colour of the one before.
    for (size_t run = 0; run < mesh.runs.size(); ++run) {
        const auto vertices = mesh.VerticesOf(run);
        if (vertices.empty()) continue;
        state.texture = mesh.runs[run].texture;
        const vec2 size = placement(vertices[vertices.size() - 2].position) - placement(vertices[0].position);
        Batch& batch = BatchFor(state, std::abs(size.x * size.y) < SMALL_AREA);
        batch.quads += vertices.size() / 4;
        for (const UiVertex& vertex : vertices) {
            if (vertex.color != given) multiplied = Multiplied(given = vertex.color, tint, additive);
            const vec2 place = placement(vertex.position);
            _vertices.push_back({placement.snaps ? Snapped(place) : place, state.texture ? vertex.uv : vec2(0),
                                 state.action == Batch::DRAW ? multiplied : ~0u});
        }
    }
}

DrawList::Batch& DrawList::BatchFor(const Batch& state, bool isSmall) {
    if (!_batches.empty()) {
        Batch& last = _batches.back();
        const bool borrowsWhite = !state.texture && isSmall && last.texture && last.texture->HasWhiteCorner();
        if (last.action == Batch::DRAW && state.action == Batch::DRAW && last.grey == state.grey &&
            last.masks == state.masks && last.clip == state.clip && (last.texture == state.texture || borrowsWhite))
            return last;
    }
    Batch& batch = _batches.emplace_back(state);
    batch.firstQuad = _vertices.size() / 4;
    return batch;
}

// The same quads once more take the shape out of the stencil.
void DrawList::PopMask() {
    const auto [first, last] = _masks.back();
    for (size_t i = first; i < last; ++i) {
        Batch again = _batches[i];
        again.action = Batch::POP_MASK;
        ++again.masks;
        _batches.push_back(std::move(again));
    }
    _masks.pop_back();
}

}  // namespace platform
