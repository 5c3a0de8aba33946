#include "base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace base {

namespace {
constexpr std::string_view WHITE = " \t\r\n\f\v";

// A number as its decimal digits: 0.digits times ten to the power of `point`. What is written is rounded from these,
// so that 1.005 with two decimals gives 1.01, as a person expects.
struct Decimal {
    bool negative = false;
    std::string digits;
    int point = 0;

    void Round(int decimals) {
        const int keep = point + decimals;
        if (keep >= static_cast<int>(digits.size())) return;
        const bool up = keep >= 0 && digits[keep] >= '5';
        digits.resize(std::max(keep, 0));
        if (!up) return;
        int i = keep - 1;
        while (i >= 0 && digits[i] == '9') digits[i--] = '0';
        if (i >= 0) {
            ++digits[i];
        } else {
            digits.insert(0, 1, '1');
            ++point;
        }
    }
    bool IsZero() const { return digits.find_first_not_of('0') == digits.npos; }
    char At(int place) const {  // 0: the ones, 1: the tens, -1: the first decimal.
        const int i = point - 1 - place;
        return i >= 0 && i < static_cast<int>(digits.size()) ? digits[i] : '0';
    }
    int Whole() const { return IsZero() ? 0 : std::max(point, 0); }  // Digits before the point.
    int Decimals() const {
        const auto last = digits.find_last_not_of('0');
        return last == digits.npos ? 0 : std::max(static_cast<int>(last) + 1 - point, 0);
    }
};

Decimal ToDecimal(int64_t value) {
    Decimal d;
    d.negative = value < 0;
    d.digits = std::to_string(value).substr(d.negative);
    d.point = static_cast<int>(d.digits.size());
    return d;
}
template <class T>
Decimal ToDecimal(T value, int precision) {  // precision 0: as many digits as it takes to read it back.
    char text[64];
    const auto end = precision ? std::to_chars(text, text + 64, value, std::chars_format::scientific, precision - 1).ptr
                               : std::to_chars(text, text + 64, value, std::chars_format::scientific).ptr;
    Decimal d;
    const char* at = text;
    if (*at == '-') {
        d.negative = true;
        ++at;
    }
    for (; *at != 'e'; ++at)
        if (*at != '.') d.digits += *at;
    d.point = std::atoi(std::string(at + 1, static_cast<const char*>(end)).c_str()) + 1;
    if (d.IsZero()) d.point = 1;
    return d;
}

std::string Fixed(const Decimal& d, int leastWhole, int decimals, bool groups) {
    std::string text;
    if (d.negative && !d.IsZero()) text = "-";
    for (int place = std::max(d.Whole(), leastWhole) - 1; place >= 0; --place) {
        text += d.At(place);
        if (groups && place && place % 3 == 0) text += ',';
    }
    if (decimals > 0) text += '.';
    for (int place = 1; place <= decimals; ++place) text += d.At(-place);
    return text;
}

std::string General(const Decimal& d) {
    if (d.IsZero()) return "0";
    if (d.point > 15 || d.point < -4) {
        std::string text = d.negative ? "-" : "";
        text += d.digits[0];
        if (const auto last = d.digits.find_last_not_of('0'); last > 0) text += "." + d.digits.substr(1, last);
        const int exponent = d.point - 1;
        return text + (exponent < 0 ? "E-" : "E+") + (std::abs(exponent) < 10 ? "0" : "") +
               std::to_string(std::abs(exponent));
    }
    return Fixed(d, 1, d.Decimals(), false);
}

// A picture of the digits: "0" always stands, "#" only where there is a digit, "," between them asks for groups.
std::string ByPicture(Decimal d, std::string_view format) {
    const auto first = format.find_first_of("0#");
    if (first == format.npos) return std::string(format);
    const auto last = format.find_last_of("0#");
    const std::string_view picture = format.substr(first, last + 1 - first);
    const auto point = std::min(picture.find('.'), picture.size());
    const std::string_view whole = picture.substr(0, point);
    const std::string_view decimals = point < picture.size() ? picture.substr(point + 1) : std::string_view();

    if (format.find('%') != format.npos) d.point += 2;
    const int most = static_cast<int>(decimals.size());
    d.Round(most);
    const int least = static_cast<int>(decimals.rfind('0') + 1);  // npos + 1 is 0.
    const auto firstZero = whole.find('0');
    const int leastWhole = firstZero == whole.npos
                               ? 0
                               : static_cast<int>(std::count_if(whole.begin() + static_cast<std::ptrdiff_t>(firstZero),
                                                                whole.end(), [](char c) { return c != ','; }));
    std::string text = Fixed(d, leastWhole, std::clamp(d.Decimals(), least, most), whole.find(',') != whole.npos);
    const bool negative = text.starts_with('-');
    return (negative ? "-" : "") + std::string(format.substr(0, first)) + text.substr(negative) +
           std::string(format.substr(last + 1));
}

std::string ByFormat(Decimal d, std::string_view format) {
    int places = -1;
    const bool standard = std::isalpha(static_cast<unsigned char>(format[0])) &&
                          std::all_of(format.begin() + 1, format.end(), [](char c) { return c >= '0' && c <= '9'; }) &&
                          format.size() <= 3;
    if (!standard) return ByPicture(std::move(d), format);
    if (format.size() > 1) places = std::atoi(std::string(format.substr(1)).c_str());
    switch (format[0] | 0x20) {
        case 'd':
            d.Round(0);
            return Fixed(d, std::max(places, 1), 0, false);
        case 'p':
            d.point += 2;
            places = places < 0 ? 2 : places;
            d.Round(places);
            return Fixed(d, 1, places, true) + " %";
        case 'f':
        case 'n':
            places = places < 0 ? 2 : places;
            d.Round(places);
            return Fixed(d, 1, places, (format[0] | 0x20) == 'n');
        default:
            return General(d);
    }
}

std::string Hexadecimal(int64_t value, std::string_view format) {
    char text[17];
    const auto end = std::to_chars(text, text + 17, static_cast<uint64_t>(value), 16).ptr;
    std::string digits(text, end);
    const size_t least = std::min(64, std::atoi(std::string(format.substr(1)).c_str()));
    if (digits.size() < least) digits.insert(0, least - digits.size(), '0');
    if (format[0] == 'X')
        for (char& c : digits) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
    return digits;
}

template <class T>
std::string FloatingText(T value, int precision, std::string_view format) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    return format.empty() ? General(ToDecimal(value, 0)) : ByFormat(ToDecimal(value, precision), format);
}
}  // namespace

