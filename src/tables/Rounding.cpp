#include "tables/Rounding.h"

#include <cmath>

namespace tables {

namespace {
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

}  // namespace tables
