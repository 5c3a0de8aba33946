#include "app/connection/ServerClient.h"

#include "base/Log.h"
#include "platform/net/Socket.h"
#include "platform/time/Clock.h"

#include <algorithm>
#include <stdexcept>

namespace client {

using protocol::SocketAction;
using protocol::SocketObject;
using Kind = ServerClientEvent::Kind;

namespace {
constexpr double ANSWER_SECONDS = 10;
constexpr int32_t NO_ROOM = -1;

std::optional<std::string> RefusalIn(const SocketObject& answer) {
    if (!answer.Find("ec")) return std::nullopt;
    const std::vector<std::string>* texts = answer.Texts("ep");
    return texts && !texts->empty() ? texts->front() : "refused";
}
}  // namespace

ServerClient::ServerClient(std::unique_ptr<Socket> socket, const Clock& clock)
    : _socket(std::move(socket)), _clock(clock), _deadline(clock.RealNow() + ANSWER_SECONDS) {
    Send(SocketAction::Handshake, SocketObject().Set("api", std::string("1.7.8")).Set("cl", std::string("Tovik")));
}

ServerClient::~ServerClient() = default;

void ServerClient::Login(const std::string& zone, SocketObject parameters) {
    SocketObject login;
    login.Set("zn", zone).Set("un", std::string()).Set("pw", std::string()).Set("p", std::move(parameters));
    Send(SocketAction::Login, std::move(login));
    _deadline = _clock.RealNow() + ANSWER_SECONDS;
}

void ServerClient::Request(const std::string& command, SocketObject parameters) {
    SocketObject request;
    request.Set("c", command).Set("r", NO_ROOM).Set("p", std::move(parameters));
    Send(SocketAction::Extension, std::move(request));
}

void ServerClient::Send(SocketAction action, SocketObject parameters) {
    if (_socket) _socket->Send(WritePacket({action, std::move(parameters)}, _limits));
}

void ServerClient::Receive() {
    if (!_socket) return;
    Socket::News news = _socket->Receive();
    _reader.Append(news.bytes);
    _socketsEnd = std::move(news.end);
}

std::optional<ServerClientEvent> ServerClient::NextEvent() {
    if (!_socket) return std::nullopt;
    try {
        while (const auto message = _reader.Next())
            if (auto event = Take(*message)) return event;
    } catch (const std::runtime_error& error) { return End(error.what()); }
    if (_socketsEnd) return End(*_socketsEnd);
    if (!_deadline || _clock.RealNow() < *_deadline) return std::nullopt;
    return End("no answer in time");
}

std::optional<ServerClientEvent> ServerClient::Take(const protocol::SocketMessage& message) {
    const SocketObject& told = message.parameters;
    switch (message.action) {
        case SocketAction::Handshake:
            if (IsConnected()) return End("a second handshake");
            return TakeHandshake(told);
        case SocketAction::Login:
            _deadline.reset();
            if (auto refusal = RefusalIn(told)) return ServerClientEvent{Kind::LOGIN_FAILED, std::move(*refusal)};
            return ServerClientEvent{Kind::LOGGED_IN};
        case SocketAction::Extension: {
            const std::string* command = told.Text("c");
            const SocketObject* parameters = told.Object("p");
            if (!command) return End("a response without a name");
            return ServerClientEvent{Kind::RESPONSE, *command, parameters ? *parameters : SocketObject()};
        }
        case SocketAction::Logout:
        case SocketAction::Disconnection:
            return End("the server has ended the session");
        case SocketAction::Ping:
            return std::nullopt;
    }
    Log(LogLevel::Warning, "unknown action " + std::to_string(static_cast<int>(message.action)));
    return std::nullopt;
}

ServerClientEvent ServerClient::TakeHandshake(const SocketObject& answer) {
    const std::string* token = answer.Text("tk");
    if (!token || token->empty()) return End(RefusalIn(answer).value_or("no session token"));
    _sessionToken = *token;
    _deadline.reset();
    if (const int64_t above = answer.Number("ct").value_or(0); above > 0) _limits.compressAbove = above;
    if (const int64_t largest = answer.Number("ms").value_or(0); largest > 0)
        _limits.largest = std::min<size_t>(largest, _limits.largest);
    return {Kind::CONNECTED};
}

ServerClientEvent ServerClient::End(std::string reason) {
    const Kind kind = IsConnected() ? Kind::CONNECTION_LOST : Kind::CONNECTION_FAILED;
    _socket.reset();
    _sessionToken.clear();
    return {kind, std::move(reason)};
}

}  // namespace client
