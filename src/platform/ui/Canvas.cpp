#include "platform/ui/Canvas.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Cover.h"
#include "platform/ui/Mask.h"

#include <algorithm>
#include <cmath>

namespace platform {

static const Components<Canvas, Cover> registeredCover;

void Canvas::Describe(Description& d) {
    d("space", _space)("reference", _reference)("match", _match)("smallest", _smallest)("largest", _largest);
    d("expand", _expands)("sortingOrder", _sortingOrder)("overrideSorting", _overrideSorting);
}
void Canvas::OnEnable() {
    Transform().parts.canvas = this;
    auto& all = GetObject().GetWorld()->Shared<Canvases>();
    all._all.push_back(this);
    all._orderDirty = true;
    FitToScreen(all.ScreenSize());
    Transform().RootCanvas()->SetDirty();
}
void Canvas::OnDisable() {
    auto& all = GetObject().GetWorld()->Shared<Canvases>();
    std::erase(all._all, this);
    all._orderDirty = true;
    Transform().RootCanvas()->SetDirty();
    Transform().parts.canvas = nullptr;
}
void Canvas::SetSortingOrder(int order) {
    if (_sortingOrder == order && _overrideSorting) return;
    _sortingOrder = order;
    _overrideSorting = true;
    GetObject().GetWorld()->Shared<Canvases>()._orderDirty = true;
    if (Canvas* root = Transform().RootCanvas()) root->SetDirty();  // None while it is switched off.
}

void Canvas::FitToScreen(vec2 pixels) {
    if (!IsRoot() || _space == Space::WORLD) return;
    const vec2 ratio = pixels / _reference;
    _scale =
        _expands ? std::min(ratio.x, ratio.y) : std::exp2(std::lerp(std::log2(ratio.x), std::log2(ratio.y), _match));
    RectTransform& t = Transform();
    t.SetAnchors(vec2(.5f), vec2(.5f));
    t.SetPivot(vec2(.5f));
    t.SetSizeDelta(pixels / _scale);
    t.SetLocalScale(vec3(_scale));
    t.SetAnchoredPosition(pixels * .5f);
    _dirty = _layoutDirty = _relayoutAll = true;  // Texts are as wide as their pixels make them.
}

mat4 Canvas::ToScreen() const {
    if (_space == Space::SCREEN) return Transform().ToWorld();
    mat4 toScreen(_scale);
    toScreen[3] = {vec2(_placeOnScreen), 0, 1};
    return toScreen;
}

void Canvas::PlaceOnScreen(vec3 place, float pixelsPerUnit) {
    constexpr float STEPS_PER_DOUBLING = 24;  // Texts and pictures are made anew for every size.
    Canvases& all = GetWorld().Shared<Canvases>();
    const vec2 ratio = all.ScreenSize() / _reference;
    const float usual = std::min(ratio.x, ratio.y), share = std::clamp(pixelsPerUnit / usual, _smallest, _largest);
    const float scale = usual * std::exp2(std::round(std::log2(share) * STEPS_PER_DOUBLING) / STEPS_PER_DOUBLING);
    const bool isPlaced = pixelsPerUnit > 0;
    if (isPlaced == _isPlaced && (!isPlaced || (place == _placeOnScreen && scale == _scale))) return;
    _isPlaced = isPlaced;
    _placeOnScreen = place;
    _dirty = all._orderDirty = true;
    if (std::exchange(_scale, scale) != scale) _layoutDirty = _relayoutAll = true;
}

const std::vector<CanvasItem>& Canvas::Items() {
    Version();
    return _items;
}
unsigned Canvas::Version() {
    if (Canvas* root = Transform().RootCanvas(); root && std::exchange(root->_dirty, false)) root->Collect();
    return _version;
}

struct Canvas::Above {
    Canvas* canvas;
    mat4 toCanvas;
    vec2 size;
    float alpha;
    Rect clip;
    bool hits;
};
namespace {
constexpr float FAR = 1e9f;
constexpr Rect EVERYWHERE{vec2(-FAR), vec2(FAR)};

Rect Transformed(const Rect& r, const mat4& m) {
    if (m[0][1] == 0 && m[1][0] == 0 && m[0][0] > 0 && m[1][1] > 0)  // Neither turned nor mirrored: nearly always.
        return {vec2(m[3]) + r.min * vec2(m[0][0], m[1][1]), vec2(m[3]) + r.max * vec2(m[0][0], m[1][1])};
    Rect all{vec2(FAR), vec2(-FAR)};
    for (const vec2 corner : {r.min, vec2(r.min.x, r.max.y), r.max, vec2(r.max.x, r.min.y)}) {
        const vec2 p(m * glm::vec4(corner, 0, 1));
        all = Union(all, {p, p});
    }
    return all;
}
}  // namespace

void Canvas::Collect() {
    _items.clear();
    ++_version;
    const CanvasGroup* group = Transform().parts.group;
    const Above above{
        this, mat4(1), Transform().Size(), group ? group->Alpha() : 1, EVERYWHERE, !group || group->BlocksHits()};
    for (const auto& child : GetObject().Children())
        if (child->IsActive()) Collect(*child, above);
}
void Canvas::Collect(Object& object, const Above& above) {
    const RectTransform& t = object.transform;
    Above here = above;
    here.size = t.Size(above.size);
    here.toCanvas = above.toCanvas * t.ToParent(above.size);
    const auto& parts = t.parts;
    if (parts.canvas && parts.canvas->_overrideSorting) {
        here.canvas = parts.canvas;
        here.clip = EVERYWHERE;
        here.canvas->_items.clear();
        ++here.canvas->_version;
        here.canvas->_scale = _scale;
    }
    if (const CanvasGroup* group = parts.group) {
        here.alpha = above.alpha * group->Alpha();
        here.hits = above.hits && group->BlocksHits();
    }
    auto& items = here.canvas->_items;
    const Rect rect{-t.Pivot() * here.size, (1.f - t.Pivot()) * here.size};
    const bool hasShape = parts.mask && parts.mask->HasShape() && parts.graphic;
    if (Graphic* graphic = parts.graphic) {
        Color tint = graphic->Tint();
        tint.a *= here.alpha;
        CanvasItem item{CanvasItem::DRAW, here.hits && graphic->TakesHits(), graphic, here.toCanvas, tint, here.clip};
        if (!hasShape || parts.mask->ShowsGraphic()) {
            items.push_back(item);
            item.takesHits = false;
        }
        item.kind = CanvasItem::PUSH_MASK;
        if (hasShape) items.push_back(item);
    }
    if (parts.mask) {
        here.clip = Intersection(here.clip, Transformed(rect, here.toCanvas));
        if (here.clip.IsEmpty()) here.clip.max = here.clip.min;
    }
    for (const auto& child : object.Children())
        if (child->IsActive()) Collect(*child, here);
    if (hasShape) items.push_back({CanvasItem::POP_MASK, false, parts.graphic, {}, {}, {}});
}

Canvases::Canvases(World& world) {
    world.At(World::Step::LAYOUT, [this] { UpdateLayout(); });
}
void Canvases::SetScreenSize(vec2 pixels) {
    if (_screenSize == pixels || pixels.x < 1 || pixels.y < 1) return;
    _screenSize = pixels;
    for (Canvas* canvas : _all) canvas->FitToScreen(pixels);
    OnResize.Raise();
}
const std::vector<Canvas*>& Canvases::InDrawOrder() {
    if (!std::exchange(_orderDirty, false)) return _inOrder;
    std::vector<std::pair<std::vector<size_t>, Canvas*>> placed;
    for (Canvas* canvas : _all) {
        if (!canvas->IsRoot() && !canvas->_overrideSorting) continue;
        std::vector<size_t> path;
        for (const Object* o = &canvas->GetObject(); o; o = o->Parent()) path.push_back(o->SiblingIndex());
        std::reverse(path.begin(), path.end());
        placed.emplace_back(std::move(path), canvas);
    }
    std::sort(placed.begin(), placed.end(), [](const auto& a, const auto& b) {
        const auto rank = [](const Canvas* canvas) {
            const Canvas& root = *canvas->Transform().RootCanvas();
            return std::tuple(root._space == Canvas::Space::SCREEN, canvas->_sortingOrder, -root._placeOnScreen.z);
        };
        const auto first = rank(a.second), second = rank(b.second);
        return first != second ? first < second : a.first < b.first;
    });
    _inOrder.clear();
    for (const auto& [path, canvas] : placed) _inOrder.push_back(canvas);
    return _inOrder;
}

}  // namespace platform
