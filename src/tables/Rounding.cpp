/*
 * Cuts or raises prices to their leading digits and writes numbers out for display, grouped or
 * shortened with a letter. Both rounding functions share one helper for the step they round to.
 */
#include "tables/Rounding.h"

#include "base/Text.h"

#include <cmath>

namespace tables {

namespace {
// For 12,345 and three digits the logarithm is cut to 4, and 4 - 3 + 1 = 2 gives a step of 100.
// The argument must be above 0, which both callers check first.
float LastKeptDigit(float x, int digits) {
    return static_cast<float>(std::pow(10.0, std::trunc(std::log10(static_cast<double>(x))) - digits + 1));
}
}  // namespace

int64_t RoundDownToFirstDigits(float x, int digits) {
    if (!(x > 0)) return 0;
    const float step = LastKeptDigit(x, digits);
    return static_cast<int64_t>(std::floor(x / step) * step);
}

int64_t RoundUpToFirstDigits(float x, int digits) {
    if (!(x > 0)) return 0;
    const float step = LastKeptDigit(x, digits);
    return static_cast<int64_t>(std::ceil(x / step) * step);
}

std::string NumberWithSpaces(int64_t number) {
    std::string text = std::to_string(number);
    for (size_t i = text.size(); i > 3;) text.insert(i -= 3, "\u00A0");  // No line ends in a number.
    return text;
}

std::string ToStringNumber(int64_t number) {
    if (number < 10'000) return std::to_string(number);
    int64_t unit = 1000;
    for (const char sign : {'K', 'M', 'G'}) {
        if (number < 1000 * unit) {
            // 12,345 takes 10 parts: 12,345 / 100 is 123 in whole numbers, and 123 / 10 gives
            // 12.3.
            const int64_t parts = number < 10 * unit ? 100 : number < 100 * unit ? 10 : 1;  // Three digits in all.
            return base::ToText(static_cast<double>(number / (unit / parts)) / static_cast<double>(parts)) + sign;
        }
        unit *= 1000;
    }
    return "999G";
}

}  // namespace tables
