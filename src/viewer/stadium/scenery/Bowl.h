#pragma once

#include "platform/ui/Geometry.h"

#include <vector>

// The measures of the stands: one cross-section, swept around the pitch. The side of the cameras is left open.
namespace client::bowl {

using platform::vec2;
using platform::vec3;

// A point of the cross-section is (metres back from the foot of the stands, height).
struct Tier {
    vec2 front, step;
    int rows;
    float frontLight, backLight;
};

// A slice between two aisles. `along` runs from 0 to 1, from left to right as seen from the pitch.
struct Sector {
    vec3 At(float along, vec2 point) const;
    vec3 OnRoof(float along, vec2 point) const;  // It comes down towards the ends of the ground, and lets the sky in.
    float Width(vec2 point) const { return glm::distance(At(0, point), At(1, point)); }
    std::array<Tier, 2> Tiers() const;  // The upper one first.

    std::array<vec3, 2> feet, outwards;
};
inline constexpr float AISLE_WIDTH = 1.05f;

std::vector<Sector> Sectors();
bool IsGuestEnd(vec3 place);

struct Seat {
    vec3 place;
    float light;
};
std::vector<Seat> Seats();  // Back rows first.
std::vector<vec3> StewardsPosts();

}  // namespace client::bowl
