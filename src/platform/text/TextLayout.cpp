#include "platform/text/TextLayout.h"

#include "platform/text/TextMarkup.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

namespace platform {

namespace {
constexpr float ROUNDING = .01f;      // A text must fit into the width that it asked for.
constexpr float HEIGHT_SLACK = .05f;  // Of a line: its room above and below the letters.

bool IsSpace(char32_t c) {
    return c == U' ' || c == U'\t' || c == U'\r' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007);
}
bool IsIdeograph(char32_t c) {  // Korean has spaces between its words.
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
           (c >= 0x20000 && c < 0x40000);
}
// No font need have these, and looking for one would open them all.
bool IsUnseen(char32_t c) { return c == U'\n' || (c >= 0x2060 && c <= 0x2069); }
bool IsThai(char32_t c) { return c >= 0x0E00 && c < 0x0E80; }

bool IsLetter(char32_t c) { return (c >= U'A' && c <= U'Z') || (c >= U'a' && c <= U'z') || (c >= 0xC0 && c < 0x2000); }

// Scripts without spaces break anywhere but before a mark that ends something or after one that begins it.
bool BreaksBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view ENDS =
        U"、。，．：；！？）」』】〉》〕］｝々ーぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?)]}:;%";
    constexpr std::u32string_view BEGINS = U"（「『【〈《〔［｛([{";
    if (ENDS.find(after) != ENDS.npos || BEGINS.find(before) != BEGINS.npos) return false;
    if (IsIdeograph(before) || IsIdeograph(after)) return true;
    if (!IsThai(before) || !IsThai(after)) return false;
    const bool leadingVowel = before >= 0x0E40 && before <= 0x0E44;
    const bool trailing = (after >= 0x0E30 && after <= 0x0E3A) || (after >= 0x0E45 && after <= 0x0E4E);
    return !leadingVowel && !trailing;
}
}  // namespace

struct ShapedText::Data {
    struct Run {  // Characters that are shaped together.
        size_t first, last;
        const FontFace* face;
        bool slanted;
        uint8_t level;  // Odd: from right to left.
        uint16_t style;
        size_t firstGlyph, lastGlyph;
    };
    struct Glyph {
        uint32_t index;
        size_t character;
        float advance;
        vec2 offset;
    };
    struct Line {
        size_t first, last, visibleLast;
        float width, size;
    };
    enum : uint8_t { CLUSTER = 1, BREAK = 2 };  // What may happen before a character.

    Data(std::string_view text, const Font& usedFont, FontStyle fontStyle, bool richText) : font(usedFont) {
        TextStyle base;
        base.bold = fontStyle == FontStyle::Bold || fontStyle == FontStyle::BoldAndItalic;
        base.italic = fontStyle == FontStyle::Italic || fontStyle == FontStyle::BoldAndItalic;
        marked = ReadMarkup(text, richText, base);
        const size_t count = marked.characters.size();
        for (size_t i = 0; i < count; ++i) {
            size_t end = marked.bytes[i];
            do ++end;
            while (end < text.size() && (static_cast<uint8_t>(text[end]) & 0xC0) == 0x80);
            ends.push_back(end);
        }
        FindLevels();
        advances.resize(count);
        before.resize(count);
        FindRuns();
        for (Run& run : runs) Shape(run);
        for (size_t i = 1; i < count; ++i) {
            const char32_t last = marked.characters[i - 1], next = marked.characters[i];
            const bool isCompound = last == U'-' && i > 1 && IsLetter(marked.characters[i - 2]) && IsLetter(next);
            if ((before[i] & CLUSTER) && !IsSpace(next) && (IsSpace(last) || isCompound || BreaksBetween(last, next)))
                before[i] |= BREAK;
        }
        const FontFace& main = font.Main(base.bold, base.italic);
        ascent = main.Ascent();
        lineHeight = main.LineHeight();
    }

