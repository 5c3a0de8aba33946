/*
 * Does the geometry of a picture and gathers what is drawn into it. A View builds `toClip` once
 * from a place and a lens, and culling, picture positions and rays all derive from it. DrawQueue
 * uses the view to drop parts out of sight and to measure the distances by which it later sorts.
 * Its signature mixes the view with the stamps and places of the items.
 */
#include "platform/space/View.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/matrix_access.hpp>

#include <algorithm>
#include <bit>

namespace platform {

namespace {
mat4 Projection(const Lens& lens, vec2 size) {
    // With a least aspect of 1.5, a picture of 0.75 shows twice the height, and so the same width
    // as one of 1.5.
    const float aspect = size.x / size.y, higher = std::max(1.f, lens.leastAspect / aspect);
    if (const float half = lens.orthographicSize * higher; half > 0)
        return glm::orthoLH_NO(-half * aspect, half * aspect, -half, half, lens.nearPlane, lens.farPlane);
    // The height grows with the tangent of half the angle, not with the angle.
    const float angle = 2 * std::atan(std::tan(glm::radians(lens.fieldOfView) / 2) * higher);
    return glm::perspectiveLH_NO(angle, aspect, lens.nearPlane, lens.farPlane);
}

// One of the six sides of what is seen; a point lies within where its product with it is positive.
vec4 SidePlane(const mat4& toClip, int side) {
    // Sides 0 and 1 bound x, 2 and 3 y, 4 and 5 z; the even ones are the upper limits.
    return glm::row(toClip, 3) + glm::row(toClip, side / 2) * (side % 2 ? 1.f : -1.f);
}

void Stir(uint64_t& hash, uint64_t value) { hash = std::rotl((hash ^ value) * 0x9e3779b97f4a7c15, 29); }
void Stir(uint64_t& hash, const mat4& matrix) {
    for (const uint64_t pair : std::bit_cast<std::array<uint64_t, 8>>(matrix)) Stir(hash, pair);
}
}  // namespace

View::View(const mat4& place, const Lens& lens, ivec2 pixels)
    : lens(lens), size(glm::max(pixels, 1)), eye(place[3]), right(glm::normalize(vec3(place[0]))),
      up(glm::normalize(vec3(place[1]))), forward(glm::normalize(vec3(place[2]))),
      toClip(Projection(lens, size) * glm::translate(mat4(glm::transpose(glm::mat3(right, up, forward))), -eye)) {}

View View::LookingAt(vec3 target, vec3 from, const Lens& lens, ivec2 size) {
    // `from` must not lie straight above or below the target, where the upward direction leaves
    // the sides undefined.
    return {glm::inverse(glm::lookAtLH(from, target, vec3(0, 1, 0))), lens, size};
}

bool View::Sees(const Bounds& bounds, const mat4& toWorld) const {
    if (bounds.IsEmpty()) return false;
    // Brings the planes into the mesh's own space, so the box needs no turning.
    const mat4 all = toClip * toWorld;
    for (int side = 0; side < 6; ++side) {
        const vec4 plane = SidePlane(all, side);
        // The right side is how far the box reaches towards the plane. Only a box wholly beyond
        // one plane is dropped, so one near a corner may pass unseen.
        if (glm::dot(plane, vec4(bounds.Center(), 1)) < -glm::dot(glm::abs(vec3(plane)), bounds.Size() * .5f))
            return false;
    }
    return true;
}

bool View::Sees(vec3 center, float radius) const {
    for (int side = 0; side < 6; ++side) {
        const vec4 plane = SidePlane(toClip, side);
        // The planes aren't of unit length, so the radius is scaled by theirs.
        if (glm::dot(plane, vec4(center, 1)) < -radius * glm::length(vec3(plane))) return false;
    }
    return true;
}

float View::PixelsPerMetre(vec3 at) const {
    const float w = std::max((toClip * vec4(at, 1)).w, 1e-3f);
    // An orthographic size of 5 on 1000 pixels gives 0.2 / 1 * 1000 / 2 = 100.
    return (toClip * vec4(up, 0)).y / w * static_cast<float>(size.y) / 2;
}

vec3 View::ToPicture(vec3 world) const {
    const vec4 clip = toClip * vec4(world, 1);
    const float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    return {(vec2(clip) / w + 1.f) * vec2(size) * .5f, glm::dot(world - eye, forward)};
}

Ray View::RayThrough(vec2 pixel) const {
    const vec2 clip = pixel / vec2(size) * 2.f - 1.f;
    // Divides by the projection's scale to undo it. This is the offset one metre ahead in
    // perspective, and at any distance without it.
    const vec3 aside = right * clip.x / (toClip * vec4(right, 0)).x + up * clip.y / (toClip * vec4(up, 0)).y;
    return lens.orthographicSize > 0 ? Ray{eye + aside, forward} : Ray{eye, glm::normalize(forward + aside)};
}

void DrawQueue::Add(const MeshRef& mesh, std::span<const MeshMaterial> materials, const mat4& toWorld) {
    if (!mesh || materials.empty()) return;
    for (size_t part = 0; part < mesh->Parts().size(); ++part) {
        const MeshMaterial& material = materials[std::min<size_t>(mesh->Parts()[part].material, materials.size() - 1)];
        const Bounds& bounds = mesh->BoundsOf(part);
        // InDrawOrder reads the shader of each item, so parts without one must not get in.
        if (!material.GetShader() || !_view.Sees(bounds, toWorld)) continue;
        const vec3 center(toWorld * vec4(bounds.Center(), 1));
        _items.push_back({mesh, part, &material, toWorld, glm::dot(center - _view.eye, _view.forward)});
    }
}

const std::vector<DrawQueue::Item>& DrawQueue::InDrawOrder() {
    std::ranges::stable_sort(_items, {}, [](const Item& item) {
        const bool isOpaque = item.material->GetShader()->blend == Shader::Blend::Opaque;
        // At equal order, opaque items at 2 and 5 metres are drawn as 2, 5, and blended ones after
        // them as 5, 2, so that each covers what lies behind it.
        return std::tuple(item.material->Order(), !isOpaque, isOpaque ? item.distance : -item.distance);
    });
    return _items;
}

uint64_t DrawQueue::Signature() const {
    uint64_t hash = 1;
    Stir(hash, _view.toClip);
    // Items count in their present sequence, so sorting between two calls can change the result.
    for (const Item& item : _items) {
        for (const uint64_t value : {item.mesh->Stamp(), item.part, item.material->Stamp()}) Stir(hash, value);
        Stir(hash, item.toWorld);
    }
    return hash;
}

}  // namespace platform
