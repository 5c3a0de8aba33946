#pragma once

#include "Shapes.h"
#include "platform/space/MeshData.h"

// From the file's space, where z comes towards the viewer, into the game's, where it points away. What was scattered
// has the x and z at which it stands as `uv.zw`.
namespace models {

// `color.a` is 1 for metal. Screens are the second material, with their own x and y as `uv`.
platform::MeshData PlainMesh(const Faces& faces);

// What stands is the first material, in parts that can be left out, with `uv` in its light map. The ground is the
// second.
using FaceUvs = std::array<vec2, 4>;
platform::MeshData LitMesh(const Faces& faces, const std::vector<FaceUvs>& uvs);

}  // namespace models
