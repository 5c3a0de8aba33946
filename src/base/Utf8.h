#pragma once

#include "base/Namespaces.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace base {

// Texts are UTF-8 and an index is always the byte at which a character starts.

// Takes the character at `index` and moves on to the next. Broken bytes read as U+FFFD, one by one.
char32_t NextCharacter(std::string_view text, size_t& index);

void AppendCharacter(std::string& text, char32_t character);
size_t CountCharacters(std::string_view text);
size_t PreviousIndex(std::string_view text, size_t index);  // 0 stays 0.
std::string FirstCharacters(std::string_view text, size_t count);

std::string UpperCase(std::string_view text);  // In every script, the same in every country.
std::string LowerCase(std::string_view text);

// The text with its broken bytes replaced, for what comes from outside.
std::string ValidUtf8(std::string_view text);

}  // namespace base
