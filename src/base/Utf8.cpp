#include "base/Utf8.h"

#include <locale.h>
#include <cwctype>

namespace base {

namespace {
constexpr char32_t BROKEN = 0xFFFD;

bool Continues(char c) { return (static_cast<unsigned char>(c) & 0xC0) == 0x80; }

locale_t Unicode() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

template <class F>
std::string Changed(std::string_view text, F change) {
    const locale_t unicode = Unicode();
    std::string changed;
    changed.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const char32_t c = NextCharacter(text, i);
        AppendCharacter(changed, unicode ? static_cast<char32_t>(change(static_cast<wint_t>(c), unicode)) : c);
    }
    return changed;
}
}  // namespace

char32_t NextCharacter(std::string_view text, size_t& index) {
    const auto first = static_cast<unsigned char>(text[index++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4 || index + more > text.size()) return BROKEN;
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (!Continues(text[index + i])) return BROKEN;
        character = character << 6 | (text[index + i] & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    if (character < smallest[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
        return BROKEN;
    index += more;
    return character;
}

void AppendCharacter(std::string& text, char32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = BROKEN;
    const auto part = [c](int shift) { return static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += {static_cast<char>(0xC0 | c >> 6), part(0)};
    } else if (c < 0x10000) {
        text += {static_cast<char>(0xE0 | c >> 12), part(6), part(0)};
    } else {
        text += {static_cast<char>(0xF0 | c >> 18), part(12), part(6), part(0)};
    }
}

size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (size_t i = 0; i < text.size(); ++count) NextCharacter(text, i);
    return count;
}
size_t PreviousIndex(std::string_view text, size_t index) {
    if (index) --index;
    while (index && Continues(text[index])) --index;
    return index;
}
std::string FirstCharacters(std::string_view text, size_t count) {
    size_t i = 0;
    while (count-- && i < text.size()) NextCharacter(text, i);
    return std::string(text.substr(0, i));
}

std::string UpperCase(std::string_view text) { return Changed(text, towupper_l); }
std::string LowerCase(std::string_view text) { return Changed(text, towlower_l); }
std::string ValidUtf8(std::string_view text) {
    return Changed(text, [](wint_t c, locale_t) { return c; });
}

}  // namespace base
