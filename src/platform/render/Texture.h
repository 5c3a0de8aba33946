#pragma once

#include "platform/render/Picture.h"

#include <memory>
#include <utility>

namespace platform {

// Pixels for the renderer; v = 0 is the top row. It needs no renderer to exist: its pixels wait until it is first
// drawn, and are then kept by the driver alone. One made from a size is to be written or drawn into.
class Texture {
public:
    enum class Edge { CLAMP, REPEAT };  // What lies beyond it.

    explicit Texture(ivec2 size) : _size(size) {}
    explicit Texture(Picture picture, Edge edge = Edge::CLAMP) : _size(picture.size), _edge(edge) {
        Write({0, 0}, std::move(picture));
    }
    Texture(const Texture&) = delete;

    ivec2 Size() const { return _size; }
    void Write(ivec2 upperLeft, Picture part) {
        _waiting.emplace_back(upperLeft, std::move(part));
        ++_version;
    }
    unsigned Version() const { return _version; }  // Counts how often it was written or drawn into.

    // For what is seen from any distance. The smaller levels follow every change by themselves.
    void UseMipmaps() { _hasMipmaps = true; }

    // For what is laid flat on the screen, and is never the end of multisampling. A software driver is several times as
    // fast with it when its bytes lie in the screen's order.
    void UseScreenOrder() { _wantsScreenOrder = true; }

    // With a white pixel at 0, 0 plain rectangles can be drawn in one go with what shows the texture.
    void MakeCornerWhite() {
        Write({0, 0}, Picture({1, 1}, ~0u));
        _hasWhiteCorner = true;
    }
    bool HasWhiteCorner() const { return _hasWhiteCorner; }

private:
    friend class Gpu;
    struct Stored;

    ivec2 _size;
    Edge _edge = Edge::CLAMP;
    bool _hasWhiteCorner = false, _hasMipmaps = false, _wantsScreenOrder = false;
    mutable unsigned _version = 0;
    mutable std::vector<std::pair<ivec2, Picture>> _waiting;
    mutable std::shared_ptr<Stored> _stored;
};

}  // namespace platform
