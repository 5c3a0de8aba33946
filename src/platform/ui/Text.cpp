#include "platform/ui/Text.h"

#include "platform/render/Atlas.h"

#include <cmath>

namespace platform {

static const Registered<Text> registeredText("Text");

void Text::Describe(Description& d) {
    Graphic::Describe(d);
    TextSettings& s = _settings;
    d("text", _text)("font", s.font)("size", s.size)("style", s.style)("anchor", s.anchor);
    d("lineSpacing", s.lineSpacing)("horizontal", s.horizontal)("vertical", s.vertical);
    d("bestFit", s.bestFit)("minSize", s.minSize)("maxSize", s.maxSize);
}

void Text::SetText(std::string text) {
    if (_text == text) return;
    _text = std::move(text);
    Changed();
}
void Text::SetSettings(const TextSettings& settings) {
    if (_settings == settings) return;
    _settings = settings;
    Changed();
}
void Text::Changed() {
    _shaped.reset();
    _layout.reset();
    _width = _height = -1;
    SetLayoutDirty();
}

const ShapedText& Text::Shaped() const {
    if (!_shaped) _shaped.emplace(_text, _settings.font, _settings.style, _settings.richText);
    return *_shaped;
}
TextSettings Text::InBox(vec2 box) const {
    TextSettings settings = _settings;
    settings.box = box;
    return settings;
}

float Text::PreferredWidth() const {
    if (_width < 0) _width = Shaped().PreferredWidth(_settings);
    return _width;
}
float Text::PreferredHeight() const {
    const float width = Transform().Size().x;
    if (std::exchange(_heightAtWidth, width) != width || _height < 0)
        _height = Shaped().Measure(InBox({width, 1e6f})).y;
    return _height;
}
LayoutSizes Text::Sizes(Axis axis) const {
    return {0, axis == Axis::HORIZONTAL ? PreferredWidth() : PreferredHeight()};
}

const TextLayout& Text::Layout() const {
    const vec2 box = Transform().Size();
    if (std::exchange(_layoutBox, box) != box || !_layout) _layout = Shaped().Layout(InBox(box));
    return *_layout;
}

void Text::Draw(UiMesh& mesh) {
    if (_text.empty()) return;
    Atlas& atlas = GetWorld().Shared<Atlas>();
    const float scale = PixelScale();
    const Rect rect = Transform().LocalRect();
    const vec2 corner(rect.min.x, rect.max.y);
    for (const TextLayout::Glyph& glyph : Layout().glyphs) {
        if (!glyph.visible) continue;
        // Base lines lie on whole pixels; along the line a glyph is drawn shifted, so that the gaps stay even.
        const vec2 at = (corner + glyph.origin) * scale;
        const float steps = std::round(at.x * Atlas::GLYPH_SHIFTS);
        const vec2 origin(std::floor(steps / Atlas::GLYPH_SHIFTS), std::round(at.y));
        const int shift = static_cast<int>(steps - origin.x * Atlas::GLYPH_SHIFTS);
        const Atlas::Region& region = atlas.Glyph(*glyph.face, glyph.index, glyph.size * scale, shift, glyph.slanted);
        if (!region.texture) continue;
        const Color color = glyph.color ? glyph.color->WithAlpha(glyph.color->a * GetColor().a) : GetColor();
        const vec2 lowerLeft = origin + vec2(region.offset);
        mesh.Use(region.texture);
        mesh.AddQuad({lowerLeft / scale, (lowerLeft + vec2(region.size)) / scale}, region.uv, Packed(color));
    }
}

}  // namespace platform