    void FindLevels() {
        const auto& c = marked.characters;
        if (std::none_of(c.begin(), c.end(),
                         [](char32_t one) { return one >= 0x590 && FRIBIDI_IS_RTL(fribidi_get_bidi_type(one)); }))
            return;
        levels.resize(c.size());
        for (size_t first = 0; first < c.size();) {
            const auto newLine = std::find(c.begin() + static_cast<ptrdiff_t>(first), c.end(), U'\n');
            const size_t last = std::min(c.size(), static_cast<size_t>(newLine - c.begin()) + 1);
            const std::vector<FriBidiChar> part(c.begin() + static_cast<ptrdiff_t>(first),
                                                c.begin() + static_cast<ptrdiff_t>(last));
            const auto length = static_cast<FriBidiStrIndex>(part.size());
            std::vector<FriBidiCharType> types(part.size());
            fribidi_get_bidi_types(part.data(), length, types.data());
            std::vector<FriBidiBracketType> brackets(part.size());
            fribidi_get_bracket_types(part.data(), length, types.data(), brackets.data());
            FriBidiParType direction = FRIBIDI_PAR_ON;
            std::vector<FriBidiLevel> found(part.size());
            if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, found.data()))
                std::copy(found.begin(), found.end(), levels.begin() + static_cast<ptrdiff_t>(first));
            first = last;
        }
    }

    void FindRuns() {
        hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
        hb_script_t script = HB_SCRIPT_COMMON;
        for (size_t i = 0; i < marked.characters.size(); ++i) {
            const char32_t c = marked.characters[i];
            const uint16_t style = marked.styleOf[i];
            const uint8_t level = levels.empty() ? 0 : levels[i];
            const hb_script_t own = hb_unicode_script(unicode, c);
            const bool joins = own == HB_SCRIPT_COMMON || own == HB_SCRIPT_INHERITED;
            Run* last = runs.empty() || marked.characters[i - 1] == U'\n' ? nullptr : &runs.back();
            if (last && (last->style != style || last->level != level)) last = nullptr;
            if (last && !joins && script != HB_SCRIPT_COMMON && script != own) last = nullptr;
            // A mark or space stays in the face of what it belongs to, if that has it.
            if (last && (IsUnseen(c) || (joins && last->face->Has(c)))) {
                last->last = i + 1;
                continue;
            }
            const TextStyle& look = marked.styles[style];
            const auto [face, slanted] = font.Choose(IsUnseen(c) ? U' ' : c, look.bold, look.italic);
            if (!joins) script = own;
            if (last && last->face == face) {
                last->last = i + 1;
                continue;
            }
            if (joins) script = HB_SCRIPT_COMMON;
            runs.push_back({i, i + 1, face, slanted, level, style, 0, 0});
        }
    }

    void Shape(Run& run) {
        run.firstGlyph = glyphs.size();
        thread_local hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_codepoints(buffer, reinterpret_cast<const hb_codepoint_t*>(marked.characters.data()),
                                 static_cast<int>(marked.characters.size()), static_cast<unsigned>(run.first),
                                 static_cast<int>(run.last - run.first));
        hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(run.face->Shaper(), buffer, nullptr, 0);

        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        const float unit = run.face->ShaperUnit();
        for (unsigned i = 0; i < count; ++i) {
            const size_t character = infos[i].cluster;
            const char32_t c = marked.characters[character];
            const bool empty = c == U'\n' || c == U'\r';
            const float advance = empty ? 0 : static_cast<float>(places[i].x_advance) * unit;
            glyphs.push_back(
                {infos[i].codepoint, character, advance, vec2(places[i].x_offset, places[i].y_offset) * unit});
            advances[character] += advance;
            before[character] |= CLUSTER;
        }
        run.lastGlyph = glyphs.size();
    }

    // Sizes in the markup shrink along with the text.
    float SizeAt(size_t character, float size, const TextSettings& settings) const {
        const float own = marked.styles[marked.styleOf[character]].size;
        if (own <= 0) return size;
        return settings.bestFit ? own * size / static_cast<float>(settings.maxSize) : own;
    }

    struct Broken {
        std::vector<Line> lines;
        bool cutsWords = false;
        vec2 size{0};
    };
    Broken Break(const TextSettings& settings, float size, float width) const {
        Broken result;
        const auto& c = marked.characters;
        size_t first = 0, lastBreak = 0;
        float x = 0;
        const auto end = [&](size_t last, size_t next) {
            Line line{first, last, last, 0, 0};
            while (line.visibleLast > first && IsSpace(c[line.visibleLast - 1])) --line.visibleLast;
            for (size_t i = first; i < last; ++i) {
                const float own = SizeAt(i, size, settings);
                line.size = std::max(line.size, own);
                if (i < line.visibleLast) line.width += advances[i] * own;
            }
            if (line.size == 0) line.size = size;
            result.lines.push_back(line);
            result.size.x = std::max(result.size.x, line.width);
            first = lastBreak = next;
            x = 0;
        };
        for (size_t i = 0; i < c.size(); ++i) {
            if (c[i] == U'\n') {
                end(i, i + 1);
                continue;
            }
            if ((before[i] & BREAK) && i > first) lastBreak = i;
            const float advance = advances[i] * SizeAt(i, size, settings);
            if (!IsSpace(c[i]) && advance > 0 && i > first && x + advance > width + ROUNDING) {
                if (lastBreak == first) result.cutsWords = true;
                const size_t next = lastBreak > first ? lastBreak : i;
                end(next, next);
                i = next - 1;
                continue;
            }
            x += advance;
        }
        end(c.size(), c.size());
        for (size_t i = 0; i < result.lines.size(); ++i)
            result.size.y +=
                result.lines[i].size * lineHeight * (i + 1 < result.lines.size() ? settings.lineSpacing : 1);
        return result;
    }

    static float Width(const TextSettings& settings) {
        return settings.horizontal == HorizontalFit::Wrap ? settings.box.x : std::numeric_limits<float>::max();
    }

    float ChooseSize(const TextSettings& settings) const {
        if (!settings.bestFit) return settings.size;
        const auto fits = [&](int size) {
            const Broken broken = Break(settings, static_cast<float>(size), Width(settings));
            return !broken.cutsWords && broken.size.x <= settings.box.x + ROUNDING &&
                   broken.size.y <= settings.box.y + HEIGHT_SLACK * static_cast<float>(size);
        };
        int fitting = settings.minSize, tooLarge = std::max(settings.maxSize, settings.minSize) + 1;
        while (fitting + 1 < tooLarge) {
            const int size = (fitting + tooLarge) / 2;
            (fits(size) ? fitting : tooLarge) = size;
        }
        return static_cast<float>(fitting);
    }

    // Those of some of its characters. They lie from left to right, so in a run that goes leftwards the last is first.
    std::span<const Glyph> GlyphsOf(const Run& run, size_t first, size_t last) const {
        const std::span all(glyphs.data() + run.firstGlyph, glyphs.data() + run.lastGlyph);
        const bool leftwards = run.level % 2;
        const auto edge = [&](size_t character) {
            return std::ranges::partition_point(all,
                                                [&](const Glyph& g) { return (g.character < character) != leftwards; });
        };
        return {edge(leftwards ? last : first), edge(leftwards ? first : last)};
    }

    // From the base line's start; returns where the last glyph ends.
    float Place(const Line& line, float size, const TextSettings& settings, vec2 at, TextLayout& layout) const {
        struct Part {
            const Run* run;
            size_t first, last;
        };
        std::vector<Part> parts;
        uint8_t highest = 0;
        const auto add = [&](size_t first, size_t last) {
            auto run = std::ranges::partition_point(runs, [&](const Run& r) { return r.last <= first; });
            for (; run != runs.end() && run->first < last; ++run) {
                parts.push_back({&*run, std::max(first, run->first), std::min(last, run->last)});
                highest = std::max(highest, run->level);
            }
        };
        add(line.first, line.visibleLast);
        for (uint8_t level = highest; level > 0; --level)
            for (auto part = parts.begin(); part != parts.end();) {
                const auto below = [&](const Part& p) { return p.run->level < level; };
                const auto begin = std::find_if_not(part, parts.end(), below);
                part = std::find_if(begin, parts.end(), below);
                std::reverse(begin, part);
            }
        add(line.visibleLast, line.last);  // Spaces at the end hang there in every direction.

        for (const Part& part : parts)
            for (const Glyph& glyph : GlyphsOf(*part.run, part.first, part.last)) {
                const float own = SizeAt(glyph.character, size, settings);
                const char32_t c = marked.characters[glyph.character];
                layout.glyphs.push_back({part.run->face, glyph.index, part.run->slanted, !IsSpace(c) && c != 0xA0, own,
                                         at + glyph.offset * own, glyph.advance * own, marked.bytes[glyph.character],
                                         ends[glyph.character], marked.styles[part.run->style].color});
                at.x += glyph.advance * own;
            }
        return at.x;
    }

    const Font& font;
    MarkedText marked;
    std::vector<size_t> ends;  // The byte after each character.
    std::vector<uint8_t> levels, before;
    std::vector<float> advances;  // Parts of the font size; the first character of a cluster has all of it.
    std::vector<Run> runs;
    std::vector<Glyph> glyphs;
    float ascent = 1, lineHeight = 1;
};

