/*
 * Accepts clients and runs each connection as a chain of asynchronous reads and writes. Bytes are
 * gathered into packets, each packet becomes a message, and the message is answered here or passed
 * to the game, whose replies come back through Send. A handshake has to come before the log-in.
 * Outgoing packets wait in a queue that is written one at a time, and a timer that restarts with
 * each read cuts off silent clients.
 */
#include "server/Connections.h"

#include "base/Hash.h"
#include "base/Log.h"
#include "protocol/socket/Packet.h"
#include "server/Game.h"

#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <deque>

namespace server {

using asio::ip::tcp;
using protocol::SocketAction;
using protocol::SocketMessage;
using protocol::SocketObject;

namespace {
constexpr auto patienceBeforeLogin = std::chrono::seconds(15);
constexpr auto patience = std::chrono::seconds(60);  // Clients ping every ten.
constexpr protocol::PacketLimits limits{.compressAbove = 4096};
// 16 MiB of packets that wait for one client.
constexpr size_t mostUnread = 16 << 20;

// Pending reads and writes hold a shared pointer to the connection and so keep it alive; the timer
// holds only a weak one.
class Connection : public Session, public std::enable_shared_from_this<Connection> {
public:
    Connection(tcp::socket socket, Game& game)
        : _socket(std::move(socket)), _timer(_socket.get_executor()), _game(game) {}

    // One read at a time, since all of them use the same buffer. The next begins after the bytes
    // of the last are dealt with.
    void Read() {
        Wait();
        _socket.async_read_some(asio::buffer(_bytes), [self = shared_from_this()](std::error_code error, size_t count) {
            if (error) return self->End();
            self->Receive({self->_bytes.data(), count});
            if (self->_socket.is_open()) self->Read();
        });
    }

    void Send(Reply reply) override {
        SocketObject parameters;
        parameters.Set("c", std::move(reply.command)).Set("p", std::move(reply.parameters));
        Write({SocketAction::Extension, std::move(parameters)});
    }
    // Lets the queued packets go out first: WriteNext cuts the line after the last one. Messages
    // that still arrive behind the current one are not taken.
    void Close() override {
        _closing = true;
        if (_unsent.empty()) Cut();
    }
    // Closing the socket makes pending reads and writes finish with an error. Errors of the
    // closing itself are ignored, so a second call does no harm.
    void Cut() override {
        std::error_code ignored;
        _socket.close(ignored);
    }

private:
    // The bytes may hold a part of a packet or several packets; the reader keeps the rest for next
    // time. An exception from the reader or from handling a message ends this connection only.
    void Receive(std::string_view bytes) {
        try {
            _reader.Append(bytes);
            while (const auto message = _reader.Next()) {
                Take(*message);
                if (_closing || !_socket.is_open()) return;
            }
        } catch (const std::exception& error) {
            Log(LogLevel::Warning, std::string("closed a connection: ") + error.what());
            Cut();
        }
    }

    void Take(const SocketMessage& message) {
        const SocketObject& asked = message.parameters;
        switch (message.action) {
            case SocketAction::Handshake: {
                // Login takes an empty token to mean that no handshake was made.
                token = ToHex(SecretBytes(16));
                SocketObject answer;
                answer.Set("tk", token).Set("ct", static_cast<int32_t>(limits.compressAbove));
                answer.Set("ms", static_cast<int32_t>(limits.largest));
                return Write({message.action, std::move(answer)});
            }
            case SocketAction::Login:
                return Login(asked);
            case SocketAction::Logout:
                return Close();
            case SocketAction::Ping:
                return Write({message.action, {}});
            case SocketAction::Extension: {
                const std::string* command = asked.Text("c");
                const SocketObject* parameters = asked.Object("p");
                if (!command) throw std::runtime_error("a request without a name");
                // Thrown to Receive, which closes the line. Missing parameters, in contrast, count
                // as empty ones.
                return _game.Answer(*this, *command, parameters ? *parameters : SocketObject());
            }
            default:
                Log(LogLevel::Warning, "unknown action " + std::to_string(static_cast<int>(message.action)));
        }
    }

