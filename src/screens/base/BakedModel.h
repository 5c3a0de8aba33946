#pragma once

#include "platform/space/LightMap.h"
#include "platform/space/Visual.h"

// Models under baked light, by their names: "base/land", "works/gym".
namespace client {

// What the model does to the ground. nullopt, and logged: it has no such map.
std::optional<LightMap> ReadGroundLight(const std::string& model);

// For the second material of such models. `light` may be a patch, which is then stretched beyond its edges.
MeshMaterial GroundMaterial(LightMap light);

// One whose light is missing is still shown, under plain sun and sky.
void ShowBakedModel(MeshRenderer& renderer, const std::string& model, const MeshMaterial& ground);

}  // namespace client
