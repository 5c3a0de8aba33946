/*
 * Draws glyphs and sprites on demand, caches them by face or sprite and by size, and packs them
 * onto the shelves of a page texture. Glyph and Of look into their cache first; a miss goes
 * through Add, which takes a place from Reserve or gives a large picture a texture of its own.
 * Both clear everything before they add, once _pixels has reached its limit.
 */
#include "platform/render/Atlas.h"

#include "platform/scene/Scenes.h"
#include "platform/text/Font.h"
#include "platform/ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {
constexpr ivec2 PAGE{1024, 1024};
constexpr int LARGEST_ON_PAGE = 254;  // Larger ones soon fill it, and clearing a new page holds up a frame.
constexpr size_t MOST_PIXELS = 12'000'000;
constexpr size_t EXACT_SIZES = 8;  // Of one sprite. Who asks for more is growing or shrinking.

// With a rim of one pixel, so that filtering never reaches a neighbour.
Picture WithRim(const Picture& picture, bool repeatEdges) {
    Picture larger(picture.size + 2);
    // With 1 the loops run from -1 up to the size itself, and clamping repeats the nearest edge
    // pixel in the rim.
    const int reach = repeatEdges ? 1 : 0;
    for (int y = -reach; y < picture.size.y + reach; ++y)
        for (int x = -reach; x < picture.size.x + reach; ++x)
            larger.At(x + 1, y + 1) =
                picture.At(std::clamp(x, 0, picture.size.x - 1), std::clamp(y, 0, picture.size.y - 1));
    return larger;
}

int NextStep(int pixels) {  // Three steps for each doubling.
    // For 100 pixels log2 is 6.64, three times that 19.93, rounded up 20, and 2^(20/3) gives 102.
    // It needs at least 1, which Of ensures by clamping.
    return static_cast<int>(std::lround(std::exp2(std::ceil(std::log2(pixels) * 3) / 3)));
}
}  // namespace

Atlas::Atlas(World& world) {
    world.Shared<Canvases>().OnResize.Do(&world.Root(), [this] { _sprites.clear(); });
    world.Shared<Scenes>().OnLoaded.Do(&world.Root(), [this](const std::string&) { ForgetUnusedLarge(); });
}

const Atlas::Region& Atlas::Glyph(const FontFace& face, uint32_t index, float pixels, int shift, bool slanted) {
    // 12.3 pixels become 98 eighths and are drawn at 12.25, so that close sizes share one picture.
    const int eighths = static_cast<int>(std::lround(pixels * 8));
    const auto key = std::tuple(&face, index, eighths, shift, slanted);
    if (const auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;
    if (_pixels >= MOST_PIXELS) Forget();
    const GlyphPicture glyph =
        face.Draw(index, static_cast<float>(eighths) / 8, static_cast<float>(shift) / GLYPH_SHIFTS, slanted);
    // Taken only after Forget, which would leave it dangling. If the glyph covers nothing, the
    // entry stays without a texture and answers the next request.
    Region& region = _glyphs[key];
    if (glyph.coverage.empty()) return region;
    region = Add(Picture::WhiteWithAlpha({glyph.width, glyph.height}, glyph.coverage.data()), false);
    region.offset = {glyph.left, glyph.top - glyph.height};
    return region;
}

const Atlas::Region& Atlas::Of(const SpriteRef& sprite, ivec2 pixels) {
    const auto find = [&]() -> const Region* {
        for (const Region& region : _sprites[sprite])
            if (region.size == pixels) return &region;
        return nullptr;
    };
    pixels = glm::clamp(pixels, 1, 4096);
    if (const Region* known = find()) return *known;
    // The second find looks for the new size, as it holds pixels by reference.
    if (_sprites[sprite].size() >= EXACT_SIZES) pixels = {NextStep(pixels.x), NextStep(pixels.y)};
    if (const Region* known = find()) return *known;
    if (_pixels >= MOST_PIXELS) Forget();
    Region region = Add(sprite->Pixels(pixels), true);
    return _sprites[sprite].emplace_back(std::move(region));
}

Atlas::Region Atlas::Add(Picture picture, bool repeatEdges) {
    if (std::max(picture.size.x, picture.size.y) > LARGEST_ON_PAGE) {
        _pixels += picture.pixels.size();
        const auto texture = std::make_shared<Texture>(std::move(picture));
        texture->UseScreenOrder();
        // Here y is turned over: a picture's first row is its top.
        return {texture, {{0, 1}, {1, 0}}, texture->Size()};
    }
    const ivec2 at = Reserve(picture.size + 2);
    _page->Write(at, WithRim(picture, repeatEdges));
    const vec2 first = vec2(at + 1) / vec2(PAGE), last = vec2(at + 1 + picture.size) / vec2(PAGE);
    return {_page, {{first.x, last.y}, {last.x, first.y}}, picture.size};
}

ivec2 Atlas::Reserve(ivec2 size) {
    // A height of 21 becomes 24 and fits shelves that are 24 to 36 high.
    const int height = (size.y + 7) / 8 * 8;
    for (Shelf& shelf : _shelves)
        if (shelf.height >= height && shelf.height <= height * 3 / 2 && shelf.filled + size.x <= PAGE.x)
            return {std::exchange(shelf.filled, shelf.filled + size.x), shelf.top};
    int top = _shelves.empty() ? 0 : _shelves.back().top + _shelves.back().height;
    if (!_page || top + height > PAGE.y) {
        _page = std::make_shared<Texture>(PAGE);
        _pixels += PAGE.x * PAGE.y;
        _page->UseScreenOrder();
        _page->MakeCornerWhite();
        // A shelf that is full from the start, one pixel high, keeps the white corner from being
        // overwritten. Regions on the old page keep that one alive.
        _shelves = {{0, 1, PAGE.x}};
        top = 1;
    }
    _shelves.push_back({top, height, size.x});
    return {0, top};
}

// Those with a texture of their own, which no mesh holds any more: the backgrounds of another scene's windows.
void Atlas::ForgetUnusedLarge() {
    for (auto& [sprite, regions] : _sprites)
        std::erase_if(regions, [this](const Region& region) {
            // A page never matches, being 1024 wide while its regions have at most 254. A count of
            // 1 is the cache's own.
            if (region.texture->Size() != region.size || region.texture.use_count() > 1) return false;
            _pixels -= static_cast<size_t>(region.size.x * region.size.y);
            return true;
        });
}

void Atlas::Forget() {
    _glyphs.clear();
    _sprites.clear();
    _shelves.clear();
    _page.reset();
    _pixels = 0;
}

}  // namespace platform
