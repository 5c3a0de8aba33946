#pragma once

#include "platform/render/Sprite.h"
#include "platform/render/Texture.h"

#include <map>
#include <tuple>

namespace platform {

class FontFace;
class World;

// Glyphs and sprites, each made for exactly the pixels that it covers, side by side in a few textures: so a window is
// sharp and takes few draw calls. `world.Shared<Atlas>()`.
// When it has grown large it simply starts anew; a mesh keeps the textures that it uses alive.
class Atlas {
public:
    explicit Atlas(World& world);

    struct Region {
        std::shared_ptr<const Texture> texture;  // nullptr: nothing to be seen.
        Rect uv;                                 // `min` belongs to the lower left corner.
        ivec2 size{0};
        ivec2 offset{0};  // Of a glyph: from its origin to its lower left corner.
    };
    static constexpr int GLYPH_SHIFTS = 4;  // Places within one pixel at which a glyph can begin.

    // Both stay valid until the next call.
    const Region& Glyph(const FontFace& face, uint32_t index, float pixels, int shift, bool slanted);
    const Region& Of(const SpriteRef& sprite, ivec2 pixels);  // Of about that size, if it keeps being asked for others.

    void Forget();  // What it has is gone, or too much.

private:
    Region Add(Picture picture, bool repeatEdges);
    ivec2 Reserve(ivec2 size);
    void ForgetUnusedLarge();

    struct Shelf {
        int top, height, filled;
    };
    std::shared_ptr<Texture> _page;
    std::vector<Shelf> _shelves;
    size_t _pixels = 0;  // Of all textures since it started anew.
    std::map<std::tuple<const FontFace*, uint32_t, int, int, bool>, Region> _glyphs;
    std::map<SpriteRef, std::vector<Region>> _sprites;
};

}  // namespace platform
