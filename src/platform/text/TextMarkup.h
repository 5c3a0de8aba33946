#pragma once

#include "platform/ui/Geometry.h"

#include <optional>
#include <string_view>
#include <vector>

namespace platform {

// How a stretch of text looks where markup says so.
struct TextStyle {
    bool bold = false, italic = false;
    float size = 0;  // 0: the text's own.
    std::optional<Color> color;
    bool operator==(const TextStyle&) const = default;
};

// The characters that are to be seen, each with the byte where it starts and its style.
struct MarkedText {
    std::vector<char32_t> characters;
    std::vector<size_t> bytes;      // One more than characters: the end of the text.
    std::vector<uint16_t> styleOf;  // Index into `styles`.
    std::vector<TextStyle> styles;
};

// Understands <b>, <i>, <size=N> and <color=#RRGGBB[AA] or name>, nested. A tag without its partner, or one that
// crosses another, is no markup and shows as it is written.
MarkedText ReadMarkup(std::string_view text, bool markup, const TextStyle& base = {});

}  // namespace platform
