#pragma once

#include "base/Text.h"
#include "platform/ui/Geometry.h"

// Pieces of rich text that code puts together.
namespace client {

// "FF8000": without "#" and alpha.
inline std::string ColorToHex(const Color& color) {
    const uint32_t bytes = Packed(color);
    return Format("{0:X2}{1:X2}{2:X2}", bytes & 0xFF, bytes >> 8 & 0xFF, bytes >> 16 & 0xFF);
}
inline std::string Colored(const std::string& text, const Color& color) {
    return "<color=#" + ColorToHex(color) + ">" + text + "</color>";
}

}  // namespace client
