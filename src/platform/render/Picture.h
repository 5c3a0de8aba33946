#pragma once

#include "base/Namespaces.h"

#include <glm/vec2.hpp>

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

using glm::ivec2;

// Pixels in memory, the top row first. Each is the bytes r, g, b, a, its colour already multiplied by its alpha: only
// so do edges stay clean when a picture is scaled.
struct Picture {
    Picture() = default;
    explicit Picture(ivec2 size, uint32_t fill = 0) : size(size), pixels(static_cast<size_t>(size.x * size.y), fill) {}

    // A PNG or JPEG file's bytes. Throws std::runtime_error when they are none, or too many pixels.
    static Picture Decode(std::string_view file);
    static ivec2 SizeOf(std::string_view file);  // Without decoding it; 0: no picture.
    std::string EncodePng() const;

    static Picture WhiteWithAlpha(ivec2 size, const uint8_t* alpha);
    Picture Resized(ivec2 to) const;
    // Each new pixel is the mean of what it covers: as sharp as if it had been drawn at that size, and without halos.
    using Rows = std::function<const uint32_t*(int y)>;  // Asked from the top down.
    static Picture Reduced(ivec2 from, const Rows& rows, ivec2 to);

    uint32_t& At(int x, int y) { return pixels[static_cast<size_t>(y * size.x + x)]; }
    uint32_t At(int x, int y) const { return pixels[static_cast<size_t>(y * size.x + x)]; }

    ivec2 size{0};
    std::vector<uint32_t> pixels;
};

}  // namespace platform
