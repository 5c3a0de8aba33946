#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <chrono>
#include <memory>
#include <vector>

namespace server {

class Game;

// The socket side: takes clients on loopback and brings their messages to the game.
// A packet that makes no sense, a client that says nothing or reads nothing, one more than there is room for: the line
// is closed with a message in the log.
class Connections {
public:
    Connections(asio::io_context& io, Game& game, std::chrono::milliseconds patience);  // On any free port.

    uint16_t Port() const { return _acceptor.local_endpoint().port(); }

private:
    void Accept();

    asio::ip::tcp::acceptor _acceptor;
    Game& _game;
    std::chrono::milliseconds _patience;
    std::vector<std::weak_ptr<void>> _open;
};

}  // namespace server
