#pragma once

#include "protocol/socket/SocketObject.h"

#include <cstddef>

// Packets of the game server's socket, written and read by the client and by the local server alike.
namespace protocol {

enum class SocketAction : int32_t {
    Handshake = 0,
    Login = 1,
    Logout = 2,
    Ping = 29,
    Disconnection = 1005,
    Extension = 1 << 16 | 13,  // A command of the game, or its answer.
};

// Others than the known actions may come: log and skip them.
struct SocketMessage {
    SocketAction action;
    SocketObject parameters;
};

// The server's handshake gives them.
struct PacketLimits {
    size_t compressAbove = SIZE_MAX;
    size_t largest = 4 << 20;  // Of a packet as it travels.
};

// Throws std::length_error when the message is too large to send.
std::string WritePacket(const SocketMessage& message, const PacketLimits& limits);

// Puts messages together from the bytes as they arrive.
class PacketReader {
public:
    explicit PacketReader(size_t largest = PacketLimits{}.largest) : _largest(largest) {}

    void Append(std::string_view received);

    // Call it until it gives nothing: then more bytes have to come.
    // Throws std::runtime_error when the bytes make no sense. Nothing after them can be read: close the connection.
    std::optional<SocketMessage> Next();

private:
    std::string _received;
    size_t _used = 0;  // Bytes of messages that were given out.
    size_t _largest;
};

}  // namespace protocol
