#pragma once

#include "platform/space/Mesh.h"
#include "platform/space/MeshMaterial.h"

namespace platform {

struct Ray {
    vec3 origin{0}, direction{0, 0, 1};  // The direction is 1 long.
    vec3 At(float distance) const { return origin + direction * distance; }
};

struct Lens {
    float fieldOfView = 60;      // Degrees from the picture's lower edge to its upper.
    float orthographicSize = 0;  // Above 0: no perspective, and this is half of the height that is seen.
    float nearPlane = .3f, farPlane = 1000;
    float leastAspect = 0;  // A narrower picture shows as much from left to right as one of this shape, and more above.
    bool operator==(const Lens&) const = default;
};

// What one picture shows of the world.
struct View {
    View(const mat4& place, const Lens& lens, ivec2 size);  // It looks along the z of `place`.
    static View LookingAt(vec3 target, vec3 from, const Lens& lens, ivec2 size);

    bool Sees(const Bounds& bounds, const mat4& toWorld = mat4(1)) const;
    bool Sees(vec3 center, float radius) const;
    float PixelsPerMetre(vec3 at) const;  // For choosing a level of detail.

    // In pixels from the lower left corner; z is the distance ahead, and negative behind the eye.
    vec3 ToPicture(vec3 world) const;
    Ray RayThrough(vec2 pixel) const;

    Lens lens;
    ivec2 size;
    vec3 eye, right, up, forward;
    mat4 toClip;                // With y upwards.
    bool isForeground = false;  // The sharp part of a close-up: sky and all that is far away are already there.
};

// What is to be drawn into one picture. Materials are not copied: they must stay as they are until it is drawn.
class DrawQueue {
public:
    struct Item {
        MeshRef mesh;
        size_t part;
        const MeshMaterial* material;
        mat4 toWorld;
        float distance;
    };

    explicit DrawQueue(const View& view) : _view(view) {}
    const View& GetView() const { return _view; }

    // Leaves out the parts that are not in sight. One whose material is not among those given takes the last.
    void Add(const MeshRef& mesh, std::span<const MeshMaterial> materials, const mat4& toWorld = mat4(1));
    void Add(const MeshRef& mesh, const MeshMaterial& material, const mat4& toWorld = mat4(1)) {
        Add(mesh, {&material, 1}, toWorld);
    }
    void Add(const MeshRef&, MeshMaterial&&, const mat4& = mat4(1)) = delete;

    const std::vector<Item>& InDrawOrder();
    uint64_t Signature() const;  // The same for two queues that give the same picture.

private:
    View _view;
    std::vector<Item> _items;
};

}  // namespace platform
