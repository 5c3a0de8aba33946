#pragma once

#include "base/Namespaces.h"

#include <span>
#include <string_view>
#include <utility>

namespace client {

// The names are those of the list of languages and of the stored choice.
// clang-format off
enum class Language {
    Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian,
    Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean,
    Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish,
    Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown,
};
// clang-format on
std::span<const std::pair<std::string_view, Language>> Names(Language);

Language LanguageOfCode(std::string_view code);  // "de"

}  // namespace client
