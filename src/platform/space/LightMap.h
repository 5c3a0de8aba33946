#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// Sun, shadow and sky that the build has baked for something that stands still: pixels as in a Picture, which times
// RANGE multiply the colour of what they lie on. Like MeshData it needs nothing else of the platform.
//
// The ground of a land has one map, finest in its middle: along either axis, `metres` from the middle lies
// metres / hypot(metres, GROUND_BEND) / GROUND_REACH of the way to the map's edge. content/shaders/Baked.glsl reads it
// so.
struct LightMap {
    static constexpr float RANGE = 1.25f, GROUND_BEND = 260, GROUND_REACH = .92f;
    static constexpr int GROUND_PIXELS = 1408;

    glm::ivec2 corner{0}, size{0};  // What a thing does to the ground is a patch of the land's map, and begins there.
    std::vector<uint32_t> pixels;

    void Darken(const LightMap& patch);  // Each channel becomes the darker of the two.

    std::string Encode() const;
    static LightMap Decode(std::string_view file);  // Throws std::runtime_error.
};

}  // namespace platform
