#include "platform/text/TextMarkup.h"

#include "base/Describe.h"
#include "base/Utf8.h"

#include <algorithm>
#include <array>

namespace platform {

namespace {
constexpr size_t LONGEST_TAG = 80;
constexpr float LARGEST_SIZE = 500;  // A glyph's pixels must fit into memory.

enum class Kind { BOLD, ITALIC, SIZE, COLOR };

struct Tag {
    Kind kind;
    bool closes;
    size_t begin, end;
    float size = 0;
    Color color;
    bool paired = false;
};

// The tag that begins here, if any.
std::optional<Tag> ReadTag(std::string_view text, size_t begin) {
    const size_t close = text.substr(0, begin + LONGEST_TAG).find('>', begin);
    if (close == text.npos) return std::nullopt;
    std::string_view inside = text.substr(begin + 1, close - begin - 1);
    Tag tag{Kind::BOLD, inside.starts_with('/'), begin, close + 1, 0, {}};
    inside.remove_prefix(tag.closes);
    const size_t equals = inside.find('=');
    const std::string_view name = inside.substr(0, equals);
    std::string_view value = equals == inside.npos ? std::string_view{} : inside.substr(equals + 1);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    constexpr std::array<std::pair<std::string_view, Kind>, 4> KINDS{
        {{"b", Kind::BOLD}, {"i", Kind::ITALIC}, {"size", Kind::SIZE}, {"color", Kind::COLOR}}};
    const auto kind = std::find_if(KINDS.begin(), KINDS.end(), [&](const auto& k) { return k.first == name; });
    if (kind == KINDS.end()) return std::nullopt;
    tag.kind = kind->second;
    const bool wantsValue = !tag.closes && (tag.kind == Kind::SIZE || tag.kind == Kind::COLOR);
    if (wantsValue != (equals != inside.npos)) return std::nullopt;
    if (wantsValue && tag.kind == Kind::SIZE && !(base::FromText(value, tag.size) && tag.size > 0)) return std::nullopt;
    tag.size = std::min(tag.size, LARGEST_SIZE);
    if (wantsValue && tag.kind == Kind::COLOR && !FromText(value, tag.color)) return std::nullopt;
    return tag;
}

std::vector<Tag> FindTags(std::string_view text) {
    std::vector<Tag> tags;
    std::vector<size_t> open;
    for (size_t at = text.find('<'); at != text.npos; at = text.find('<', at)) {
        const auto tag = ReadTag(text, at);
        at = tag ? tag->end : at + 1;
        if (!tag) continue;
        if (!tag->closes)
            open.push_back(tags.size());
        else {
            const auto partner =
                std::find_if(open.rbegin(), open.rend(), [&](size_t i) { return tags[i].kind == tag->kind; });
            if (partner == open.rend()) continue;
            tags[*partner].paired = true;
            open.erase(partner.base() - 1, open.end());
        }
        tags.push_back(*tag);
        tags.back().paired = tag->closes;
    }
    std::erase_if(tags, [](const Tag& tag) { return !tag.paired; });
    return tags;
}

TextStyle Applied(TextStyle style, const Tag& tag) {
    switch (tag.kind) {
        case Kind::BOLD:
            style.bold = true;
            break;
        case Kind::ITALIC:
            style.italic = true;
            break;
        case Kind::SIZE:
            style.size = tag.size;
            break;
        case Kind::COLOR:
            style.color = tag.color;
            break;
    }
    return style;
}
}  // namespace

MarkedText ReadMarkup(std::string_view text, bool markup, const TextStyle& base) {
    MarkedText marked;
    marked.characters.reserve(text.size());
    marked.bytes.reserve(text.size() + 1);
    marked.styleOf.reserve(text.size());
    marked.styles.push_back(base);

    const std::vector<Tag> tags = markup && text.find('<') != text.npos ? FindTags(text) : std::vector<Tag>{};
    auto next = tags.begin();
    std::vector<uint16_t> open{0};
    for (size_t at = 0; at < text.size();) {
        if (next != tags.end() && next->begin == at) {
            if (next->closes)
                open.pop_back();
            else {
                marked.styles.push_back(Applied(marked.styles[open.back()], *next));
                open.push_back(static_cast<uint16_t>(marked.styles.size() - 1));
            }
            at = next++->end;
            continue;
        }
        marked.bytes.push_back(at);
        marked.characters.push_back(NextCharacter(text, at));
        marked.styleOf.push_back(open.back());
    }
    marked.bytes.push_back(text.size());
    return marked;
}

}  // namespace platform
