#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Reading of the words and numbers in the engine's texts. The locale has no say in any of it.
namespace engine {

std::string_view trimmed(std::string_view text);
bool equalsIgnoringCase(std::string_view a, std::string_view b);

// "-1.5", "+2", ".5", "1e3", "Infinity" and "NaN", with white space around them.
std::optional<double> readNumber(std::string_view text);

std::optional<int32_t> readInteger(std::string_view text);

// The value of an enumeration, letter case ignored.
template <typename Enumeration>
std::optional<Enumeration> readName(std::string_view text) {
    for (const auto& [name, value] : Names(Enumeration{}))
        if (equalsIgnoringCase(name, text))
            return value;
    return {};
}

}
