#include "protocol/socket/Packet.h"

#include <zlib.h>
#include <algorithm>
#include <memory>
#include <stdexcept>

namespace protocol {
namespace {

enum Header : uint8_t { BINARY = 0x80, ENCRYPTED = 0x40, COMPRESSED = 0x20, TUNNELLED = 0x10, LONG_LENGTH = 0x08 };

// A few compressed bytes can unpack to gigabytes.
constexpr size_t LARGEST_UNPACKED = 8 << 20;

std::string Compress(std::string_view bytes) {
    uLongf length = compressBound(bytes.size());
    std::string packed(length, '\0');
    const auto result = compress(reinterpret_cast<Bytef*>(packed.data()), &length,
                                 reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
    if (result != Z_OK) throw std::runtime_error("a message can't be compressed");
    packed.resize(length);
    return packed;
}

std::string Decompress(std::string_view packed) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw std::runtime_error("no memory to unpack a message");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());

    std::string bytes;
    int result = Z_OK;
    while (result == Z_OK) {
        const size_t done = bytes.size();
        bytes.resize(std::min(LARGEST_UNPACKED + 1, std::max(2 * done, packed.size() * 4)));
        stream.next_out = reinterpret_cast<Bytef*>(bytes.data() + done);
        stream.avail_out = static_cast<uInt>(bytes.size() - done);
        result = inflate(&stream, Z_NO_FLUSH);
        bytes.resize(bytes.size() - stream.avail_out);
        if (bytes.size() > LARGEST_UNPACKED) throw std::runtime_error("a compressed message is too large");
    }
    if (result != Z_STREAM_END) throw std::runtime_error("a compressed message is damaged");
    return bytes;
}

SocketMessage ReadMessage(std::string_view payload) {
    const SocketObject object = SocketObject::Read(payload);
    const auto controller = object.Number("c");
    const auto action = object.Number("a");
    if (!controller || !action) throw std::runtime_error("a message doesn't say what it is");
    const SocketObject* parameters = object.Object("p");
    return {static_cast<SocketAction>(*controller << 16 | (*action & 0xFFFF)),
            parameters ? *parameters : SocketObject()};
}

}  // namespace

std::string WritePacket(const SocketMessage& message, const PacketLimits& limits) {
    const auto action = static_cast<int32_t>(message.action);
    std::string payload = SocketObject()
                              .Set("c", static_cast<int8_t>(action >> 16))
                              .Set("a", static_cast<int16_t>(action))
                              .Set("p", message.parameters)
                              .Write();
    uint8_t header = BINARY;
    const size_t unpacked = payload.size();
    if (unpacked > limits.compressAbove) {
        payload = Compress(payload);
        header |= COMPRESSED;
    }
    if (payload.size() > limits.largest || unpacked > LARGEST_UNPACKED)
        throw std::length_error("a message of " + std::to_string(unpacked) + " bytes is too large to send");

    const bool isLong = payload.size() > 0xFFFF;
    std::string packet(1, static_cast<char>(isLong ? header | LONG_LENGTH : header));
    for (int byte = isLong ? 4 : 2; byte-- > 0;) packet += static_cast<char>(payload.size() >> (8 * byte));
    return packet + payload;
}

void PacketReader::Append(std::string_view received) {
    _received.erase(0, _used);
    _used = 0;
    _received += received;
}

std::optional<SocketMessage> PacketReader::Next() {
    const std::string_view left = std::string_view(_received).substr(_used);
    if (left.empty()) return {};
    const auto header = static_cast<uint8_t>(left[0]);
    if (!(header & BINARY) || header & (ENCRYPTED | TUNNELLED))
        throw std::runtime_error("a packet begins with byte " + std::to_string(header));

    const size_t start = header & LONG_LENGTH ? 5 : 3;
    if (left.size() < start) return {};
    size_t length = 0;
    for (const char byte : left.substr(1, start - 1)) length = length << 8 | static_cast<uint8_t>(byte);
    if (length > _largest) throw std::runtime_error("a packet of " + std::to_string(length) + " bytes is too large");
    if (left.size() - start < length) return {};

    const std::string_view payload = left.substr(start, length);
    auto message = ReadMessage(header & COMPRESSED ? Decompress(payload) : payload);
    _used += start + length;
    return message;
}

}  // namespace protocol
