/*
 * Turns language codes into values of Language. Codes must match exactly, in lower case and
 * without a region, so "de-DE" gives Unknown.
 */
#include "app/text/Language.h"

#include "base/EnumNames.h"

#include <algorithm>

namespace client {

std::span<const std::pair<std::string_view, Language>> Names(Language) {
    return EnumNames<Language, static_cast<int>(Language::Unknown)>();
}

Language LanguageOfCode(std::string_view code) {
    // The position is the enum value, so this order must follow Language: "de" stands at 15, as
    // German does. ChineseSimplified and ChineseTraditional have no code here.
    constexpr std::string_view IN_ORDER[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl",
                                             "en", "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is",
                                             "id", "it", "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro",
                                             "ru", "sr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi"};
    if (code == "nb" || code == "nn") return Language::Norwegian;
    if (code == "hr" || code == "bs") return Language::SerboCroatian;
    const auto found = std::ranges::find(IN_ORDER, code);
    return found == std::end(IN_ORDER) ? Language::Unknown : static_cast<Language>(found - IN_ORDER);
}

}  // namespace client
