#pragma once

#include "Meshing.h"
#include "platform/space/LightMap.h"

namespace models {

struct Baked {
    platform::MeshData mesh;
    platform::LightMap standing, ground;
};

// Light without rays: the faces' depth is drawn from many directions, and each pixel of the maps counts from how many
// of them it is in sight. The ground's map is either the whole land's, or just the patch that the faces darken.
enum class Ground { WHOLE, PATCH };
Baked Bake(Faces faces, Ground ground);

}  // namespace models
