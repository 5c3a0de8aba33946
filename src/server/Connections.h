#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>

namespace server {

class Game;

// The socket side: takes clients on loopback and brings their messages to the game.
// A packet that makes no sense, a client that says nothing or reads nothing: the line is closed with a message in the
// log.
class Connections {
public:
    Connections(asio::io_context& io, Game& game, uint16_t port);  // Port 0 takes any free one.

    uint16_t Port() const { return _acceptor.local_endpoint().port(); }

private:
    void Accept();

    asio::ip::tcp::acceptor _acceptor;
    Game& _game;
};

}  // namespace server
