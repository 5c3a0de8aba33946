#include "platform/space/Camera.h"

#include "platform/space/Space.h"
#include "platform/ui/Canvas.h"

#include <sstream>

namespace platform {

static const Registered<Camera> registeredCamera("Camera");

bool FromText(std::string_view names, LayerSet& layers) {
    layers.mask = 0;
    std::istringstream all{std::string(names)};
    for (std::string name; std::getline(all >> std::ws, name, ';');) {
        int layer = 0;
        if (!FindLayer(name, layer)) return false;
        layers.mask |= 1u << layer;
    }
    return true;
}

void Camera::Describe(Description& d) {
    d("fieldOfView", lens.fieldOfView)("orthographicSize", lens.orthographicSize)("leastAspect", lens.leastAspect);
    d("near", lens.nearPlane)("far", lens.farPlane)("sharpTo", sharpTo);
    d.FIELDS(background, layers, depth, edges);
}

void Camera::OnEnable() { GetWorld().Shared<Space>()._cameras.push_back(this); }

void Camera::OnDisable() {
    std::erase(GetWorld().Shared<Space>()._cameras, this);
    _film = nullptr;
    if (!_target) Redraw();
}

Camera* Camera::Main(World& world) {
    Camera* lowest = nullptr;
    for (Camera* camera : world.Shared<Space>().Cameras()) {
        if (!camera->DrawsOntoScreen()) continue;
        if (camera->GetObject().tag == "MainCamera") return camera;
        if (!lowest) lowest = camera;
    }
    return lowest;
}

void Camera::SetTargetTexture(std::shared_ptr<Texture> target) {
    _target = std::move(target);
    _film = nullptr;
    Redraw();
}

bool Camera::DrawsOntoScreen() const { return !_target && !GetWorld().Shared<Space>().StageOf(GetObject()); }

ivec2 Camera::PictureSize() const {
    return _target ? _target->Size() : ivec2(GetWorld().Shared<Canvases>().ScreenSize());
}

View Camera::GetView() const { return {GetWorld().Shared<Space>().PlaceOf(GetObject()), lens, PictureSize()}; }

float Camera::Aspect() const {
    const vec2 size(PictureSize());
    return size.x / size.y;
}

}  // namespace platform
