#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <functional>
#include <memory>
#include <vector>

namespace server {

// A socket that listens on loopback; port 0 takes any free one. Throws std::runtime_error. While any process holds it,
// nobody else gets its port.
int Listen(uint16_t port);
uint16_t PortOf(int listener);

// Lets clients in: only processes of the user who runs the server, and only so many at once.
class Door {
public:
    // Returns what lives as long as the connection.
    using Welcome = std::function<std::shared_ptr<void>(asio::ip::tcp::socket)>;

    Door(asio::io_context& io, int listener, Welcome welcome);  // Takes the socket over.

    uint16_t Port() const { return _acceptor.local_endpoint().port(); }

private:
    void Accept();

    asio::ip::tcp::acceptor _acceptor;
    Welcome _welcome;
    std::vector<std::weak_ptr<void>> _open;
};

}  // namespace server
