#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <chrono>
#include <functional>
#include <optional>
#include <string>

namespace server {

// The web side: answers GET requests on loopback, one for each connection.
class Web {
public:
    // From "/path" and what follows the "?" to the body; nullopt: there is no such thing.
    using Pages = std::function<std::optional<std::string>(const std::string& path, const std::string& query)>;

    Web(asio::io_context& io, Pages pages, uint16_t port,
        std::chrono::milliseconds patience);  // Port 0 takes any free one.

    uint16_t Port() const { return _acceptor.local_endpoint().port(); }

private:
    void Accept();

    asio::ip::tcp::acceptor _acceptor;
    Pages _pages;
    std::chrono::milliseconds _patience;
};

}  // namespace server
