/*
 * Turns hex text into raw bytes and back for the protocol tests; ToHex prints upper case with
 * single spaces.
 */
#pragma once

#include <cctype>
#include <string>
#include <string_view>
#include <utility>

// "08 01 ff" <-> three bytes.
inline std::string FromHex(std::string_view hex) {
    std::string bytes, pair;
    for (const char c : hex) {
        // Anything but a hex digit separates, and a lone last digit is dropped.
        if (!std::isxdigit(static_cast<unsigned char>(c))) continue;
        pair += c;
        if (pair.size() == 2) bytes += static_cast<char>(std::stoi(std::exchange(pair, {}), nullptr, 16));
    }
    return bytes;
}

inline std::string ToHex(std::string_view bytes) {
    std::string hex;
    for (const unsigned char byte : bytes) {
        if (!hex.empty()) hex += ' ';
        hex += "0123456789ABCDEF"[byte >> 4];
        hex += "0123456789ABCDEF"[byte & 15];
    }
    return hex;
}
