/*
 * Keeps the motion of each bone from rest to pose as a dual quaternion and blends these for every
 * influenced vertex. The rest pose has to be set first, since SetPose measures against it. Changes
 * of pose or shape weights only raise `_version`; the vertices are computed when Bent is asked for
 * a mesh whose result has an older one.
 */
#include "platform/space/Skin.h"

#include <algorithm>

namespace platform {

static const Registered<SkinnedMeshRenderer> registeredSkinnedMeshRenderer("SkinnedMeshRenderer");

void Skin::SetRestPose(std::span<const BonePlace> rest) {
    _fromRest.clear();
    for (const BonePlace& bone : rest) _fromRest.push_back(bone.Inverse());
    _pose.assign(rest.begin(), rest.end());
    _motions.assign(rest.size(), {});
    ++_version;
}

void Skin::SetPose(std::span<const BonePlace> pose) {
    if (pose.size() != _fromRest.size()) throw std::logic_error("a pose needs as many bones as the pose at rest");
    if (std::ranges::equal(pose, _pose)) return;
    _pose.assign(pose.begin(), pose.end());
    for (size_t i = 0; i < pose.size(); ++i) {
        const BonePlace moved = pose[i] * _fromRest[i];
        // The dual part holds half of the shift, which Bend doubles again: a bone moved by 2 along
        // x without turning has 1 there.
        _motions[i] = {moved.rotation, quat(0, moved.position * .5f) * moved.rotation};
    }
    ++_version;
}

void Skin::SetShapeWeight(size_t shape, float weight) {
    // A shape beyond the end of the list weighs 0, so setting 0 there doesn't lengthen it.
    if (ShapeWeight(shape) == weight) return;
    _shapeWeights.resize(std::max(_shapeWeights.size(), shape + 1));
    _shapeWeights[shape] = weight;
    ++_version;
}

MeshRef Skin::Bent(const MeshRef& mesh) {
    if (!mesh) return nullptr;
    const MeshData& source = mesh->Data();
    auto result = std::ranges::find_if(_results, [&](const Result& known) { return known.source.lock() == mesh; });
    if (result == _results.end()) {
        std::erase_if(_results, [](const Result& known) { return known.source.expired(); });
        // The copy goes without shapes and influences, which Bend reads from the source.
        auto bent = std::make_shared<Mesh>(MeshData{source.vertices, source.indices, source.parts, {}, {}});
        result = _results.insert(_results.end(), {mesh, std::move(bent), 0});
    }
    // A new result has version 0 and `_version` starts at 1, so the first request always bends.
    if (std::exchange(result->version, _version) != _version) {
        static std::vector<Vertex> spare;
        Bend(source, spare);
        result->bent->SwapVertices(spare);
    }
    return result->bent;
}

void Skin::Bend(const MeshData& from, std::vector<Vertex>& to) const {
    // Starting from the source each time keeps shapes and motions from adding up over several
    // calls.
    to = from.vertices;
    for (size_t shape = 0; shape < from.shapes.size(); ++shape)
        if (const float weight = ShapeWeight(shape); weight != 0)
            for (size_t i = 0; i < to.size(); ++i) to[i].position += from.shapes[shape][i] * weight;
    if (_motions.empty()) return;

    for (size_t i = 0; i < from.influences.size(); ++i) {
        const auto& [bones, weights] = from.influences[i];
        const auto motionOf = [&](size_t bone) -> const Motion& {
            return _motions[std::min(bone, _motions.size() - 1)];
        };
        const Motion& first = motionOf(bones[0]);
        quat real = first.real * weights[0], dual = first.dual * weights[0];
        // The first weight of 0 ends the loop, so the bones in use must come first.
        for (int k = 1; k < 4 && weights[k] > 0; ++k) {
            const Motion& other = motionOf(bones[static_cast<size_t>(k)]);
            const float weight = std::copysign(weights[k], glm::dot(first.real, other.real));  // The short way round.
            real += other.real * weight;
            dual += other.dual * weight;
        }
        // Blended rotations are shorter than 1. Dividing both parts by that length makes it a pure
        // turn and shift again, even if the weights don't add up to 1.
        const float shrink = 1 / glm::length(real);
        real *= shrink;
        const quat shift = dual * glm::conjugate(real) * (2 * shrink);
        to[i].position = real * to[i].position + vec3(shift.x, shift.y, shift.z);
        to[i].normal = real * to[i].normal;
    }
}

}  // namespace platform
