#include "ui/text/RichLayout.h"

#include "base/Text.h"
#include "base/Utf8.h"
#include "platform/text/TextMarkup.h"

#include <algorithm>
#include <cmath>

namespace client {

TextSettings PieceSettings(TextSettings whole) {
    whole.size = UsedFontSize(whole);
    whole.bestFit = false;
    whole.horizontal = HorizontalFit::Overflow;
    whole.vertical = VerticalFit::Overflow;
    whole.anchor = TextAnchor::MiddleLeft;
    whole.box = vec2(0);
    return whole;
}

namespace {
constexpr float ROUNDING = .02f;   // A text must fit into the size that it asked for.
constexpr size_t USUAL_LINE = 96;  // Characters.

struct Line {
    std::vector<RichLayout::Unit> units;  // Their y is still the distance from the line's axis.
    float paddingTop = 0;
    float end = 0;    // Where the next unit begins.
    float width = 0;  // Without the spaces at its end.
    float low = 0, high = 0;
    float Height() const { return high - low; }
};

std::string Tagged(std::string text, const platform::TextStyle& style) {
    if (style.size > 0) text = "<size=" + ToText(style.size) + ">" + text + "</size>";
    if (style.color) {
        const uint32_t c = Packed(*style.color);
        text = Format("<color=#{0:X2}{1:X2}{2:X2}{3:X2}>", c & 255, c >> 8 & 255, c >> 16 & 255, c >> 24) + text +
               "</color>";
    }
    if (style.italic) text = "<i>" + text + "</i>";
    return style.bold ? "<b>" + text + "</b>" : text;
}

// One pass over the text, at its full size.
class LineBreaker {
public:
    enum class LongWords { CUT, KEPT };

    LineBreaker(const MarkedText& text, const TextSettings& settings, float gap, float width, LongWords longWords)
        : _text(text), _all(text.characters.data(), text.characters.size()), _piece(PieceSettings(settings)),
          _wraps(settings.horizontal == HorizontalFit::Wrap), _gap(gap), _width(width + ROUNDING),
          _longWords(longWords) {}

    std::vector<Line> Break(std::span<const InlineThing> things) {
        size_t first = 0, nextThing = 0;
        for (size_t at = 0; at < _all.size();) {
            const bool isThing = _all[at] == U'\uFFFC' && nextThing < things.size();
            const Marker marker = isThing ? Marker{1} : MarkerAt(at);
            if (marker.length == 0) {
                ++at;
                continue;
            }
            PlaceText(first, at);
            if (isThing) {
                PlaceThing(things[nextThing], static_cast<int>(nextThing));
                ++nextThing;
            } else {
                _lines.emplace_back().paddingTop = marker.padding;
            }
            first = at += marker.length;
        }
        PlaceText(first, _all.size());
        for (Line& line : _lines) FindBounds(line);
        return std::move(_lines);
    }

private:
    struct Marker {
        size_t length = 0;
        float padding = 0;
    };
    Marker MarkerAt(size_t at) const {
        const std::u32string_view rest = _all.substr(at);
        if (rest.starts_with(U"\r\n")) return {2};
        if (rest[0] == U'\n' || rest[0] == 0) return {1};
        if (rest.starts_with(U"[p]")) return {3, std::floor(_piece.size / 2)};
        constexpr std::u32string_view PADDED = U"[line:";
        if (!rest.starts_with(PADDED)) return {};
        const size_t close = rest.substr(0, USUAL_LINE).find(U']');
        const auto padding = close == rest.npos ? std::nullopt : ReadInteger(Plain(at + PADDED.size(), at + close));
        return padding ? Marker{close + 1, static_cast<float>(*padding)} : Marker{};
    }

    std::string Plain(size_t first, size_t last) const {
        std::string text;
        for (size_t i = first; i < last; ++i) AppendCharacter(text, _all[i]);
        return text;
    }
    std::string Markup(size_t first, size_t last) const {
        std::string markup;
        for (size_t end = first; first < last; first = end) {
            while (end < last && _text.styleOf[end] == _text.styleOf[first]) ++end;
            markup += Tagged(Plain(first, end), _text.styles[_text.styleOf[first]]);
        }
        return markup;
    }
    size_t AfterSpaces(size_t first, size_t last) const {
        return std::min(_all.find_first_not_of(U" \t", first), last);
    }

    // Up to where the text goes into the present line. An empty line takes at least one character.
    size_t FittingEnd(size_t first, size_t last) const {
        if (!_wraps) return last;
        const Line& line = _lines.back();
        TextSettings settings = _piece;
        settings.horizontal = HorizontalFit::Wrap;
        settings.box.x = std::max(0.f, _width - line.end);
        std::string markup;
        TextLayout layout;
        // Only about a line of it is shaped: else each line would cost as much as all that follow.
        for (size_t end = first; end < last && layout.lines.size() < 2;) {
            end = std::min(last, end + (end - first) + USUAL_LINE);
            markup = Markup(first, end);
            layout = LayOutText(markup, settings);
        }
        if (layout.lines.size() < 2) return layout.size.x > settings.box.x && !line.units.empty() ? first : last;

        const std::vector<size_t> bytes = ReadMarkup(markup, settings.richText).bytes;
        const size_t fitting = first + (std::ranges::lower_bound(bytes, layout.lines[1].first) - bytes.begin());
        const size_t wordEnd = std::min(_all.substr(0, last).find(U' ', AfterSpaces(first, last)), last);
        if (fitting >= wordEnd) return fitting;
        if (!line.units.empty()) return first;
        return _longWords == LongWords::KEPT ? wordEnd : std::max(fitting, first + 1);
    }

