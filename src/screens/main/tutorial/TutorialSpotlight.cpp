/*
 * Draws a dark sheet with rounded holes in it and decides which objects below can be pressed. Show
 * takes the whole scene at each call: it first undoes what the last call lent, then moves
 * touchable objects to the tutorial layer, and derives _openings for hits and _holes for drawing
 * from the same spots. PlaceOf puts both into the graphic's own space, in which IsHitAt and Draw
 * work. Frames come from a pool for each type and are hidden, not destroyed, when fewer are
 * needed.
 */
#include "screens/main/tutorial/TutorialSpotlight.h"

#include "app/assets/PrefabNames.h"
#include "model/TutorialController.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Search.h"
#include "platform/scene/TemplateReader.h"
#include "platform/scene/World.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/widgets/TutorialElement.h"

#include <algorithm>
#include <ranges>

namespace client {

namespace {
const Registered<TutorialSpotlight> registeredTutorialSpotlight("TutorialSpotlight");

constexpr float HOLE_AIR = 8, HOLE_CORNER = 22, DIMMING_SECONDS = .25f;

// Fills what lies between a hole's corner and its rounding.
void RoundOff(UiMesh& mesh, vec2 corner, vec2 inwards, uint32_t color) {
    constexpr int STEPS = 6;
    const auto onArc = [&](int step) {
        const float angle = glm::half_pi<float>() * static_cast<float>(step) / STEPS;
        return UiVertex{corner + inwards * (1.f - vec2(std::cos(angle), std::sin(angle))), vec2(0), color};
    };
    // Each quad spans the corner and three points of the arc, so STEPS must be even. With corner
    // (0, 0) and inwards (22, 22) the arc runs from (0, 22) to (22, 0).
    for (int step = 0; step < STEPS; step += 2)
        mesh.AddQuad({UiVertex{corner, vec2(0), color}, onArc(step), onArc(step + 1), onArc(step + 2)});
}
}  // namespace

void TutorialSpotlight::Show(const Scene& scene) {
    // Backwards, because an object can be lent twice, once with the free window and once as a
    // spot. Its second entry then holds the tutorial layer, and only the first, restored last,
    // holds its own.
    for (const auto& [object, layer] : _layers | std::views::reverse)
        if (object) object->layer = layer;
    _layers.clear();
    _openings.clear();
    if (scene.freeWindow) LetTouch(*scene.freeWindow, Touch::WITH_CHILDREN);
    for (const Spot& spot : scene.spots) {
        // A spot with Touch::NONE still gets its hole and frame below, but no opening for the
        // pointer.
        if (spot.look.touch == Touch::NONE) continue;
        LetTouch(*spot.object, spot.look.touch);
        _openings.push_back(PlaceOf(*spot.object));
    }
    const bool bars = !scene.freeWindow && (scene.catchesTaps || scene.dims || !scene.spots.empty());
    if (bars != TakesHits()) SetTakesHits(bars);

    const float step = GetWorld().clock.RealDelta() / DIMMING_SECONDS;
    const float dimness = std::clamp(_dimness + (scene.dims ? step : -step), 0.f, 1.f);
    if (std::exchange(_dimness, dimness) != dimness) SetDirty();
    if (scene.dims || _dimness == 0) CutHoles(scene.spots);  // While it fades the last ones stay.
    ShowFrames(scene.spots);
}

void TutorialSpotlight::LetTouch(Object& object, Touch touch) {
    int layer = 0;
    FindLayer(TutorialController::TUTORIAL_UI_LAYER, layer);
    if (!object.transform.RootCanvas()) return;  // A building is reached through the camera's surface.
    WalkActive(object, [&](Object& part) {
        if (touch == Touch::WITH_CHILDREN || FindHandler<PointerClickHandler>(&part) == &object)
            _layers.emplace_back(&part, std::exchange(part.layer, layer));
        return false;
    });
}

Rect TutorialSpotlight::PlaceOf(const Object& object) const {
    const auto* element = object.Get<TutorialElement>();
    // The air is added after the change to local space, so it is 8 units of this graphic whatever
    // the scale of the window: 100 to 200 becomes 92 to 208.
    const Rect pixels = element ? element->PlaceOnScreen() : RectOnScreen(object);
    return {vec2(Transform().ToLocal(vec3(pixels.min, 0))) - HOLE_AIR,
            vec2(Transform().ToLocal(vec3(pixels.max, 0))) + HOLE_AIR};
}

// Holes that touch become one.
void TutorialSpotlight::CutHoles(const std::vector<Spot>& spots) {
    std::vector<Rect> holes;
    for (const Spot& spot : spots) {
        Rect hole = PlaceOf(*spot.object);
        const auto swallow = [&hole](const Rect& other) {
            if (Intersection(hole, other).IsEmpty()) return false;
            hole = Union(hole, other);
            return true;
        };
        // Repeated until nothing is swallowed: a hole that was passed over may be touched once a
        // later one has widened this. Draw relies on holes that do not overlap.
        while (std::erase_if(holes, swallow) > 0) {}
        holes.push_back(hole);
    }
    // Draw fills each band from left to right and needs the holes in this order.
    std::ranges::sort(holes, {}, [](const Rect& hole) { return hole.min.x; });
    if (std::exchange(_holes, holes) != holes) SetDirty();
}

void TutorialSpotlight::ShowFrames(const std::vector<Spot>& spots) {
    std::map<int, size_t> used;
    for (const auto& [object, look] : spots) {
        if (look.frame == tables::HighLightNone) continue;
        auto& frames = _frames[look.frame];
        const PrefabNames name = look.frame == tables::HighLightShadow ? PrefabNames::HightLightTutorShadowObj
                                                                       : PrefabNames::HightLightTutorWithoutShadowObj;
        if (used[look.frame] == frames.size()) frames.emplace_back(&ContentTemplates().Make(ToText(name), GetObject()));
        Object& frame = *frames[used[look.frame]++];
        const Rect place = PlaceOf(*object);
        frame.SetActive(true);
        frame.transform.SetAnchoredPosition(place.Center());
        frame.transform.SetSizeDelta(place.Size());
        for (UIColorStyle* style : GetAllInChildren<UIColorStyle>(frame))
            if (style->CurStyleIdx() != look.style) style->UpdateStyle(look.style);
    }
    // used[type] is 0 for a type that no spot asked for this time, so all its frames are hidden.
    for (const auto& [type, frames] : _frames)
        for (const auto& frame : frames | std::views::drop(used[type])) frame->SetActive(false);
}

// In bands from one hole's edge to the next.
void TutorialSpotlight::Draw(UiMesh& mesh) {
    if (_dimness == 0) return;
    const Rect whole = Transform().LocalRect();
    const uint32_t color = Packed(GetColor().WithAlpha(GetColor().a * _dimness));
    mesh.Use(nullptr);
    const auto fill = [&](const Rect& part) {
        if (!part.IsEmpty()) mesh.AddQuad(part, {}, color);
    };
    std::vector<float> edges{whole.min.y, whole.max.y};
    for (const Rect& hole : _holes) edges.insert(edges.end(), {hole.min.y, hole.max.y});
    std::ranges::sort(edges);
    // A sheet of 100 by 100 with one hole from (30, 40) to (60, 70) has edges at 0, 40, 70 and
    // 100: the first and last bands are filled whole, the middle one from 0 to 30 and from 60 to
    // 100.
    for (size_t i = 1; i < edges.size(); ++i) {
        float left = whole.min.x;
        for (const Rect& hole : _holes)
            if (hole.min.y < edges[i] && hole.max.y > edges[i - 1])
                fill({{std::exchange(left, hole.max.x), edges[i - 1]}, {hole.min.x, edges[i]}});
        fill({{left, edges[i - 1]}, {whole.max.x, edges[i]}});
    }
    for (const Rect& hole : _holes) {
        // Half the size at most, so that the roundings of a small hole do not overlap: a height of
        // 30 gives 15.
        const vec2 radius = glm::min(vec2(HOLE_CORNER), hole.Size() / 2.f);
        for (const vec2 side : {vec2(0, 0), vec2(0, 1), vec2(1, 0), vec2(1, 1)})
            RoundOff(mesh, hole.min + hole.Size() * side, radius * (1.f - 2.f * side), color);
    }
}

bool TutorialSpotlight::IsHitAt(vec2 local) const {
    return std::ranges::none_of(_openings, [local](const Rect& opening) { return opening.Contains(local); });
}

void TutorialSpotlight::OnPointerClick(PointerEventData& data) {
    if (data.button == PointerButton::LEFT) OnClick.Raise();
}

}  // namespace client