ShapedText::ShapedText() = default;
ShapedText::ShapedText(std::string_view text, FontRef font, FontStyle style, bool richText)
    : _data(std::make_unique<Data>(text, font ? *font : Font::Default(), style, richText)) {}
ShapedText::~ShapedText() = default;
ShapedText::ShapedText(ShapedText&&) noexcept = default;
ShapedText& ShapedText::operator=(ShapedText&&) noexcept = default;

vec2 ShapedText::Measure(const TextSettings& settings) const {
    return _data->Break(settings, _data->ChooseSize(settings), Data::Width(settings)).size;
}

float ShapedText::PreferredWidth(const TextSettings& settings) const {
    const float size = settings.bestFit ? static_cast<float>(settings.maxSize) : settings.size;
    return _data->Break(settings, size, std::numeric_limits<float>::max()).size.x;
}

TextLayout ShapedText::Layout(const TextSettings& settings) const {
    const Data& data = *_data;
    TextLayout layout;
    layout.fontSize = data.ChooseSize(settings);
    const Data::Broken broken = data.Break(settings, layout.fontSize, Data::Width(settings));
    const int row = static_cast<int>(settings.anchor) / 3, column = static_cast<int>(settings.anchor) % 3;

    float top = 0;
    for (const Data::Line& line : broken.lines) {
        const float height = line.size * data.lineHeight;
        if (settings.vertical == VerticalFit::Truncate && height - top > settings.box.y + HEIGHT_SLACK * line.size)
            break;
        const float baseline = top - line.size * data.ascent;
        const float left = (settings.box.x - line.width) * .5f * static_cast<float>(column);
        data.Place(line, layout.fontSize, settings, {left, baseline}, layout);
        for (size_t i = line.first; i < line.visibleLast; ++i)
            if (!IsSpace(data.marked.characters[i])) ++layout.visibleCharacters;
        const size_t firstByte = line.first == 0 ? 0 : data.ends[line.first - 1];
        layout.lines.push_back({firstByte, left, line.width, top, height, baseline});
        layout.size = {std::max(layout.size.x, line.width), height - top};
        top -= height * settings.lineSpacing;
    }

    const float move = -(settings.box.y - layout.size.y) * .5f * static_cast<float>(row);
    for (auto& glyph : layout.glyphs) glyph.origin.y += move;
    for (auto& line : layout.lines) {
        line.top += move;
        line.baseline += move;
    }
    return layout;
}

