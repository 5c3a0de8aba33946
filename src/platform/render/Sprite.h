#pragma once

#include "platform/render/Picture.h"
#include "platform/ui/Geometry.h"

#include <functional>
#include <memory>
#include <string>

namespace platform {

class Sprite;
using SpriteRef = std::shared_ptr<const Sprite>;

// A picture by its name, with a size in canvas units; its pixels are made for the size at which it is shown.
//
//   "ui/panel"         content/pictures/ui/panel.svg, which the build draws; or panel.png there or in a bundle
//   "icons/gear-fill"  one of the system's plain icons: white, 32 x 32
//   "flags/de"         a country's flag, by its two letters: 64 x 48
//
// An SVG file's width and height are its size. With data-border="left top right bottom" (or one number) on its root it
// is cut into nine: the corners keep their size and the rest stretches.
class Sprite {
public:
    struct Border {
        float left = 0, top = 0, right = 0, bottom = 0;
    };
    using Draw = std::function<Picture(ivec2 pixels)>;

    Sprite(std::string name, vec2 size, Border border, Draw draw)
        : _name(std::move(name)), _size(size), _border(border), _draw(std::move(draw)) {}

    static SpriteRef Find(std::string_view name);  // nullptr: there is none.

    const std::string& Name() const { return _name; }
    vec2 Size() const { return _size; }
    const Border& GetBorder() const { return _border; }
    bool HasBorder() const { return _border.left + _border.top + _border.right + _border.bottom > 0; }

    Picture Pixels(ivec2 size) const;  // Takes its time. A damaged file is logged and gives a clear picture.
    bool IsSolidAt(vec2 part) const;   // Roughly. From 0 to 1, from its lower left corner.

private:
    std::string _name;
    vec2 _size;
    Border _border;
    Draw _draw;
    mutable Picture _thumbnail;  // Made when IsSolidAt is first asked.
};

bool FromText(std::string_view name, SpriteRef& sprite);  // An empty name: none.

}  // namespace platform
