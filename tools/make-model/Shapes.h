#pragma once

#include "ModelFile.h"

#include <array>

namespace models {

using Corners = std::array<vec3, 4>;

// Four corners, anticlockwise from outside, in the file's space. A triangle has two of them in one place.
struct Face {
    Corners corners, normals, colours;
    Paint::Kind kind = Paint::Kind::COLOUR;
    vec3 root{0};  // Of the scattered thing that it belongs to, if any.

    // Roads, lawns and water: they cast no shadow and share one light map.
    bool IsGround() const { return normals[0].y > .999f && corners[0].y < .3f; }
    vec3 Middle() const { return (corners[0] + corners[1] + corners[2] + corners[3]) * .25f; }
};
using Faces = std::vector<Face>;

// From 0 to 1. It depends on the place alone, so that nothing else changes when one thing does.
float Chance(vec3 place, float salt);

bool IsShape(const std::string& name);
void AddShape(const Call& shape, const mat4& place, const ModelFile& file, Faces& faces);  // Throws std::runtime_error.

}  // namespace models
