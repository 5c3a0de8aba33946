#include "ui/cards/PlayerHead.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "tables/Looks.h"

#include <cmath>

namespace client {

namespace {
const Registered<PlayerHead> registeredHead("PlayerHead");

constexpr vec2 HEAD_SIZE{140, 192};
constexpr size_t MOST_KEPT_PIXELS = 400'000;

// A part's picture is only as high as it must be, which halves the time to read it. It begins this far down the head.
float TopOfHeadLayer(std::string_view name) {
    constexpr std::pair<std::string_view, float> TOPS[] = {
        {"face", 16}, {"eyes", 64}, {"nose", 72}, {"beard", 80}, {"lips", 104}};
    for (const auto& [part, top] : TOPS)
        if (name.starts_with(part)) return top;
    return 0;
}

// One part at one size, as the pixels that it covers.
struct HeadLayer {
    struct Pixel {
        uint32_t index, inWhite, inBlack;
    };
    std::vector<Pixel> pixels;
};

// A part that takes a colour is drawn twice side by side, in white and in black; every other colour lies between them.
HeadLayer ReadHeadLayer(const std::string& name, ivec2 size) {
    HeadLayer layer;
    const SpriteRef sprite = Game::AssetsManager().GetSprite(ResourceNames::Faces, name);
    if (!sprite) return layer;
    const int black = sprite->Size().x > HEAD_SIZE.x ? size.x : 0;
    const auto rowAt = [size](float units) {
        return std::min(static_cast<int>(std::lround(units / HEAD_SIZE.y * static_cast<float>(size.y))), size.y);
    };
    const int top = rowAt(TopOfHeadLayer(name)), bottom = rowAt(TopOfHeadLayer(name) + sprite->Size().y);
    if (bottom <= top) return layer;
    const Picture picture = sprite->Pixels({size.x + black, bottom - top});
    for (int y = top; y < bottom; ++y) {
        const uint32_t* row = &picture.pixels[static_cast<size_t>((y - top) * picture.size.x)];
        for (int x = 0; x < size.x; ++x)
            if (row[x] >> 24) layer.pixels.push_back({static_cast<uint32_t>(y * size.x + x), row[x], row[x + black]});
    }
    return layer;
}

const HeadLayer& HeadLayerOf(const std::string& name, ivec2 size) {
    static std::map<std::tuple<std::string, int, int>, HeadLayer> kept;
    static size_t keptPixels = 0;
    const std::tuple key(name, size.x, size.y);
    if (const auto known = kept.find(key); known != kept.end()) return known->second;
    if (keptPixels > MOST_KEPT_PIXELS) {
        kept.clear();
        keptPixels = 0;
    }
    const HeadLayer& layer = kept[key] = ReadHeadLayer(name, size);
    keptPixels += layer.pixels.size();
    return layer;
}

void PaintHeadLayer(Picture& head, const std::string& name, uint32_t rgb = 0) {
    const uint32_t color[] = {rgb >> 16, rgb >> 8 & 255, rgb & 255, 255};
    uint32_t* const pixels = head.pixels.data();
    for (const auto& [index, inWhite, inBlack] : HeadLayerOf(name, head.size).pixels) {
        const uint32_t through = 255 - (inWhite >> 24), below = pixels[index];
        uint32_t painted = 0;
        for (uint32_t shift = 0; shift < 32; shift += 8) {
            const uint32_t part = color[shift / 8];
            const uint32_t sum = (inWhite >> shift & 255) * part + (inBlack >> shift & 255) * (255 - part) +
                                 (below >> shift & 255) * through;
            painted |= (sum >= 255 * 255 ? 255 : (sum + 127) / 255) << shift;
        }
        pixels[index] = painted;
    }
}

Picture PaintHead(const tables::Looks& looks, ivec2 size) {
    Picture head(size);
    PaintHeadLayer(head, Format("face_{0}", looks.jaw + 1), looks.SkinRgb());
    PaintHeadLayer(head, Format("nose_{0}", looks.nose + 1));
    PaintHeadLayer(head, Format("eyes_{0}", looks.eyes + 1));
    PaintHeadLayer(head, Format("lips_{0}", looks.lips + 1));
    PaintHeadLayer(head, Format("hair_{0}", static_cast<int>(looks.hair) + 1), looks.HairRgb());
    if (looks.beard != tables::BeardStyle::None)
        PaintHeadLayer(head, Format("beard_{0}_{1}", static_cast<int>(looks.beard) + 1, looks.jaw + 1),
                       looks.BeardRgb());
    return head;
}

// The same sprite for the same looks, as long as somebody holds it, so that the atlas finds its pixels again.
SpriteRef HeadSprite(const tables::Looks& looks) {
    static std::map<tables::Looks, std::weak_ptr<const Sprite>> known;
    if (const auto found = known.find(looks); found != known.end())
        if (SpriteRef sprite = found->second.lock()) return sprite;
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    const SpriteRef sprite = std::make_shared<Sprite>("head", HEAD_SIZE, Sprite::Border{},
                                                      [looks](ivec2 size) { return PaintHead(looks, size); });
    known[looks] = sprite;
    return sprite;
}
}  // namespace

void PlayerHead::Setup(const vamra::Kicker& kicker) {
    Weak(Get<Image>())->SetSprite(HeadSprite(tables::LooksOf(kicker)));
}

}  // namespace client
