#pragma once

#include "platform/text/TextLayout.h"

#include <span>

// Breaks a text that holds things into lines and places everything. It only measures: it knows no objects.
namespace client {

constexpr std::string_view INLINE_MARK = "\uFFFC";  // In the text, where the next thing stands.

struct InlineThing {
    vec2 size{0};
    float offsetY = 0;
};

struct RichLayout {
    struct Unit {
        int thing = -1;      // Its index; -1 for a piece of text,
        std::string markup;  // which opens and closes all its tags itself.
        vec2 size{0};        // Before `scale`.
        vec2 position{0};    // The middle of its left edge, from the box's upper left corner, y up.
    };
    std::vector<Unit> units;  // Without what is truncated or wider than the box.
    std::vector<vec2> linePositions;
    float scale = 1;  // Best fit shrinks all alike.
    vec2 size{0};     // After `scale`.
};

// Besides the tags: line breaks, "[p]" for a paragraph, "[line:N]" for a line with N units of room above.
// `margin` is added between neighbours in a line and between lines.
RichLayout LayOutRichText(std::string_view text, std::span<const InlineThing> things, const TextSettings& settings,
                          vec2 margin);

inline float UsedFontSize(const TextSettings& settings) {
    return settings.bestFit ? static_cast<float>(settings.maxSize) : settings.size;
}
TextSettings PieceSettings(TextSettings whole);  // How the pieces of text are measured, and so must be shown.

}  // namespace client
