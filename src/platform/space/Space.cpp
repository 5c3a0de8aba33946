/*
 * Decides which visuals a camera gets to see and where they lie, and places world canvases on the
 * screen. Collect compares the stage above each visual with that above the camera, then lets the
 * visual add itself to the queue, with its place measured from that stage. The constructor hooks
 * PlaceWorldCanvases into the layout of the canvases.
 */
#include "platform/space/Space.h"

#include "base/Log.h"
#include "platform/render/Renderer.h"
#include "platform/space/Visual.h"
#include "platform/space/paint/CameraPainter.h"
#include "platform/ui/Canvas.h"

#include <algorithm>

namespace platform {

Space::Space(World& world) : _world(world) {
    world.Shared<Canvases>().BeforeLayout = [this] { PlaceWorldCanvases(); };
}

const std::vector<Camera*>& Space::Cameras() {
    // Depths may change at any time, so the order is checked at each call. Cameras of equal depth
    // keep their order.
    if (!std::ranges::is_sorted(_cameras, {}, &Camera::depth)) std::ranges::stable_sort(_cameras, {}, &Camera::depth);
    return _cameras;
}

DrawQueue Space::Collect(const Camera& camera, const View& view) const {
    DrawQueue queue(view);
    const Object* stage = StageOf(camera.GetObject());
    for (Visual* visual : _visuals) {
        const Object& object = visual->GetObject();
        if (!IsInLayers(object.layer, camera.layers.mask) || StageOf(object) != stage) continue;
        try {
            visual->Submit(queue, PlaceOf(object));
        } catch (...) { LogException("drawing"); }
    }
    return queue;
}

bool Space::Rehearse(DrawQueue queue, Shown shown) {
    Renderer* renderer = Renderer::Of(_world);
    return !renderer || renderer->Cameras().Rehearse(queue, shown);
}

const Object* Space::StageOf(const Object& object) const {
    if (_stages.empty()) return nullptr;
    const Object* above = &object;
    while (above && !_stages.contains(above)) above = above->Parent();
    return above;
}

mat4 Space::PlaceOf(const Object& object) const {
    mat4 place(1);
    // Stops before the stage, so moving the stage itself doesn't move what its cameras see.
    for (const Object* o = &object; o && !_stages.contains(o); o = o->Parent()) place = o->transform.ToParent() * place;
    return place;
}

void Space::PlaceWorldCanvases() {
    std::vector<std::pair<uint32_t, View>> views;
    for (Canvas* canvas : _world.Shared<Canvases>().All()) {
        if (canvas->GetSpace() != Canvas::Space::WORLD || !canvas->IsRoot()) continue;
        // Views are gathered only once a world canvas turns up. Each goes to the front, so the
        // search below meets the camera drawn last first.
        if (views.empty())
            for (const Camera* camera : Cameras())
                if (camera->DrawsOntoScreen()) views.emplace(views.begin(), camera->layers.mask, camera->GetView());
        const auto seer = std::ranges::find_if(
            views, [&](const auto& view) { return IsInLayers(canvas->GetObject().layer, view.first); });
        const mat4 place = canvas->Transform().ToWorld();
        const vec3 seen = seer == views.end() ? vec3(-1) : seer->second.ToPicture(place[3]);
        const bool isSeen = seer != views.end() && seen.z > seer->second.lens.nearPlane;
        // The second column's length is the object's scale in height. What isn't seen gets a scale
        // of 0.
        canvas->PlaceOnScreen(seen, isSeen ? seer->second.PixelsPerMetre(place[3]) * glm::length(vec3(place[1])) : 0);
    }
}

}  // namespace platform
