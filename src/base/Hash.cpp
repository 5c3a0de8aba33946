#include "base/Hash.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace base {

namespace {
std::string Digest(const EVP_MD* kind, std::string_view data) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(data.data(), data.size(), bytes, &size, kind, nullptr))
        throw std::runtime_error("the system offers no such hash");
    return ToHex({reinterpret_cast<const char*>(bytes), size});
}
const unsigned char* Bytes(std::string_view data) { return reinterpret_cast<const unsigned char*>(data.data()); }
unsigned char* Bytes(std::string& data) { return reinterpret_cast<unsigned char*>(data.data()); }

int HexValue(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 0x20;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}
}  // namespace

std::string Md5(std::string_view data) { return Digest(EVP_md5(), data); }
std::string Sha256(std::string_view data) { return Digest(EVP_sha256(), data); }

std::string ToHex(std::string_view data) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(data.size() * 2);
    for (const unsigned char c : data) text += {digits[c >> 4], digits[c & 15]};
    return text;
}
std::optional<std::string> FromHex(std::string_view text) {
    if (text.size() % 2) return std::nullopt;
    std::string data;
    data.reserve(text.size() / 2);
    for (size_t i = 0; i < text.size(); i += 2) {
        const int high = HexValue(text[i]), low = HexValue(text[i + 1]);
        if (high < 0 || low < 0) return std::nullopt;
        data += static_cast<char>(high << 4 | low);
    }
    return data;
}

std::string ToBase64(std::string_view data) {
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0');  // The library writes a closing zero.
    text.resize(EVP_EncodeBlock(Bytes(text), Bytes(data), static_cast<int>(data.size())));
    return text;
}
std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4) return std::nullopt;
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    // The library would skip white space and take "=" for a digit.
    constexpr auto digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    if (text.substr(0, text.size() - padding).find_first_not_of(digits) != text.npos) return std::nullopt;
    std::string data(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(data), Bytes(text), static_cast<int>(text.size())) < 0) return std::nullopt;
    data.resize(data.size() - padding);
    return data;
}

std::string SecretBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1)
        throw std::runtime_error("the system gives no random bytes");
    return bytes;
}

}  // namespace base
