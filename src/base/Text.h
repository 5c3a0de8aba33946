#pragma once

#include "base/Namespaces.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace base {

// Numbers as text and back, the same in every country: "." before the decimals, no groups unless a format asks.
std::string ToText(std::integral auto value) { return std::to_string(value); }
std::string ToText(double value);  // As short as it can be read back: 0.1, 1500000, 1E+20.
std::string ToText(float value);
inline std::string ToText(bool value) { return value ? "true" : "false"; }

// nullopt unless the whole text, apart from white space around it, is such a number.
std::optional<int64_t> ReadInteger(std::string_view text);
std::optional<double> ReadNumber(std::string_view text);

// Something to put into a text: a text or a number.
class FormatValue {
public:
    FormatValue(std::string text) : _value(std::move(text)) {}
    FormatValue(std::string_view text) : _value(std::string(text)) {}
    FormatValue(const char* text) : _value(std::string(text)) {}
    FormatValue(bool value) : _value(std::string(value ? "True" : "False")) {}
    template <std::integral T>
    FormatValue(T value) : _value(static_cast<int64_t>(value)) {}
    FormatValue(float value) : _value(value) {}
    FormatValue(double value) : _value(value) {}

    // How a number is written: "D2" at least two digits, "F1" one decimal, "N0" in groups of three, "X2" hexadecimal,
    // "P0" as a percentage, or a picture of its digits such as "00", "0.##" or "#,##0". A text takes no format.
    std::string Text(std::string_view format = {}) const;

private:
    std::variant<std::string, int64_t, float, double> _value;
};

// Fills "{0}", "{1:00}" and "{2,5}" (at least five wide, to the right; -5: to the left); "{{" is a brace. A placeholder
// that isn't understood or has no value stays as it is written: a faulty translation must not end the game.
std::string FormatValues(std::string_view pattern, std::span<const FormatValue> values);

template <class... Args>
std::string Format(std::string_view pattern, const Args&... values) {
    const FormatValue all[] = {FormatValue(values)..., FormatValue(0)};
    return FormatValues(pattern, std::span(all, sizeof...(Args)));
}

std::vector<std::string_view> Split(std::string_view text, char separator);  // Empty parts included.
std::string_view Trim(std::string_view text);

}  // namespace base
