#include "protocol/socket/SocketObject.h"

#include "base/Utf8.h"

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <type_traits>

namespace protocol {
namespace {

constexpr uint8_t OBJECT = 18;
constexpr uint8_t LONG_TEXT = 20;
// Some readers take the 16-bit lengths as signed.
constexpr size_t LONGEST = 0x7FFF;

// A list of nothings takes 40 times as much memory as it has bytes; no message of the game comes near these.
constexpr int MOST_VALUES = 100'000;
constexpr int DEEPEST = 32;

}  // namespace

class SocketWriter {
public:
    void WriteValue(const SocketValue& value) {
        const auto* text = std::get_if<std::string>(&value);
        const bool isLong = text && text->size() > LONGEST;
        WriteNumber(isLong ? LONG_TEXT : static_cast<uint8_t>(value.index()));
        if (isLong) return WriteBytes<uint32_t>(*text);
        std::visit([this](const auto& content) { WriteContent(content); }, static_cast<const SocketVariant&>(value));
    }

    std::string Take() { return std::move(_bytes); }

private:
    template <class T>
    void WriteContent(const T& content) {
        if constexpr (std::is_same_v<T, std::monostate>) {
        } else if constexpr (std::is_arithmetic_v<T>) {
            WriteNumber(content);
        } else if constexpr (std::is_same_v<T, std::string>) {
            WriteBytes<uint16_t>(content);
        } else if constexpr (std::is_same_v<T, Bytes>) {
            WriteBytes<uint32_t>(content.data);
        } else if constexpr (std::is_same_v<T, SocketObject>) {
            WriteCount<uint16_t>(content._entries.size());
            for (const auto& [name, value] : content._entries) {
                WriteBytes<uint16_t>(name);
                WriteValue(value);
            }
        } else if constexpr (std::is_same_v<T, std::vector<SocketValue>>) {
            WriteCount<uint16_t>(content.size());
            for (const SocketValue& value : content) WriteValue(value);
        } else {
            WriteCount<uint16_t>(content.size());
            for (const typename T::value_type& element : content) WriteContent(element);
        }
    }

    template <class T>
    void WriteNumber(T number) {
        uint64_t bits;
        if constexpr (std::is_same_v<T, float>)
            bits = std::bit_cast<uint32_t>(number);
        else if constexpr (std::is_same_v<T, double>)
            bits = std::bit_cast<uint64_t>(number);
        else
            bits = static_cast<uint64_t>(number);
        for (size_t byte = sizeof(T); byte-- > 0;) _bytes += static_cast<char>(bits >> (8 * byte));
    }

    template <class Length>
    void WriteCount(size_t count) {
        if (count > (sizeof(Length) == 2 ? LONGEST : INT32_MAX)) throw std::length_error("too much for one message");
        WriteNumber(static_cast<Length>(count));
    }

    template <class Length>
    void WriteBytes(std::string_view bytes) {
        WriteCount<Length>(bytes.size());
        _bytes += bytes;
    }

    std::string _bytes;
};

// Takes memory only for bytes that are there, whatever their lengths claim.
class SocketReader {
public:
    explicit SocketReader(std::string_view bytes) : _bytes(bytes) {}

    SocketObject ReadWhole() {
        if (ReadNumber<uint8_t>() != OBJECT) throw std::runtime_error("a message is no object");
        SocketObject object = ReadObject(0);
        if (!_bytes.empty()) throw std::runtime_error("a message is longer than its object");
        return object;
    }

private:
    SocketValue ReadValue(int depth) {
        if (++_values > MOST_VALUES) throw std::runtime_error("a message has too many values");
        const auto type = ReadNumber<uint8_t>();
        switch (type) {
            case 0:
                return {};
            case 1:
                return ReadNumber<uint8_t>() != 0;
            case 2:
                return ReadNumber<int8_t>();
            case 3:
                return ReadNumber<int16_t>();
            case 4:
                return ReadNumber<int32_t>();
            case 5:
                return ReadNumber<int64_t>();
            case 6:
                return ReadNumber<float>();
            case 7:
                return ReadNumber<double>();
            case 8:
                return ReadText<uint16_t>();
            case 9:
                return ReadNumbers<uint8_t, bool>();
            case 10:
                return Bytes{ReadBytes<uint32_t>()};
            case 11:
                return ReadNumbers<int16_t>();
            case 12:
                return ReadNumbers<int32_t>();
            case 13:
                return ReadNumbers<int64_t>();
            case 14:
                return ReadNumbers<float>();
            case 15:
                return ReadNumbers<double>();
            case 16:
                return ReadTexts();
            case 17:
                return ReadList(depth + 1);
            case OBJECT:
                return ReadObject(depth + 1);
            case LONG_TEXT:
                return ReadText<uint32_t>();
            default:
                throw std::runtime_error("a message has a value of type " + std::to_string(type));
        }
    }

