#include "platform/net/Socket.h"

#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/write.hpp>
#include <mutex>
#include <thread>
#include <utility>

namespace platform {

namespace {
using asio::ip::tcp;

constexpr size_t MOST_UNREAD = 16 << 20;

class TcpSocket : public Socket {
public:
    TcpSocket(const std::string& host, uint16_t port) {
        _resolver.async_resolve(host, std::to_string(port), [this](std::error_code error, const auto& addresses) {
            if (error) return End(error.message());
            asio::async_connect(_socket, addresses, [this](std::error_code error, const auto&) { Begin(error); });
        });
        _thread = std::thread([this] { _io.run(); });
    }
    // Queued behind what was sent last, so that it still leaves.
    ~TcpSocket() override {
        asio::post(_io, [this] { _io.stop(); });
        _thread.join();
    }

    void Send(std::string bytes) override {
        asio::post(_io, [this, bytes = std::move(bytes)] {
            _unsent += bytes;
            Write();
        });
    }
    News Receive() override {
        const std::lock_guard lock(_mutex);
        return {std::exchange(_news.bytes, {}), _news.end};
    }

private:
    void Begin(std::error_code error) {
        if (error) return End(error.message());
        _socket.set_option(tcp::no_delay(true), error);
        _isOpen = true;
        Read();
        Write();
    }
    void Read() {
        _socket.async_read_some(asio::buffer(_bytes), [this](std::error_code error, size_t count) {
            if (error) return End(error.message());
            if (Keep({_bytes.data(), count}) > MOST_UNREAD) return End("the server sends more than can be read");
            Read();
        });
    }
    size_t Keep(std::string_view bytes) {
        const std::lock_guard lock(_mutex);
        return (_news.bytes += bytes).size();
    }
    void Write() {
        if (!_isOpen || !_sending.empty() || _unsent.empty()) return;
        _sending.swap(_unsent);
        asio::async_write(_socket, asio::buffer(_sending), [this](std::error_code error, size_t) {
            if (error) return;  // Reading ends too, once it has taken the server's last words.
            _sending.clear();
            Write();
        });
    }
    void End(const std::string& reason) {
        std::error_code ignored;
        _socket.close(ignored);
        const std::lock_guard lock(_mutex);
        _news.end = reason;
    }

    asio::io_context _io{1};
    tcp::resolver _resolver{_io};
    tcp::socket _socket{_io};
    std::array<char, 16384> _bytes;
    std::string _unsent, _sending;
    bool _isOpen = false;

    std::mutex _mutex;  // For the news; all else belongs to the thread.
    News _news;
    std::thread _thread;
};
}  // namespace

Sockets::Sockets(World&)
    : _source([](const std::string& host, uint16_t port) { return std::make_unique<TcpSocket>(host, port); }) {}

}  // namespace platform
