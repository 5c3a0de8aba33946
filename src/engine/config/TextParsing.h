#pragma once

#include "base/EnumNames.h"

#include <optional>
#include <string_view>

namespace engine {

bool equalsIgnoringCase(std::string_view a, std::string_view b);

// The value of an enumeration by name, letter case ignored.
template <typename Enumeration>
std::optional<Enumeration> readName(std::string_view text) {
    using base::Names;
    for (const auto& [name, value] : Names(Enumeration{}))
        if (equalsIgnoringCase(name, text)) return value;
    return {};
}

}  // namespace engine