    std::string_view Take(size_t length) {
        if (length > _bytes.size()) throw std::runtime_error("a message ends too early");
        const auto taken = _bytes.substr(0, length);
        _bytes.remove_prefix(length);
        return taken;
    }

    template <class T>
    T ReadNumber() {
        uint64_t bits = 0;
        for (const char byte : Take(sizeof(T))) bits = bits << 8 | static_cast<uint8_t>(byte);
        if constexpr (std::is_same_v<T, float>)
            return std::bit_cast<float>(static_cast<uint32_t>(bits));
        else if constexpr (std::is_same_v<T, double>)
            return std::bit_cast<double>(bits);
        else
            return static_cast<T>(bits);
    }

    template <class Length>
    std::string ReadBytes() {
        return std::string(Take(ReadNumber<Length>()));
    }

    template <class Length>
    std::string ReadText() {
        return base::ValidUtf8(Take(ReadNumber<Length>()));
    }

    template <class OnWire, class T = OnWire>
    std::vector<T> ReadNumbers() {
        const size_t count = ReadNumber<uint16_t>();
        if (count * sizeof(OnWire) > _bytes.size()) throw std::runtime_error("a message ends too early");
        std::vector<T> numbers(count);
        for (size_t i = 0; i < count; ++i) numbers[i] = static_cast<T>(ReadNumber<OnWire>());
        return numbers;
    }

    std::vector<std::string> ReadTexts() {
        std::vector<std::string> texts;
        for (int left = ReadNumber<uint16_t>(); left > 0; --left) texts.push_back(ReadText<uint16_t>());
        return texts;
    }

    std::vector<SocketValue> ReadList(int depth) {
        CheckDepth(depth);
        std::vector<SocketValue> list;
        for (int left = ReadNumber<uint16_t>(); left > 0; --left) list.push_back(ReadValue(depth));
        return list;
    }

    SocketObject ReadObject(int depth) {
        CheckDepth(depth);
        SocketObject object;
        for (int left = ReadNumber<uint16_t>(); left > 0; --left) {
            std::string name = ReadBytes<uint16_t>();
            object._entries.push_back({std::move(name), ReadValue(depth)});
        }
        return object;
    }

    static void CheckDepth(int depth) {
        if (depth > DEEPEST) throw std::runtime_error("a message is nested too deeply");
    }

    std::string_view _bytes;
    int _values = 0;
};

SocketObject& SocketObject::Set(std::string_view name, SocketValue value) {
    if (auto* former = const_cast<SocketValue*>(Find(name)))
        *former = std::move(value);
    else
        _entries.push_back({std::string(name), std::move(value)});
    return *this;
}

const SocketValue* SocketObject::Find(std::string_view name) const {
    const auto entry = std::ranges::find(_entries, name, &SocketEntry::name);
    return entry == _entries.end() ? nullptr : &entry->value;
}

template <class T>
const T* SocketObject::FindAs(std::string_view name) const {
    const SocketValue* value = Find(name);
    return value ? std::get_if<T>(value) : nullptr;
}

std::optional<int64_t> SocketObject::Number(std::string_view name) const {
    if (const auto* number = FindAs<int8_t>(name)) return *number;
    if (const auto* number = FindAs<int16_t>(name)) return *number;
    if (const auto* number = FindAs<int32_t>(name)) return *number;
    if (const auto* number = FindAs<int64_t>(name)) return *number;
    return {};
}

const std::string* SocketObject::Text(std::string_view name) const { return FindAs<std::string>(name); }
const std::vector<std::string>* SocketObject::Texts(std::string_view name) const {
    return FindAs<std::vector<std::string>>(name);
}
const SocketObject* SocketObject::Object(std::string_view name) const { return FindAs<SocketObject>(name); }
const std::string* SocketObject::Data(std::string_view name) const {
    const auto* bytes = FindAs<Bytes>(name);
    return bytes ? &bytes->data : nullptr;
}

std::string SocketObject::Write() const {
    SocketWriter writer;
    writer.WriteValue(*this);
    return writer.Take();
}

SocketObject SocketObject::Read(std::string_view bytes) { return SocketReader(bytes).ReadWhole(); }

}  // namespace protocol
