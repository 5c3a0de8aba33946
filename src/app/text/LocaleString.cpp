/*
 * Parses a text once, in the constructor, into placeholders with their kinds and places, and later
 * fills in values from that record. CompileWith cuts the text at images and objects, and its
 * pieces must agree with the numbers the constructor gave. Literal works beforehand, on text from
 * users, so that nothing in it is taken for a placeholder or markup.
 */
#include "app/text/LocaleString.h"

#include "base/Text.h"
#include "base/Utf8.h"

#include <algorithm>
#include <cctype>
#include <limits>

namespace client {

namespace {
using Types = LocaleString::SectionTypes;

// A number too large for int counts as unreadable and gives the fallback, instead of being cut
// down to a wrong one.
int WholeNumber(std::string_view text, int otherwise) {
    const auto number = ReadInteger(text);
    const bool fits =
        number && *number >= std::numeric_limits<int>::min() && *number <= std::numeric_limits<int>::max();
    return fits ? static_cast<int>(*number) : otherwise;
}
bool IsRow(std::string_view text) {
    return std::ranges::equal(text, std::string_view("row"),
                              [](unsigned char a, char b) { return std::tolower(a) == b; });
}

// Returns an ID of -1 for braces that are no placeholder. For "{image1:50}" the parts are "image1"
// and "50"; without the word the first leaves ID 1, and the second becomes Scale 50.
LocaleString::SectionItemInfo Classify(std::string_view candidate) {
    LocaleString::SectionItemInfo item;
    item.Content = candidate;
    if (candidate.find("image") != candidate.npos)
        item.SectionType = Types::Image;
    else if (candidate.find("object") != candidate.npos)
        item.SectionType = Types::Object;

    // Several opening braces are skipped together, so "{{0}" still gives ID 0, with both braces
    // kept in Content.
    std::string_view inside = candidate.substr(candidate.find_first_not_of('{'));
    inside.remove_suffix(1);
    auto parts = Split(Trim(inside), ':');
    // Noted before empty parts are erased, so that "{image1:}" is refused for its missing size
    // rather than read as "{image1}".
    const bool hasSize = parts.size() > 1;
    std::erase(parts, "");
    if (parts.size() != (hasSize ? 2u : 1u)) return item;

    std::string number(parts[0]);
    const std::string_view word = item.SectionType == Types::Image ? "image" : "object";
    const size_t wordStart = number.find(word);
    if (wordStart != number.npos) number.erase(wordStart, word.size());
    if (hasSize) {
        if (wordStart == number.npos) return item;  // {0:N2} is for Localization::Format.
        item.ScaleToRow = IsRow(parts[1]);
        // "row" is no number, so Scale keeps its 100 while ScaleToRow is set.
        item.Scale = WholeNumber(parts[1], item.Scale);
    }
    item.ID = WholeNumber(number, -1);
    return item;
}

// Orders about the direction of writing, and the mark of an inline image.
bool ChangesWhatFollows(char32_t c) {
    return c == 0x200F || (c >= 0x2028 && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069) || c == 0xFFFC;
}
bool IsOfLeftwardScript(char32_t c) {
    return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}
}  // namespace

LocaleString::LocaleString(std::string text) : String(std::move(text)) {
    int piece = -1;
    size_t afterItem = 0;
    for (size_t open = String.find('{'), close; open != String.npos; open = String.find('{', close)) {
        close = String.find('}', open);
        if (close == String.npos) break;
        SectionItemInfo item = Classify(std::string_view(String).substr(open, close + 1 - open));
        // Unrecognized braces are not recorded and so stay in the text as written.
        if (item.ID < 0) continue;
        Simple = false;
        if (!ContainsSection(item.ID)) Sections.push_back(item);
        if (item.SectionType == Types::Text) continue;

        // A new piece is counted only if text stands between two items. In
        // "A{image1}{object2}B{image3}" the first two get PositionIndex 0 and the third gets 1; an
        // image at the very start keeps -1.
        if (open != afterItem) ++piece;
        afterItem = close + 1;
        item.PositionIndex = piece;
        item.Start = open;
        (item.SectionType == Types::Image ? ContainsImageRef : ContainsObjectRef) = true;
        SectionItems.push_back(std::move(item));
    }
    std::ranges::sort(Sections, {}, &Section::ID);
}

const LocaleString::Section* LocaleString::GetSectionByID(int id) const {
    const auto found = std::ranges::find(Sections, id, &Section::ID);
    return found == Sections.end() ? nullptr : &*found;
}

std::vector<std::string> LocaleString::CompileWith(std::span<const std::string> replacement) const {
    // Without images or objects there is exactly one piece, even for an empty text.
    if (SectionItems.empty()) return {Filled(String, replacement)};
    std::vector<std::string> pieces;
    size_t start = 0;
    const auto cutAt = [&](size_t end) {
        // A piece that its value leaves empty stays: the images count on their numbers.
        if (end > start) pieces.push_back(Filled(std::string_view(String).substr(start, end - start), replacement));
    };
    // Neighbouring items leave no gap and so no piece, just as the constructor counts:
    // "A{image1}{object2}B" gives "A" and "B".
    for (const SectionItemInfo& item : SectionItems) {
        cutAt(item.Start);
        start = item.Start + item.Content.size();
    }
    cutAt(String.size());
    return pieces;
}

std::string LocaleString::Filled(std::string_view piece, std::span<const std::string> replacement) const {
    std::string filled;
    while (!piece.empty()) {
        // A placeholder without a value stays as written: "{0} of {1}" with the single value "3"
        // becomes "3 of {1}". Inserted values go straight to the result and are not scanned again.
        const auto section = piece[0] != '{' ? Sections.end() : std::ranges::find_if(Sections, [&](const Section& s) {
            return s.SectionType == Types::Text && static_cast<size_t>(s.ID) < replacement.size() &&
                   piece.starts_with(s.Content);
        });
        if (section == Sections.end()) {
            filled += piece[0];
            piece.remove_prefix(1);
        } else {
            filled += replacement[section->ID];
            piece.remove_prefix(section->Content.size());
        }
    }
    return filled;
}

std::string Literal(std::string_view text) {
    constexpr char32_t WORD_JOINER = 0x2060;  // Invisible, and no markup survives it.
    std::string literal;
    bool runsLeftwards = false;
    for (size_t at = 0; at < text.size();) {
        const char32_t c = NextCharacter(text, at);
        // Direction marks are dropped, so that the text cannot close the isolating pair put around
        // it at the end.
        if (ChangesWhatFollows(c)) continue;
        runsLeftwards |= IsOfLeftwardScript(c);
        // Control characters, line breaks and tabs among them, become spaces, which keeps the text
        // on one line.
        AppendCharacter(literal, c < U' ' ? U' ' : c);
        // The joiner parts the opening character from what follows: in "{0}" it comes before the
        // 0, so Classify finds no number there.
        if (c == U'<' || c == U'[' || c == U'{' || c == U'\\') AppendCharacter(literal, WORD_JOINER);
    }
    // Set apart, or the score and the other club's name beside it would change sides with it.
    return runsLeftwards ? "\u2068" + literal + "\u2069" : literal;
}

}  // namespace client