TextLayout LayOutText(std::string_view text, const TextSettings& settings) {
    return ShapedText(text, settings.font, settings.style, settings.richText).Layout(settings);
}

vec2 TextLayout::CaretAt(size_t byte) const {
    if (lines.empty()) return vec2(0);
    size_t line = lines.size() - 1;
    while (line > 0 && lines[line].first > byte) --line;
    const size_t next = line + 1 < lines.size() ? lines[line + 1].first : std::string::npos;
    float x = lines[line].left;
    for (const Glyph& glyph : glyphs) {
        if (glyph.byte < lines[line].first || glyph.byte >= next) continue;
        if (glyph.byte >= byte) return {glyph.origin.x, lines[line].top - lines[line].height};
        x = glyph.origin.x + glyph.advance;
    }
    return {x, lines[line].top - lines[line].height};
}

size_t TextLayout::ByteAt(vec2 point) const {
    if (lines.empty()) return 0;
    size_t line = 0;
    while (line + 1 < lines.size() && point.y < lines[line].top - lines[line].height) ++line;
    const size_t next = line + 1 < lines.size() ? lines[line + 1].first : std::string::npos;
    size_t nearest = lines[line].first;
    for (const Glyph& glyph : glyphs) {
        if (glyph.byte < lines[line].first || glyph.byte >= next) continue;
        if (point.x < glyph.origin.x + glyph.advance / 2) return glyph.byte;
        nearest = glyph.next;
    }
    return nearest;
}

}  // namespace platform
