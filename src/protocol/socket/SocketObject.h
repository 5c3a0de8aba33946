#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// What travels through the game server's socket: objects of named values.
namespace protocol {

struct SocketValue;
struct SocketEntry;

struct Bytes {
    std::string data;
};

class SocketObject {
public:
    // Replaces the value that the name had.
    SocketObject& Set(std::string_view name, SocketValue value);

    // Whatever the other side sent: nothing when the name is missing or has a value of another type.
    const SocketValue* Find(std::string_view name) const;
    std::optional<int64_t> Number(std::string_view name) const;  // Of any size.
    const std::string* Text(std::string_view name) const;
    const std::string* Data(std::string_view name) const;  // The bytes of a record.
    const std::vector<std::string>* Texts(std::string_view name) const;
    const SocketObject* Object(std::string_view name) const;

    std::string Write() const;
    // Throws std::runtime_error when the bytes are no object.
    static SocketObject Read(std::string_view bytes);

private:
    friend class SocketReader;
    friend class SocketWriter;

    template <class T>
    const T* FindAs(std::string_view name) const;

    std::vector<SocketEntry> _entries;
};

// The place of each type in this list is its number on the wire.
using SocketVariant =
    std::variant<std::monostate, bool, int8_t, int16_t, int32_t, int64_t, float, double, std::string, std::vector<bool>,
                 Bytes, std::vector<int16_t>, std::vector<int32_t>, std::vector<int64_t>, std::vector<float>,
                 std::vector<double>, std::vector<std::string>, std::vector<SocketValue>, SocketObject>;

struct SocketValue : SocketVariant {
    using SocketVariant::SocketVariant;
};

struct SocketEntry {
    std::string name;
    SocketValue value;
};

}  // namespace protocol