    void Login(const SocketObject& asked) {
        if (token.empty() || loggedIn) throw std::runtime_error("a log-in out of turn");
        const SocketObject* parameters = asked.Object("p");
        const auto refusal = _game.Login(*this, parameters ? *parameters : SocketObject());
        SocketObject answer;
        if (refusal) {
            answer.Set("ec", int16_t{28}).Set("ep", std::vector<std::string>{*refusal});
            Write({SocketAction::Login, std::move(answer)});
            // The refusal is already in the queue, so the client gets it before the line is cut.
            return Close();
        }
        const std::string* zone = asked.Text("zn");
        answer.Set("id", int32_t{1}).Set("zn", zone ? *zone : std::string()).Set("un", std::string());
        answer.Set("rs", int16_t{0}).Set("pi", int16_t{0}).Set("rl", std::vector<protocol::SocketValue>());
        answer.Set("p", SocketObject());
        Write({SocketAction::Login, std::move(answer)});
        // Only after the answer is queued, so that whatever the game sends as a welcome follows
        // it.
        _game.Welcome(*this);
    }

    void Write(const SocketMessage& message) {
        if (!_socket.is_open()) return;
        _unsent.push_back(WritePacket(message, limits));
        _unsentBytes += _unsent.back().size();
        // The packet being written counts too, until it is out.
        if (_unsentBytes > mostUnread) {
            Log(LogLevel::Warning, "closed a connection: the client reads nothing");
            return Cut();
        }
        // With more than one in the queue a write is under way, and its handler goes on to the
        // next. Two writes at once could mix their bytes. The packet stays at the front until it
        // is written, because asio only refers to its bytes.
        if (_unsent.size() == 1) WriteNext();
    }
    void WriteNext() {
        asio::async_write(_socket, asio::buffer(_unsent.front()),
                          [self = shared_from_this()](std::error_code error, size_t) {
                              if (error) return;  // Reading ends too, and says so.
                              self->_unsentBytes -= self->_unsent.front().size();
                              self->_unsent.pop_front();
                              if (!self->_unsent.empty()) return self->WriteNext();
                              if (self->_closing) self->Cut();
                          });
    }

    void Wait() {
        // Setting a new time cancels the wait before it, whose handler then gets an error and does
        // nothing. Only reads come here, so sending to a client does not prolong its time.
        _timer.expires_after(loggedIn ? patience : patienceBeforeLogin);
        _timer.async_wait([weak = weak_from_this()](std::error_code error) {
            const auto self = weak.lock();
            if (error || !self) return;
            Log(LogLevel::Warning, "closed a connection: the client says nothing");
            self->Cut();
        });
    }
    // A pending read that Cut breaks off arrives here as well, and the game is told.
    void End() {
        _timer.cancel();
        Cut();
        _game.Leave(*this);
    }

    tcp::socket _socket;
    asio::steady_timer _timer;
    Game& _game;
    protocol::PacketReader _reader{limits.largest};
    std::array<char, 16384> _bytes;
    std::deque<std::string> _unsent;
    size_t _unsentBytes = 0;
    bool _closing = false;
};
}  // namespace

Connections::Connections(asio::io_context& io, Game& game, uint16_t port)
    : _acceptor(io, {asio::ip::address_v4::loopback(), port}), _game(game) {
    Accept();
}

void Connections::Accept() {
    _acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
        if (!error) std::make_shared<Connection>(std::move(socket), _game)->Read();
        // A client that fails to connect does not stop the accepting. The aborted case comes when
        // the acceptor is closed or destroyed; this object may be gone by then and must not be
        // touched.
        if (error != asio::error::operation_aborted) Accept();
    });
}

}  // namespace server
