#pragma once

#include "base/Namespaces.h"

#include <optional>
#include <string>
#include <string_view>

namespace base {

std::string Md5(std::string_view data);     // 32 hexadecimal digits in lower case.
std::string Sha256(std::string_view data);  // 64 of them.

std::string ToHex(std::string_view data);
std::optional<std::string> FromHex(std::string_view text);

std::string ToBase64(std::string_view data);
std::optional<std::string> FromBase64(std::string_view text);  // nullopt: not a whole Base64 text.

// Bytes that nobody can guess, for identifiers and tokens.
std::string SecretBytes(size_t count);

}  // namespace base
