#include "screens/base/BuildingPicture.h"

#include "screens/base/BakedModel.h"

namespace client {

namespace {
const Registered<BuildingPicture> registeredBuildingPicture("BuildingPicture");

constexpr float LAWN_MARGIN = 2.5f, LAWN_THICKNESS = .05f;  // Metres; a share of its size.
}  // namespace

void BuildingPicture::Show(const Building& building, int level) { ShowModel("base/" + building.Prefab(level)); }

void BuildingPicture::ShowModel(const std::string& model) {
    if (std::exchange(_shown, model) == model) return;
    auto light = ReadGroundLight(model);
    MeshMaterial plain("Baked");
    plain.Define("UNBAKED", 1);
    ShowBakedModel(*_model, model, light ? GroundMaterial(std::move(*light)) : plain);
    for (MeshMaterial& material : _model->materials) material.Define("PICTURE", 1);
    _lawn->materials = {plain.Define("PICTURE", 1), _model->materials[1]};
    if (!_model->GetMesh()) return;

    Bounds bounds;
    std::vector<vec3> points;
    for (const Vertex& vertex : _model->GetMesh()->Data().vertices)
        if (const bool isScattered = vertex.uv.z != 0 || vertex.uv.w != 0; !isScattered)
            bounds.Add(points.emplace_back(vertex.position));
    const vec3 middle = bounds.Center() * vec3(1, 0, 1);
    vec3 size = bounds.Size() + 2 * LAWN_MARGIN;
    size.y = std::max(size.x, size.z);
    _lawn->Transform().SetLocalPosition(middle);
    _lawn->Transform().SetLocalScale(size);
    _model->materials[0].Set("lawn", vec4(middle.x, middle.z, vec2(bounds.Size().x, bounds.Size().z) * .5f));

    for (const float x : {-.49f, .49f})
        for (const float z : {-.49f, .49f})
            for (const float y : {-LAWN_THICKNESS, 0.f}) points.push_back(middle + size * vec3(x, y, z));
    Frame(points);
}

void BuildingPicture::Frame(std::span<const vec3> points) {
    const quat heading = _camera->Transform().LocalRotation();
    const glm::mat3 toView = glm::mat3_cast(glm::inverse(heading));
    Bounds seen;
    for (const vec3& point : points) seen.Add(toView * point);
    _camera->Transform().SetLocalPosition(heading * vec3(vec2(seen.Center()), seen.min.z - 2));
    _camera->lens = {.orthographicSize = seen.Size().y * .51f,
                     .nearPlane = 1,
                     .farPlane = seen.Size().z + 4,
                     .leastAspect = seen.Size().x / seen.Size().y};
}

}  // namespace client
