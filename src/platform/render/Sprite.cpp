#include "platform/render/Sprite.h"

#include "base/Log.h"
#include "base/Xml.h"
#include "platform/assets/Assets.h"
#include "platform/render/PackedPicture.h"

#include <map>

namespace platform {

namespace {
constexpr std::string_view ICONS = "icons/", FLAGS = "flags/";
constexpr vec2 ICON_SIZE{32, 32}, FLAG_SIZE{64, 48};

// The file is read again for each size: that is rare, and its pixels take no memory meanwhile.
Sprite::Draw DrawPng(std::string path) {
    return [path = std::move(path)](ivec2 pixels) {
        return Picture::Decode(ReadAsset(path).value_or("")).Resized(pixels);
    };
}
Sprite::Draw DrawPacked(std::string path) {
    return [path = std::move(path)](ivec2 pixels) { return UnpackPicture(ReadAsset(path).value_or(""), pixels); };
}

SpriteRef ReadDrawing(const std::string& name, std::string text) {
    const XmlFile file(name + ".svg", std::move(text));
    const pugi::xml_node root = file.Root();
    const vec2 size(root.attribute("width").as_float(), root.attribute("height").as_float());
    if (size.x <= 0 || size.y <= 0) file.Fail(root, "width and height expected");
    float border[4] = {};
    if (const auto given = root.attribute("data-border"); given && !ReadNumbers(given.value(), border, 4))
        file.Fail(root, "data-border: one number or four expected");
    if (border[0] + border[2] > size.x || border[1] + border[3] > size.y)
        file.Fail(root, "data-border: wider than the picture");
    return std::make_shared<Sprite>(name, size, Sprite::Border{border[0], border[1], border[2], border[3]},
                                    DrawPacked("made-pictures/" + name + ".pixels"));
}

// One of the system's icons or flags.
SpriteRef ReadMade(const std::string& name, vec2 size) {
    const std::string path = "made-" + name + ".pixels";
    return HasAsset(path) ? std::make_shared<Sprite>(name, size, Sprite::Border{}, DrawPacked(path)) : nullptr;
}

SpriteRef Read(const std::string& name) {
    if (!IsPlainAssetName(name)) return nullptr;
    const std::string path = "pictures/" + name;
    if (const auto file = ReadAsset(path + ".png")) {
        const ivec2 size = Picture::SizeOf(*file);
        if (size.x <= 0) throw std::runtime_error(path + ".png: no picture that can be read");
        return std::make_shared<Sprite>(name, vec2(size), Sprite::Border{}, DrawPng(path + ".png"));
    }
    if (auto text = ReadAsset(path + ".svg")) return ReadDrawing(name, std::move(*text));
    if (name.starts_with(ICONS)) return ReadMade(name, ICON_SIZE);
    return name.starts_with(FLAGS) ? ReadMade(name, FLAG_SIZE) : nullptr;
}
}  // namespace

SpriteRef Sprite::Find(std::string_view name) {
    static std::map<std::string, SpriteRef, std::less<>> known;
    static unsigned version = AssetsVersion();
    if (std::exchange(version, AssetsVersion()) != AssetsVersion()) known.clear();
    if (const auto found = known.find(name); found != known.end()) return found->second;
    SpriteRef& sprite = known[std::string(name)];
    try {
        sprite = Read(std::string(name));
    } catch (const std::exception& e) { Log(LogLevel::Error, e.what()); }
    return sprite;
}

Picture Sprite::Pixels(ivec2 size) const {
    try {
        return _draw(size);
    } catch (const std::exception& e) {
        Log(LogLevel::Error, "picture " + _name + ": " + e.what());
        return Picture(size);
    }
}

bool Sprite::IsSolidAt(vec2 part) const {
    constexpr int SIDE = 64;
    if (!(part.x >= 0 && part.x <= 1 && part.y >= 0 && part.y <= 1)) return false;
    if (_thumbnail.pixels.empty()) _thumbnail = Pixels({SIDE, SIDE});
    const ivec2 at = glm::min(ivec2(vec2(part.x, 1 - part.y) * float{SIDE}), SIDE - 1);
    return _thumbnail.At(at.x, at.y) >> 24 >= 32;  // The faint end of a soft edge is as good as unseen.
}

bool FromText(std::string_view name, SpriteRef& sprite) {
    sprite = name.empty() ? nullptr : Sprite::Find(name);
    return sprite || name.empty();
}

}  // namespace platform
