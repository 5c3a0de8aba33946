#pragma once

#include "base/Namespaces.h"
#include "protocol/socket/Packet.h"

#include <memory>

namespace platform {
class Clock;
class Socket;
}  // namespace platform

namespace client {

struct ServerClientEvent {
    enum class Kind { CONNECTED, CONNECTION_FAILED, CONNECTION_LOST, LOGGED_IN, LOGIN_FAILED, RESPONSE };
    Kind kind;
    std::string text = {};  // Why it failed; of a response, the command.
    protocol::SocketObject parameters = {};
};

// Speaks the game server's socket protocol: handshake, log-in to a zone, requests by name. Nothing happens between two
// calls of NextEvent. A server that doesn't answer the handshake or the log-in in time, or sends what makes no sense,
// counts as gone.
class ServerClient {
public:
    ServerClient(std::unique_ptr<Socket> socket, const Clock& clock);  // Begins the handshake.
    ~ServerClient();

    bool IsConnected() const { return _socket && !_sessionToken.empty(); }
    const std::string& SessionToken() const { return _sessionToken; }

    void Login(const std::string& zone, protocol::SocketObject parameters);
    void Request(const std::string& command, protocol::SocketObject parameters);

    void Receive();  // Takes what has come from the socket.
    std::optional<ServerClientEvent> NextEvent();

private:
    void Send(protocol::SocketAction action, protocol::SocketObject parameters);
    std::optional<ServerClientEvent> Take(const protocol::SocketMessage& message);
    ServerClientEvent TakeHandshake(const protocol::SocketObject& answer);
    ServerClientEvent End(std::string reason);

    std::unique_ptr<Socket> _socket;
    const Clock& _clock;
    protocol::PacketReader _reader;
    protocol::PacketLimits _limits;
    std::optional<std::string> _socketsEnd;
    std::string _sessionToken;
    std::optional<double> _deadline;  // While handshake or log-in wait for their answer.
};

}  // namespace client
