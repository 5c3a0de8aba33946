#pragma once

#include "platform/space/BonePlace.h"
#include "platform/space/Visual.h"

namespace platform {

// Bends a mesh by its bones, with dual quaternions so that joints keep their thickness. Positions and normals change;
// `color` and `uv` stay, and so can carry the place at rest for a shader that paints by it.
class Skin {
public:
    // `rest`: the bones as they lay when the mesh was made.
    void SetRestPose(std::span<const BonePlace> rest);
    void SetPose(std::span<const BonePlace> pose);    // As many bones as at rest.
    void SetShapeWeight(size_t shape, float weight);  // 0 to 1.
    float ShapeWeight(size_t shape) const { return shape < _shapeWeights.size() ? _shapeWeights[shape] : 0; }

    // The work is done only when the pose or the shapes are others than the last time that this mesh was asked for.
    // Several meshes may hang on one skin: hair, garments, levels of detail.
    MeshRef Bent(const MeshRef& mesh);

private:
    struct Motion {  // From the place at rest to the posed one.
        quat real{1, 0, 0, 0}, dual{0, 0, 0, 0};
    };
    struct Result {
        std::weak_ptr<const Mesh> source;
        std::shared_ptr<Mesh> bent;
        unsigned version = 0;
    };
    void Bend(const MeshData& from, std::vector<Vertex>& to) const;

    std::vector<BonePlace> _fromRest, _pose;
    std::vector<Motion> _motions;
    std::vector<float> _shapeWeights;
    std::vector<Result> _results;
    unsigned _version = 1;
};

// A mesh on a skin. Whoever has several meshes or levels of detail for one figure derives from Visual and keeps a Skin.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    Skin skin;

    void Submit(DrawQueue& queue, const mat4& toWorld) override { queue.Add(skin.Bent(GetMesh()), materials, toWorld); }
};

}  // namespace platform
