/*
 * Turns the items of all seen canvases into one list of quads, grouped into batches. Update walks
 * the canvases in draw order, Add works out where an item lies and drops what can't be seen, and
 * AddMesh appends its vertices to the batch that BatchFor finds or opens. Masks form a stack: each
 * gets a shape with a place on a sheet, and what follows until its POP_MASK is clipped to that
 * place and refers to the shape by index.
 */
#include "platform/render/DrawList.h"

#include "platform/ui/Cover.h"

#include "platform/render/Texture.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace platform {

namespace {
constexpr float LARGEST_SCALE = 8;
constexpr float SMALL_AREA = 128 * 128;  // Below it a draw call costs more than reading a texture for each pixel.

// To the nearest pixel. Not from exactly one half: layouts hit that often, and rounding errors would then decide.
vec2 Snapped(vec2 point) { return glm::floor(point + .51f); }

uint32_t Multiplied(uint32_t packed, const Color& tint, bool additive) {
    const Color c = Unpacked(packed) * tint;
    // With colours multiplied beforehand, blending adds the source to what is behind times one
    // minus alpha. An alpha of 0 thus leaves all that is behind, and the colour is added.
    return Packed({c.r * c.a, c.g * c.a, c.b * c.a, additive ? 0 : c.a});
}
}  // namespace

// From a graphic's space to the screen.
struct DrawList::Placement {
    explicit Placement(const mat4& m) : x(m[0]), y(m[1]), origin(m[3]) {}
    vec2 operator()(vec2 point) const { return origin + x * point.x + y * point.y; }
    Rect operator()(const Rect& r) const {
        // The upright box around a rectangle that may be turned: 100 by 20, turned by a quarter,
        // gives 20 by 100.
        const vec2 center = (*this)(r.Center()), half = (glm::abs(x) * r.Size().x + glm::abs(y) * r.Size().y) * .5f;
        return {center - half, center + half};
    }
    float Scale() const { return std::max(glm::length(x), glm::length(y)); }

    vec2 x, y, origin;
    bool snaps = false;
    std::optional<Rect> outline;  // Of what is turned: its edges would show steps.
};

bool DrawList::Update(Canvases& canvases) {
    std::vector<std::pair<Weak<Canvas>, unsigned>> versions;
    for (Canvas* canvas : canvases.InDrawOrder())
        if (canvas->Transform().RootCanvas()->IsSeen()) versions.emplace_back(canvas, canvas->Version());
    const Rect screen{vec2(0), canvases.ScreenSize()};
    // _isSharp starts as false and becomes so again when a mesh did not fit its scale, so that the
    // next call builds anew even if no version has changed.
    if (_isSharp && versions == _versions && screen == _screen) return false;
    _versions = std::move(versions);
    _screen = screen;
    _isSharp = true;
    _isCovered = false;
    _vertices.clear();
    _batches.clear();
    _shapes.clear();
    _sheets.clear();
    _pushed.clear();
    for (const auto& [canvas, version] : _versions) {
        const mat4 toScreen = canvas->Transform().RootCanvas()->ToScreen();
        for (const CanvasItem& item : canvas->Items())
            item.kind == CanvasItem::POP_MASK ? _pushed.pop_back() : Add(item, toScreen);
    }
    return true;
}

void DrawList::Add(const CanvasItem& item, const mat4& canvasToScreen) {
    const bool isMask = item.kind == CanvasItem::PUSH_MASK;
    Batch state;
    const Placement canvas(canvasToScreen);
    state.clip = Intersection(_screen, {Snapped(canvas(item.clip.min)), Snapped(canvas(item.clip.max))});
    if (!_pushed.empty()) state.clip = Intersection(state.clip, ShapeAt(state.through = _pushed.back()).place);
    if (isMask) {
        // Pushed before any return below, because the matching POP_MASK pops in any case. The
        // sheet is the depth of nesting: a mask within another is drawn on sheet 1 while it reads
        // the outer one from sheet 0.
        _shapes.push_back({_pushed.size(), {}});  // Unless it turns out to be seen, nothing shows through it.
        _pushed.push_back(state.into = static_cast<int>(_shapes.size()) - 1);
    } else if (item.tint.a <= 0) {
        return;
    }

    Placement placement(canvasToScreen * item.toCanvas);
    const float scale = std::min(placement.Scale(), LARGEST_SCALE);
    // A text may reach out of its rectangle, but what is far away needs no mesh: most rows of a long list.
    Graphic& graphic = *item.graphic;
    const Rect near{state.clip.min - state.clip.Size(), state.clip.max + state.clip.Size()};
    const Rect rect = placement(graphic.Transform().LocalRect());
    // Written as a negation, the test of the scale also catches NaN. The added pixel lets a
    // rectangle without width or height still count.
    if (state.clip.IsEmpty() || !(scale > 1e-3f) || Intersection(near, {rect.min, rect.max + 1.f}).IsEmpty()) return;

    const UiMesh& mesh = graphic.Mesh(scale);
    // The graphic may still have a mesh for another scale. It is shown all the same, but not
    // snapped to pixels, and _isSharp asks for another round.
    const bool fits = std::abs(graphic.PixelScale() - scale) <= scale * 1e-3f;
    _isSharp = _isSharp && fits;
    const Rect covered = placement(graphic.MeshBounds());
    const Rect seen = Intersection(state.clip, {glm::floor(covered.min), glm::ceil(covered.max)});
    if (seen.IsEmpty()) return;
    const bool upright = placement.x.y == 0 && placement.y.x == 0;
    placement.snaps = fits && upright;
    if (!upright) placement.outline = graphic.MeshBounds();
    // An opaque Cover over the whole screen hides all that was collected so far, so those quads
    // are dropped. Within a mask it could be cut, hence the test of _pushed.
    if (typeid(graphic) == typeid(Cover) && item.tint.a * graphic.GetColor().a == 1 && upright && _pushed.empty() &&
        seen == _screen) {
        _isCovered = true;
        _vertices.clear();
        _batches.clear();
    }
    state.grey = graphic.GetMaterial() == Material::Grey;
    if (isMask) PlaceOnSheet(_shapes.back(), state.clip = seen);
    AddMesh(mesh, placement, state, item.tint, graphic.GetMaterial() == Material::Additive);
}