    void PlaceText(size_t first, size_t last) {
        if (AfterSpaces(first, last) == last) return;
        while (true) {
            const size_t end = FittingEnd(first, last);
            if (end > first) AddPiece(Markup(first, end));
            first = AfterSpaces(end, last);
            if (first == last) return;
            _lines.emplace_back();
        }
    }
    void AddPiece(std::string markup) {
        const TextLayout layout = LayOutText(markup, _piece);
        float withSpaces = 0;
        for (const auto& glyph : layout.glyphs) withSpaces += glyph.advance;
        Add({-1, std::move(markup), layout.size}, withSpaces);
    }
    void PlaceThing(const InlineThing& thing, int index) {
        if (_wraps && _longWords == LongWords::CUT && thing.size.x > _width) return;
        if (_wraps && !_lines.back().units.empty() && _lines.back().end + thing.size.x > _width) _lines.emplace_back();
        Add({index, {}, thing.size, {0, thing.offsetY}}, thing.size.x);
    }
    void Add(RichLayout::Unit unit, float advance) {
        Line& line = _lines.back();
        unit.position.x = line.end;
        line.width = line.end + unit.size.x;
        line.end += advance + _gap;
        line.units.push_back(std::move(unit));
    }

    void FindBounds(Line& line) const {
        if (line.units.empty()) {
            line.high = _piece.size / 2;
            line.low = -line.high;
            return;
        }
        line.low = line.high = line.units[0].position.y;
        for (const auto& unit : line.units) {
            line.low = std::min(line.low, unit.position.y - unit.size.y / 2);
            line.high = std::max(line.high, unit.position.y + unit.size.y / 2);
        }
        line.high += line.paddingTop;
    }

    const MarkedText& _text;
    const std::u32string_view _all;
    const TextSettings _piece;
    const bool _wraps;
    const float _gap, _width;
    const LongWords _longWords;
    std::vector<Line> _lines{1};
};

float GapAbove(const Line& line, const TextSettings& settings, vec2 margin) {
    return margin.y + (settings.lineSpacing - 1) * line.Height();
}

vec2 SizeOf(const std::vector<Line>& lines, const TextSettings& settings, vec2 margin) {
    vec2 size(0);
    for (const Line& line : lines) {
        size.x = std::max(size.x, line.width);
        size.y += line.Height() + (&line == &lines[0] ? 0 : GapAbove(line, settings, margin));
    }
    return size;
}

float ShrinkFactor(vec2 size, const TextSettings& settings) {
    float factor = 1;
    if (settings.horizontal == HorizontalFit::Wrap && size.x > settings.box.x + ROUNDING)
        factor = settings.box.x / size.x;
    if (settings.vertical == VerticalFit::Truncate && size.y > settings.box.y + ROUNDING)
        factor = std::min(factor, settings.box.y / size.y);
    return std::max(factor, 0.f);
}

RichLayout LineUp(std::vector<Line> lines, const TextSettings& settings, vec2 margin, float scale) {
    RichLayout layout;
    layout.scale = scale;
    layout.size = SizeOf(lines, settings, margin) * scale;
    const int anchor = static_cast<int>(settings.anchor);
    const vec2 lead = vec2(anchor % 3, anchor / 3) * .5f;
    float top = -lead.y * (settings.box.y - layout.size.y);
    for (Line& line : lines) {
        if (&line != &lines[0]) top -= GapAbove(line, settings, margin) * scale;
        const vec2 start(lead.x * (settings.box.x - line.width * scale), top - line.high * scale);
        layout.linePositions.push_back(start);
        for (auto& unit : line.units) {
            unit.position = start + unit.position * scale;
            layout.units.push_back(std::move(unit));
        }
        top -= line.Height() * scale;
    }
    return layout;
}
}  // namespace

RichLayout LayOutRichText(std::string_view text, std::span<const InlineThing> things, const TextSettings& settings,
                          vec2 margin) {
    using enum LineBreaker::LongWords;
    const MarkedText marked = ReadMarkup(text, settings.richText);
    const auto breakAt = [&](float scale, LineBreaker::LongWords longWords) {
        return LineBreaker(marked, settings, margin.x, settings.box.x / scale, longWords).Break(things);
    };
    auto lines = breakAt(1, settings.bestFit ? KEPT : CUT);
    float scale = settings.bestFit ? ShrinkFactor(SizeOf(lines, settings, margin), settings) : 1;
    bool truncates = !settings.bestFit;
    if (scale < 1) {  // Smaller, more fits into a line: it is broken once more.
        const float most = std::max(UsedFontSize(settings), 1.f);
        const float least = std::max(static_cast<float>(settings.minSize), 1.f) / most;
        truncates = scale < least;
        scale = truncates ? least : std::floor(scale * most) / most;
        lines = breakAt(scale, truncates ? CUT : KEPT);
    }
    if (truncates && settings.vertical == VerticalFit::Truncate)
        while (!lines.empty() && SizeOf(lines, settings, margin).y * scale > settings.box.y + ROUNDING)
            lines.pop_back();
    if (settings.bestFit) scale = ShrinkFactor(SizeOf(lines, settings, margin), settings);
    return LineUp(std::move(lines), settings, margin, scale);
}

}  // namespace client
