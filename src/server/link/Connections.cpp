/*
 * Carries bytes between a TCP socket and the Conversation it derives from, by asio callbacks. A
 * pending read or write owns the connection, so it lives until both have stopped. Whatever closes
 * the socket makes reading stop, and that is where the connection leaves the game.
 */
#include "server/link/Connections.h"

#include "base/Log.h"
#include "server/link/Conversation.h"

#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <deque>

namespace server {

using asio::ip::tcp;

namespace {
constexpr int patienceAfterLogin = 4;  // Times as much: clients ping every ten seconds.
// 16 MiB of packets, with the one being written.
constexpr size_t mostUnread = 16 << 20;

// Start is apart from the constructor because shared_from_this works only once a shared_ptr owns
// the object.
class Connection : public Conversation, public std::enable_shared_from_this<Connection> {
public:
    Connection(tcp::socket socket, Game& game, std::chrono::milliseconds patience)
        : Conversation(game), _socket(std::move(socket)), _timer(_socket.get_executor()), _patience(patience) {
        std::error_code ignored;
        _socket.set_option(tcp::no_delay(true), ignored);  // An answer and its pushes leave at once.
    }

    void Start() {
        Wait();
        Read();
    }

    void Read() {
        if (loggedIn) Wait();  // Before the log-in, a byte now and then buys no more time.
        // One read at a time uses _bytes, and self keeps that buffer alive until the callback.
        _socket.async_read_some(asio::buffer(_bytes), [self = shared_from_this()](std::error_code error, size_t count) {
            if (error) return self->End();
            self->Receive({self->_bytes.data(), count});
            self->_socket.is_open() ? self->Read() : self->End();
        });
    }

    // Packets already queued still go out: WriteNext cuts the line after the last one.
    void Close() override {
        _closing = true;
        if (_unsent.empty()) Cut();
    }
    void Cut() override {
        std::error_code ignored;
        _socket.close(ignored);
    }

private:
    bool IsListening() const override { return _socket.is_open() && !_closing; }

    void Write(std::string packet) override {
        if (!_socket.is_open()) return;
        _unsent.push_back(std::move(packet));
        _unsentBytes += _unsent.back().size();
        if (_unsentBytes > mostUnread) {
            Log(LogLevel::Warning, "closed a connection: the client reads nothing");
            return Cut();
        }
        // With more than one in the queue a write is under way, and its callback sends the next.
        // Two at once could mix their bytes.
        if (_unsent.size() == 1) WriteNext();
    }
    void WriteNext() {
        // The buffer points into the front string, which therefore stays queued until it is
        // written; adding at the back does not move it.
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
        // Setting a new time cancels the former wait, whose callback then returns on its error. A
        // patience of 5 seconds becomes 20 after the log-in.
        _timer.expires_after(loggedIn ? _patience * patienceAfterLogin : _patience);
        // A weak pointer, or the timer would keep a finished connection alive.
        _timer.async_wait([weak = weak_from_this()](std::error_code error) {
            const auto self = weak.lock();
            if (error || !self) return;
            Log(LogLevel::Warning, "closed a connection: the client says nothing");
            self->Cut();
        });
    }
    void End() {
        _timer.cancel();
        Cut();
        _game.Leave(*this);
    }

    tcp::socket _socket;
    asio::steady_timer _timer;
    std::chrono::milliseconds _patience;
    std::array<char, 16384> _bytes;
    std::deque<std::string> _unsent;
    size_t _unsentBytes = 0;
    bool _closing = false;
};
}  // namespace

Door::Welcome GameConnections(Game& game, std::chrono::milliseconds patience) {
    // The game is held by reference and must outlive the connections.
    return [&game, patience](tcp::socket socket) {
        const auto connection = std::make_shared<Connection>(std::move(socket), game, patience);
        connection->Start();
        return connection;
    };
}

}  // namespace server
