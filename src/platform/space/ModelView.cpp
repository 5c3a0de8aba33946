/*
 * Makes its object a stage in the world's Space on Awake and takes it off again when destroyed,
 * and in Draw gives the camera a texture of the right size and shows it as a single tinted quad.
 */
#include "platform/space/ModelView.h"

#include "platform/space/Space.h"

namespace platform {

namespace {
const Registered<ModelView> registeredModelView("ModelView");
constexpr int LARGEST_MODEL_PICTURE = 2048;
}  // namespace

void ModelView::Describe(Description& d) {
    Graphic::Describe(d);
    d("_camera", _camera)("live", _isLive);
}

void ModelView::Awake() {
    GetWorld().Shared<Space>().AddStage(GetObject());
    _camera->background = {0, 0, 0, 0};
    if (_camera->edges == Camera::Edges::Preset) _camera->edges = Camera::Edges::Smooth;
    _camera->SetFrozen(!_isLive);
}

void ModelView::OnDestroy() { GetWorld().Shared<Space>().RemoveStage(GetObject()); }

void ModelView::Draw(UiMesh& mesh) {
    if (!_camera) return;
    const vec2 covered = Transform().Size() * PixelScale();
    // Shrinks both sides alike until the longer one fits: 4096 x 1024 becomes 2048 x 512. The 1
    // avoids a division by zero.
    const float shrink = std::min(1.f, LARGEST_MODEL_PICTURE / std::max({covered.x, covered.y, 1.f}));
    const ivec2 pixels = glm::max(ivec2(covered * shrink + .5f), 1);
    if (!_camera->TargetTexture() || _camera->TargetTexture()->Size() != pixels)
        _camera->SetTargetTexture(std::make_shared<Texture>(pixels));
    mesh.Use(_camera->TargetTexture());
    mesh.AddQuad(Transform().LocalRect(), {{0, 1}, {1, 0}}, Packed(GetColor()));
}

}  // namespace platform
