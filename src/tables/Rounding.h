#pragma once

#include <cstdint>
#include <string>

namespace tables {

// Prices are cut to their first digits, in single precision as the client shows them: 12,345 with three digits gives
// 12,300. Nothing below or at 0 has digits to keep: it gives 0.
int64_t RoundDownToFirstDigits(float x, int digits);
int64_t RoundUpToFirstDigits(float x, int digits);

// 9999, 12.3K, 1.23M: cut, never rounded.
std::string ToStringNumber(int64_t number);
std::string NumberWithSpaces(int64_t number);  // 1 234 567

}  // namespace tables
