#pragma once

#include "platform/ui/Geometry.h"

#include <memory>
#include <span>
#include <vector>

namespace platform {

class Texture;

struct UiVertex {
    vec2 position;  // In the graphic's own space, in canvas units.
    vec2 uv;
    uint32_t color;  // See Packed.
};

// What one graphic draws: quads, four vertices each, in the order bottom left, top left, top right, bottom right.
class UiMesh {
public:
    // Consecutive quads with one picture. No texture: plain colour.
    struct Run {
        std::shared_ptr<const Texture> texture;
        size_t firstVertex = 0;
    };

    // Quads added from now on use this.
    void Use(const std::shared_ptr<const Texture>& texture);
    void AddQuad(const Rect& place, const Rect& uv, uint32_t color);
    void AddQuad(const UiVertex (&corners)[4]) { vertices.insert(vertices.end(), corners, corners + 4); }
    void Append(const UiMesh& other);
    void Clear();

    std::span<const UiVertex> VerticesOf(size_t run) const;
    Rect Bounds() const;

    std::vector<UiVertex> vertices;
    std::vector<Run> runs;
};

}  // namespace platform
