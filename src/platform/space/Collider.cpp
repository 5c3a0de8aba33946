#include "platform/space/Collider.h"

#include "platform/space/Space.h"
#include "platform/space/Visual.h"

namespace platform {

namespace {
const Components<BoxCollider, MeshCollider> registeredMeshCollider;

std::optional<float> MeetBox(const Bounds& box, vec3 origin, vec3 direction) {
    float enters = 0, leaves = 1e30f;
    for (int axis = 0; axis < 3; ++axis) {
        if (direction[axis] == 0) {
            if (origin[axis] < box.min[axis] || origin[axis] > box.max[axis]) return std::nullopt;
            continue;
        }
        const float a = (box.min[axis] - origin[axis]) / direction[axis];
        const float b = (box.max[axis] - origin[axis]) / direction[axis];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::optional<float> MeetTriangle(vec3 a, vec3 b, vec3 c, vec3 origin, vec3 direction) {
    const vec3 across = glm::cross(direction, c - a), beside = glm::cross(origin - a, b - a);
    const float volume = glm::dot(b - a, across);
    if (std::abs(volume) < 1e-12f) return std::nullopt;
    const float u = glm::dot(origin - a, across) / volume, v = glm::dot(direction, beside) / volume;
    const float distance = glm::dot(c - a, beside) / volume;
    return u >= 0 && v >= 0 && u + v <= 1 && distance >= 0 ? std::optional(distance) : std::nullopt;
}
}  // namespace

void Collider::OnEnable() { GetWorld().Shared<Space>()._colliders.push_back(this); }
void Collider::OnDisable() { std::erase(GetWorld().Shared<Space>()._colliders, this); }

std::optional<Collider::Hit> Collider::Raycast(World& world, const Ray& ray, float longest, uint32_t layers) {
    if (int ignored = 0; FindLayer("Ignore Raycast", ignored)) layers &= ~(1u << ignored);
    const Space& space = world.Shared<Space>();
    std::optional<Hit> nearest;
    for (const Collider* collider : space._colliders) {
        Object& object = collider->GetObject();
        if (!IsInLayers(object.layer, layers) || space.StageOf(object)) continue;
        const mat4 place = object.transform.ToWorld();
        if (glm::determinant(place) == 0) continue;
        const mat4 back = glm::inverse(place);
        const auto distance = collider->Meet(back * vec4(ray.origin, 1), back * vec4(ray.direction, 0));
        if (!distance || *distance > longest) continue;
        longest = *distance;
        nearest = Hit{&object, ray.At(longest), longest};
    }
    return nearest;
}

std::optional<float> BoxCollider::Meet(vec3 origin, vec3 direction) const {
    return MeetBox({center - size * .5f, center + size * .5f}, origin, direction);
}

std::optional<float> MeshCollider::Meet(vec3 origin, vec3 direction) const {
    const auto* renderer = Get<MeshRenderer>();
    const Mesh* mesh = renderer ? renderer->GetMesh().get() : nullptr;
    if (!mesh || !MeetBox(mesh->GetBounds(), origin, direction)) return std::nullopt;
    const MeshData& data = mesh->Data();
    const auto corner = [&](size_t i) { return data.vertices[data.indices[i]].position; };
    std::optional<float> nearest;
    for (size_t i = 0; i + 2 < data.indices.size(); i += 3) {
        const auto distance = MeetTriangle(corner(i), corner(i + 1), corner(i + 2), origin, direction);
        if (distance && (!nearest || *distance < *nearest)) nearest = distance;
    }
    return nearest;
}

}  // namespace platform
