#pragma once

#include "platform/animation/figure/Skeleton.h"
#include "platform/space/Visual.h"

namespace client {

// Every limb throws a soft streak from each floodlight: no shadow map, and no second pass over the figures.
// The darkest streak of each pixel is gathered in the picture's alpha and applied once, so that overlaps don't add up.
class PitchShadows : public Visual {
public:
    // All that casts one at this moment, and then Finish; it stays until the next Finish.
    void AddFigure(const BonePlace& place, const Pose& pose);
    void Finish(vec3 ball);

    void Submit(DrawQueue& queue, const mat4& toWorld) override;

private:
    struct Limb {
        vec3 from, to;
        float radius;
    };
    static void AddStreaks(MeshData& mesh, const Limb& limb);
    static void AddSpot(MeshData& mesh, vec3 ball);

    std::vector<Limb> _limbs, _next;
    vec3 _ball{0};
    std::optional<mat4> _meshedFor;
    std::shared_ptr<Mesh> _mesh = std::make_shared<Mesh>();
    MeshMaterial _gather{"stadium/ShadowGather"}, _apply{"stadium/ShadowApply"};
};

}  // namespace client
