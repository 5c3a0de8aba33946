#pragma once

#include "platform/render/Picture.h"

#include <memory>
#include <utility>

namespace platform {

// Pixels for the renderer; v = 0 is the top row. It needs no renderer to exist: its pixels wait until it is first
// drawn, and are then kept by the driver alone. One made from a size is clear, and can be drawn into.
class Texture {
public:
    explicit Texture(ivec2 size) : _size(size) {}
    explicit Texture(Picture picture) : _size(picture.size) { Write({0, 0}, std::move(picture)); }
    Texture(const Texture&) = delete;

    ivec2 Size() const { return _size; }
    void Write(ivec2 upperLeft, Picture part) { _waiting.emplace_back(upperLeft, std::move(part)); }

private:
    friend class Gpu;
    struct Stored;

    ivec2 _size;
    mutable std::vector<std::pair<ivec2, Picture>> _waiting;
    mutable std::shared_ptr<Stored> _stored;
};

}  // namespace platform
