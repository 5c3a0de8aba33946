/*
 * Builds the meshes from the faces, either with plain colours or with places in a light map. Both
 * ways sort the faces into groups, feed them to a welder, which shares equal vertices and turns
 * the space over, and end a part after each group. A part holds what was added since the last one
 * ended, so the order of these calls decides the materials.
 */
#include "Meshing.h"

#include <bit>

namespace models {

using platform::MeshData;
using platform::Vertex;

namespace {
constexpr float PART_METRES = 70;

vec3 InGame(vec3 v) { return {v.x, v.y, -v.z}; }

// Corners that are alike become one vertex.
class Welder {
public:
    void Add(const Face& face, const FaceUvs& uvs) {
        const auto vertex = [&](size_t i) {
            const Vertex made{InGame(face.corners[i]), InGame(face.normals[i]),
                              vec4(face.colours[i], face.kind == Paint::Kind::METAL),
                              vec4(uvs[i], face.root.x, -face.root.z)};
            // Alike means equal in every bit, so a different uv or root keeps corners apart.
            const auto [known, isNew] = _indices.try_emplace(std::bit_cast<Key>(made), mesh.vertices.size());
            if (isNew) mesh.vertices.push_back(made);
            return known->second;
        };
        const Corners& c = face.corners;
        // The triangles 0-1-2 and 0-2-3, without those that have no area, as when two corners
        // coincide. Their corners are added in reverse, because turning z over mirrors the face
        // and would show its back.
        for (const size_t i : {1, 2})
            if (glm::length(glm::cross(c[i] - c[0], c[i + 1] - c[0])) > 1e-7f)
                mesh.indices.insert(mesh.indices.end(), {vertex(0), vertex(i + 1), vertex(i)});
    }

    MeshData mesh;

private:
    using Key = std::array<uint32_t, sizeof(Vertex) / 4>;
    std::map<Key, uint32_t> _indices;
};
}  // namespace

MeshData PlainMesh(const Faces& faces) {
    Welder welder;
    for (const bool screens : {false, true}) {
        for (const Face& face : faces) {
            const Corners& c = face.corners;
            if ((face.kind == Paint::Kind::SCREEN) == screens)
                welder.Add(face, screens ? FaceUvs{c[0], c[1], c[2], c[3]} : FaceUvs{});
        }
        welder.mesh.EndPart(screens);
    }
    return welder.mesh;
}

MeshData LitMesh(const Faces& faces, const std::vector<FaceUvs>& uvs) {
    std::map<std::pair<float, float>, std::vector<size_t>> standing;
    std::multimap<float, size_t> ground;  // The top layer first: what it hides is then never painted.
    for (size_t i = 0; i < faces.size(); ++i) {
        // Rounding makes squares around multiples of 70 metres: a middle at x = 80 belongs to
        // square 1, which spans 35 to 105.
        const vec3 cell = glm::round(faces[i].Middle() / PART_METRES);
        if (faces[i].IsGround())
            ground.emplace(-faces[i].corners[0].y, i);
        else
            standing[{cell.x, cell.z}].push_back(i);
    }
    Welder welder;
    for (const auto& [cell, members] : standing) {
        for (const size_t i : members) welder.Add(faces[i], uvs[i]);
        welder.mesh.EndPart(0);
    }
    for (const auto& [depth, i] : ground) welder.Add(faces[i], {});
    welder.mesh.EndPart(1);
    return welder.mesh;
}

}  // namespace models
