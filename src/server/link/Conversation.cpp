/*
 * Turns received bytes into messages and acts on them in a fixed order: handshake, log-in, then
 * requests, which go to the game. Answers and the game's own replies are packed in Tell and handed
 * to the deriving class to write. An exception on the way in ends the connection.
 */
#include "server/link/Conversation.h"

#include "base/Hash.h"
#include "base/Log.h"

namespace server {

using protocol::SocketAction;
using protocol::SocketObject;

void Conversation::Receive(std::string_view bytes) {
    if (!IsListening()) return;
    try {
        _reader.Append(bytes);
        // One read may bring several packets or a part of one; the reader keeps the rest for the
        // next call. Listening is asked again each time because a message may have closed the
        // line.
        while (IsListening()) {
            const auto message = _reader.Next();
            if (!message) return;
            Take(*message);
        }
    } catch (const std::exception& error) {
        Log(LogLevel::Warning, std::string("closed a connection: ") + error.what());
        Cut();
    }
}

void Conversation::Send(Reply reply) {
    SocketObject parameters;
    parameters.Set("c", std::move(reply.command)).Set("p", std::move(reply.parameters));
    Tell(SocketAction::Extension, std::move(parameters));
}

void Conversation::Take(const protocol::SocketMessage& message) {
    const SocketObject& asked = message.parameters;
    switch (message.action) {
        case SocketAction::Handshake:
            return Handshake();
        case SocketAction::Login:
            return Login(asked);
        case SocketAction::Logout:
            return Close();
        case SocketAction::Ping:
            return Tell(message.action, {});
        // The name is required, but missing parameters count as empty ones.
        case SocketAction::Extension: {
            const std::string* command = asked.Text("c");
            const SocketObject* parameters = asked.Object("p");
            if (!command) throw std::runtime_error("a request without a name");
            return _game.Answer(*this, *command, parameters ? *parameters : SocketObject());
        }
        default:
            Log(LogLevel::Warning, "unknown action " + std::to_string(static_cast<int>(message.action)));
    }
}

void Conversation::Handshake() {
    // A token that is set means that the handshake is done, which Login requires.
    if (!token.empty()) throw std::runtime_error("a second handshake");
    // 16 bytes make 32 hex digits.
    token = ToHex(SecretBytes(16));
    SocketObject answer;
    // The client is told the same limits that the reader and WritePacket work with here.
    answer.Set("tk", token).Set("ct", static_cast<int32_t>(LIMITS.compressAbove));
    answer.Set("ms", static_cast<int32_t>(LIMITS.largest));
    Tell(SocketAction::Handshake, std::move(answer));
}

void Conversation::Login(const SocketObject& asked) {
    if (token.empty() || loggedIn) throw std::runtime_error("a log-in out of turn");
    const SocketObject* parameters = asked.Object("p");
    const auto refusal = _game.Login(*this, parameters ? *parameters : SocketObject());
    SocketObject answer;
    if (refusal) {
        answer.Set("ec", int16_t{28}).Set("ep", std::vector<std::string>{*refusal});
        Tell(SocketAction::Login, std::move(answer));
        // Close, not Cut, so that the refusal just written still reaches the client.
        return Close();
    }
    const std::string* zone = asked.Text("zn");
    answer.Set("id", int32_t{1}).Set("zn", zone ? *zone : std::string()).Set("un", std::string());
    answer.Set("rs", int16_t{0}).Set("pi", int16_t{0}).Set("rl", std::vector<protocol::SocketValue>());
    answer.Set("p", SocketObject());
    Tell(SocketAction::Login, std::move(answer));
    // Only now, so that whatever the game sends in welcome follows the answer to the log-in.
    _game.Welcome(*this);
}

void Conversation::Tell(SocketAction action, SocketObject parameters) {
    Write(WritePacket({action, std::move(parameters)}, LIMITS));
}

}  // namespace server
