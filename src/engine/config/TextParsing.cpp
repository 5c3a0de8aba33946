/*
 * Reads numbers and compares words without regard to locale. Both number readers trim the text,
 * drop one leading plus and pass it to readWhole, and an empty optional means that the text is no
 * such number.
 */
#include "engine/config/TextParsing.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace engine {
namespace {

constexpr std::string_view WHITE_SPACE = " \t\r\n\v\f";

// Only A to Z change; other bytes must match exactly.
char lower(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

template <typename Number>
std::optional<Number> readWhole(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    // The number must fill the whole text and fit its type: "12px" and an int32_t of 3000000000
    // both give nothing.
    if (result.ec != std::errc{} || result.ptr != end)
        return {};
    return number;
}

// from_chars knows no leading "+".
std::string_view withoutPlus(std::string_view text) {
    // "+-5" keeps its plus, so that it is refused instead of read as -5.
    const bool plus = text.size() > 1 && text[0] == '+' && text[1] != '-';
    return plus ? text.substr(1) : text;
}

}

std::string_view trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(WHITE_SPACE);
    if (first == text.npos)
        return {};
    return text.substr(first, text.find_last_not_of(WHITE_SPACE) - first + 1);
}

bool equalsIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, lower, lower);
}

std::optional<double> readNumber(std::string_view text) {
    text = withoutPlus(trimmed(text));
    // The sign is taken off for this check only: "-.5" passes because "." comes first.
    const std::string_view digits = text.starts_with('-') ? text.substr(1) : text;
    if (digits == "Infinity" || digits == "NaN" || digits.find_first_of("0123456789.") == 0)
        return readWhole<double>(text);
    return {};  // from_chars would also take "inf" and the like, which are names here.
}

std::optional<int32_t> readInteger(std::string_view text) {
    return readWhole<int32_t>(withoutPlus(trimmed(text)));
}

}