void DrawList::PlaceOnSheet(Shape& shape, const Rect& place) {
    if (_sheets.size() <= shape.sheet) _sheets.resize(shape.sheet + 1);
    Sheet& sheet = _sheets[shape.sheet];
    const vec2 size = place.Size() + 1.f;  // A gap, for a capture that reads between the pixels.
    // On a screen 1000 wide, a shape of 200 takes 201, so after 900 it starts a new row above the
    // tallest so far. One as wide as the screen always starts a row, which on an empty sheet is
    // still at 0.
    if (sheet.next.x + size.x > _screen.max.x) sheet.next = {0, sheet.size.y};
    shape.place = place;
    shape.offset = sheet.next - place.min;
    sheet.size = glm::max(sheet.size, sheet.next + size);
    sheet.next.x += size.x;
}

void DrawList::AddMesh(const UiMesh& mesh, const Placement& placement, Batch state, const Color& tint, bool additive) {
    // Both can start at 0, since transparent black stays 0 under any tint.
    uint32_t given = 0, multiplied = 0;  // Most vertices have the colour of the one before.
    for (size_t run = 0; run < mesh.runs.size(); ++run) {
        const auto vertices = mesh.VerticesOf(run);
        if (vertices.empty()) continue;
        state.texture = mesh.runs[run].texture;
        // The last vertex but one is the corner opposite to its quad's first, so this spans from
        // the first quad to the last.
        const vec2 size = placement(vertices[vertices.size() - 2].position) - placement(vertices[0].position);
        Batch& batch = BatchFor(state, std::abs(size.x * size.y) < SMALL_AREA);
        const size_t first = _vertices.size();
        for (const UiVertex& vertex : vertices) {
            if (vertex.color != given) multiplied = Multiplied(given = vertex.color, tint, additive);
            const vec2 place = placement(vertex.position);
            // Without a texture uv is 0, the corner that is white on a page whose batch these
            // quads may join. A mask is drawn in white, as only what it covers counts.
            _vertices.push_back({placement.snaps ? Snapped(place) : place, state.texture ? vertex.uv : vec2(0),
                                 state.into == NONE ? multiplied : ~0u});
        }
        if (placement.outline) AddFringes(vertices, first, placement);
        batch.isWhite = batch.isWhite && std::all_of(_vertices.begin() + static_cast<ptrdiff_t>(first), _vertices.end(),
                                                     [](const UiVertex& vertex) { return vertex.color == ~0u; });
        // Counted from the batch's first quad, so it holds for a new batch as for a continued one,
        // fringes included.
        batch.quads = _vertices.size() / 4 - batch.firstQuad;
    }
}

// Along the outline, a pixel in which the edge's colour fades away. The quads' vertices are already there from `first`.
void DrawList::AddFringes(std::span<const UiVertex> quads, size_t first, const Placement& placement) {
    const Rect& outline = *placement.outline;
    const float edges[] = {outline.min.x, outline.max.y, outline.max.x, outline.min.y};
    const vec2 outwards[] = {-placement.x, placement.y, placement.x, -placement.y};
    for (size_t i = 0; i < quads.size(); ++i) {
        const size_t side = i % 4, next = i - side + (side + 1) % 4;
        // Corners go from the lower left to the upper left, upper right and lower right, so sides
        // 0 and 2 compare x, 1 and 3 compare y. Sides within the mesh get no fringe. An axis of
        // length 0 can't be normalized.
        if (quads[i].position[static_cast<int>(side % 2)] != edges[side] || outwards[side] == vec2(0)) continue;
        // Copies, because the insertion may move the vertices.
        const UiVertex from = _vertices[first + i], to = _vertices[first + next];
        const vec2 step = glm::normalize(outwards[side]);
        _vertices.insert(_vertices.end(),
                         {from, to, {to.position + step, to.uv, 0}, {from.position + step, from.uv, 0}});
    }
}

DrawList::Batch& DrawList::BatchFor(const Batch& state, bool isSmall) {
    if (!_batches.empty()) {
        Batch& last = _batches.back();
        const bool borrowsWhite = !state.texture && isSmall && last.texture && last.texture->HasWhiteCorner();
        // Only the last batch is tried: joining an earlier one would draw these quads beneath what
        // came between.
        if (last.into == state.into && last.through == state.through && last.grey == state.grey &&
            last.clip == state.clip && (last.texture == state.texture || borrowsWhite))
            return last;
    }
    Batch& batch = _batches.emplace_back(state);
    batch.firstQuad = _vertices.size() / 4;
    return batch;
}

}  // namespace platform
