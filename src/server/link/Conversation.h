#pragma once

#include "protocol/socket/Packet.h"
#include "server/Game.h"

namespace server {

// The socket protocol with one client, from bytes to bytes: handshake, log-in, requests. Whoever derives from it
// carries the bytes. What makes no sense cuts the line, with a message in the log.
class Conversation : public Session {
public:
    explicit Conversation(Game& game) : _game(game) {}

    void Receive(std::string_view bytes);
    void Send(Reply reply) override;

protected:
    virtual void Write(std::string packet) = 0;
    virtual bool IsListening() const = 0;  // Not after Close and Cut.

    Game& _game;

private:
    void Take(const protocol::SocketMessage& message);
    void Handshake();
    void Login(const protocol::SocketObject& asked);
    void Tell(protocol::SocketAction action, protocol::SocketObject parameters);

    static constexpr protocol::PacketLimits LIMITS{.compressAbove = 4096};
    protocol::PacketReader _reader{LIMITS.largest};
};

}  // namespace server
