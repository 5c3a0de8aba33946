#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Triangles in memory and in files. This needs nothing else of the platform, so that the makers of content can use it
// without being built anew whenever the platform changes.
namespace platform {

// What all but the position mean is up to the shader.
struct Vertex {
    glm::vec3 position{0}, normal{0};
    glm::vec4 color{1}, uv{0};
};

// A box along the axes. It starts empty.
struct Bounds {
    glm::vec3 min{1e30f}, max{-1e30f};

    void Add(glm::vec3 point);
    bool IsEmpty() const { return min.x > max.x; }
    glm::vec3 Center() const { return (min + max) * .5f; }
    glm::vec3 Size() const { return max - min; }
};

// A triangle a, b, c faces towards cross(b - a, c - a): from there it runs clockwise.
struct MeshData {
    // A run of indices that has a material of its own, or is left out by itself when it is not in sight.
    struct Part {
        uint32_t firstIndex = 0, indices = 0, material = 0;
    };
    // The bones that move a vertex. The weights add up to 1, the largest first.
    struct Influence {
        std::array<uint8_t, 4> bones{};
        glm::vec4 weights{1, 0, 0, 0};
    };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;                     // None: all is one part of the first material.
    std::vector<Influence> influences;           // For each vertex, or none.
    std::vector<std::vector<glm::vec3>> shapes;  // For each blend shape: how far it moves each vertex.

    void AddTriangle(const Vertex& a, const Vertex& b, const Vertex& c);
    void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
    void EndPart(uint32_t material);  // What was added since the last part becomes one, if there is anything.

    std::string Encode() const;                     // The bytes of a .mesh file.
    static MeshData Decode(std::string_view file);  // Throws std::runtime_error when they are none, or don't add up.
};

}  // namespace platform
