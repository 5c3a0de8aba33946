#pragma once

#include "platform/text/Font.h"
#include "platform/ui/Geometry.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class TextAnchor {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};
enum class HorizontalFit { Wrap, Overflow };
enum class VerticalFit { Truncate, Overflow };
enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

// How a text is laid out, and in which box. Lengths in canvas units.
struct TextSettings {
    FontRef font = nullptr;  // nullptr: the game's usual one.
    float size = 28;
    FontStyle style = FontStyle::Normal;
    float lineSpacing = 1;
    bool richText = true;
    bool bestFit = false;  // The largest whole size from minSize to maxSize at which all of it fits.
    int minSize = 10, maxSize = 40;
    HorizontalFit horizontal = HorizontalFit::Wrap;
    VerticalFit vertical = VerticalFit::Overflow;
    TextAnchor anchor = TextAnchor::MiddleLeft;
    vec2 box{0};
    bool operator==(const TextSettings&) const = default;
};

// Where everything stands. Places are measured from the box's upper left corner, y up.
struct TextLayout {
    struct Line {
        size_t first;       // Byte of the line's first character in the text as it was given, tags included.
        float left, width;  // Without the spaces at its end.
        float top, height, baseline;
    };
    struct Glyph {
        const FontFace* face;
        uint32_t index;
        bool slanted;
        bool visible;  // Not a space.
        float size;
        vec2 origin;
        float advance;
        size_t byte, next;           // Where its character begins and ends in the text.
        std::optional<Color> color;  // nullopt: the text's own.
    };
    std::vector<Line> lines;  // At least one; without those that were truncated.
    std::vector<Glyph> glyphs;
    size_t visibleCharacters = 0;
    vec2 size{0};        // The widest line and all lines together.
    float fontSize = 0;  // What best fit chose.

    // For input fields: the lower end of the caret before a byte, and the byte nearest to a point.
    vec2 CaretAt(size_t byte) const;
    size_t ByteAt(vec2 point) const;
};

// A text whose glyphs are chosen and measured once, to be laid out in any box at any size.
class ShapedText {
public:
    ShapedText();
    ShapedText(std::string_view text, FontRef font, FontStyle style, bool richText);
    ~ShapedText();
    ShapedText(ShapedText&&) noexcept;
    ShapedText& operator=(ShapedText&&) noexcept;

    // `settings` must have the font, style and rich text that the text was shaped with.
    TextLayout Layout(const TextSettings& settings) const;
    vec2 Measure(const TextSettings& settings) const;          // Only the layout's size.
    float PreferredWidth(const TextSettings& settings) const;  // Nothing wraps in a box of this width.

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

TextLayout LayOutText(std::string_view text, const TextSettings& settings);

}  // namespace platform
