#pragma once

#include "base/Namespaces.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct hb_font_t;

namespace platform {

// A glyph as it lies on the pixels: `left` and `top` lead from the origin on the base line to its upper left corner.
struct GlyphPicture {
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<uint8_t> coverage;
};

// One file of glyphs. Lengths are parts of the font size, so that a text breaks into the same lines at every scale.
class FontFace {
public:
    explicit FontFace(const std::string& file);
    ~FontFace();

    float Ascent() const { return _ascent; }
    float LineHeight() const { return _ascent + _descent; }
    bool Has(char32_t character) const;
    hb_font_t* Shaper() const { return _shaper; }
    float ShaperUnit() const { return _unit; }  // From the shaper's whole numbers to parts of the font size.

    // `shift` moves the glyph right by a part of a pixel; `slanted` is for faces without an italic file.
    GlyphPicture Draw(uint32_t glyph, float pixels, float shift, bool slanted) const;

private:
    struct FreeType;
    std::unique_ptr<FreeType> _freeType;
    hb_font_t* _shaper = nullptr;
    float _ascent = 0, _descent = 0, _unit = 1;
};

// The four faces that go by one name in templates; "Inter" when a name is unknown.
class Font {
public:
    struct Choice {
        const FontFace* face;
        bool slanted;
    };
    const std::string& Name() const { return _name; }
    const FontFace& Main(bool bold, bool italic) const { return *Choose(U' ', bold, italic).face; }

    // The face that has this character: this font's own, else that of the first fallback.
    Choice Choose(char32_t character, bool bold, bool italic) const;

    static const Font& Default() { return *Find({}); }
    static const Font* Find(std::string_view name);

private:
    friend class Fonts;
    std::string _name;
    bool _isHeavy = false;             // Bold fallbacks go with it.
    int _files[4] = {-1, -1, -1, -1};  // Regular, bold, italic, both.
};

using FontRef = const Font*;
bool FromText(std::string_view name, FontRef& font);

}  // namespace platform
