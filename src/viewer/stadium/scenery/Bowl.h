#pragma once

#include "platform/ui/Geometry.h"

#include <vector>

// The measures of the stands: one cross-section, swept around the pitch.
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
    bool IsNear() const { return outwards[0].z + outwards[1].z < -.1f; }
    std::array<Tier, 2> Tiers() const;  // The upper one first.

    std::array<vec3, 2> feet, outwards;
};
inline constexpr float AISLE_WIDTH = 1.05f;

std::vector<Sector> Sectors();
bool IsGuestEnd(vec3 place);

// The main camera stands among the near stand's seats, and looks over them: that stand is shown only from the pitch.
inline bool SeesNearStand(vec3 eye) { return eye.z > -35; }

struct Seat {
    vec3 place;
    float light;
};
std::vector<Seat> Seats(const Sector& sector);  // Back rows first.

// The two dugouts lie before the far boards: the home side's to the left of the halfway line.
inline constexpr float DUGOUT_X = 8.5f, DUGOUT_Z = 34.6f, DUGOUT_WIDTH = 6.4f;

}  // namespace client::bowl
