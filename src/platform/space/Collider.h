#pragma once

#include "platform/scene/Layers.h"
#include "platform/scene/Object.h"
#include "platform/space/View.h"

namespace platform {

// Something that rays hit, unless its object lies in the layer "Ignore Raycast".
class Collider : public Component {
public:
    struct Hit {
        Weak<Object> object;
        vec3 point;
        float distance;
    };
    // The nearest. What lies on a stage is not hit.
    static std::optional<Hit> Raycast(World& world, const Ray& ray, float longest, uint32_t layers = ALL_LAYERS);

    void OnEnable() override;
    void OnDisable() override;

protected:
    // In its object's space, where a direction has any length: after how many of those the ray meets it.
    virtual std::optional<float> Meet(vec3 origin, vec3 direction) const = 0;
};

//   <BoxCollider center="0 5 0" size="20 10 20"/>
class BoxCollider : public Collider {
public:
    vec3 center{0}, size{1};

    void Describe(Description& d) override { d.FIELDS(center, size); }

protected:
    std::optional<float> Meet(vec3 origin, vec3 direction) const override;
};

// The triangles of the MeshRenderer beside it.
class MeshCollider : public Collider {
protected:
    std::optional<float> Meet(vec3 origin, vec3 direction) const override;
};

}  // namespace platform