std::string ToText(double value) { return FloatingText(value, 15, {}); }
std::string ToText(float value) { return FloatingText(value, 7, {}); }

std::optional<int64_t> ReadInteger(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return value;
}
std::optional<double> ReadNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return value;
}

std::string FormatValue::Text(std::string_view format) const {
    if (const auto* text = std::get_if<std::string>(&_value)) return *text;
    if (const auto* value = std::get_if<float>(&_value)) return FloatingText(*value, 7, format);
    if (const auto* value = std::get_if<double>(&_value)) return FloatingText(*value, 15, format);
    const int64_t value = std::get<int64_t>(_value);
    if (format.empty()) return std::to_string(value);
    if (format[0] == 'X' || format[0] == 'x') return Hexadecimal(value, format);
    return ByFormat(ToDecimal(value), format);
}

std::string FormatValues(std::string_view pattern, std::span<const FormatValue> values) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        const auto close = c == '{' ? pattern.find('}', i) : pattern.npos;
        if (close == pattern.npos) {
            text += c;
            continue;
        }
        std::string_view inner = pattern.substr(i + 1, close - i - 1);
        std::string_view format;
        if (const auto colon = inner.find(':'); colon != inner.npos) {
            format = inner.substr(colon + 1);
            inner = inner.substr(0, colon);
        }
        std::optional<int64_t> width = 0;
        if (const auto comma = inner.find(','); comma != inner.npos) {
            width = ReadInteger(inner.substr(comma + 1));
            inner = inner.substr(0, comma);
        }
        const auto index = ReadInteger(inner);
        if (!index || !width || std::abs(*width) > 1000 || *index < 0 ||
            *index >= static_cast<int64_t>(values.size())) {
            text += c;
            continue;
        }
        std::string value = values[*index].Text(format);
        const size_t least = std::abs(*width);
        if (value.size() < least) value.insert(*width > 0 ? 0 : value.size(), least - value.size(), ' ');
        text += value;
        i = close;
    }
    return text;
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (size_t from = 0;;) {
        const auto at = text.find(separator, from);
        parts.push_back(text.substr(from, at - from));
        if (at == text.npos) return parts;
        from = at + 1;
    }
}
std::string_view Trim(std::string_view text) {
    const auto first = text.find_first_not_of(WHITE);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(WHITE) + 1 - first);
}

}  // namespace base
