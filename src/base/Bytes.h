#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

// The plain values of binary files such as replays: little-endian numbers, and texts behind their length in groups of seven bits.
namespace base {

static_assert(std::endian::native == std::endian::little);

class ByteWriter {
public:
    template <class T>
    requires std::is_arithmetic_v<T>
    void Write(T value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    void Int(auto value) { Write(static_cast<int32_t>(value)); }
    void Text(std::string_view text) {
        size_t length = text.size();
        for (; length >= 0x80; length >>= 7) Write(static_cast<uint8_t>(length | 0x80));
        Write(static_cast<uint8_t>(length));
        bytes += text;
    }

    std::string bytes;
};

// Throws std::runtime_error where the bytes can't be what is asked for.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : _rest(bytes) {}

    template <class T>
    T Read() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    template <class T = int32_t>
    T Int() {
        return static_cast<T>(Read<int32_t>());
    }
    bool Flag() { return Read<uint8_t>() != 0; }
    int Count() {
        const int count = Int();
        if (count < 0) throw std::runtime_error("a negative count");
        return count;
    }
    std::string Text() {
        uint64_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto group = Read<uint8_t>();
            length |= uint64_t{group & 0x7fu} << shift;
            if (group < 0x80) return std::string(Take(length));
        }
        throw std::runtime_error("a text's length of more than five bytes");
    }

private:
    std::string_view Take(uint64_t count) {
        if (count > _rest.size()) throw std::runtime_error("it ends too early");
        const std::string_view taken = _rest.substr(0, count);
        _rest.remove_prefix(count);
        return taken;
    }

    std::string_view _rest;
};

}  // namespace base
