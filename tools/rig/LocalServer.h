#pragma once

#include "platform/net/Socket.h"
#include "server/Game.h"

#include <limits>
#include <memory>
#include <vector>

namespace client {

// The game server behind sockets that never leave the program. It reads what was sent only when it is told to work.
class LocalServer {
public:
    LocalServer(std::filesystem::path folder, const tables::TableSource& tables);
    ~LocalServer();

    std::unique_ptr<Socket> Connect();
    // Reads what was sent. What takes `delay` to come is read in the first call that is so much later.
    void Work(double now = std::numeric_limits<double>::infinity(), double delay = 0);
    bool IsQuiet() const;  // No bytes are on their way, in either direction.
    void Restart();

    server::Game& Game() { return *_game; }
    server::Session& Player() const;  // Who is logged in with a club; throws when nobody is.
    const tables::Parameters& Tables() const { return _tables; }

private:
    class Line;

    std::filesystem::path _folder;
    tables::Parameters _tables;
    std::unique_ptr<server::Game> _game;
    std::vector<std::unique_ptr<Line>> _lines;
};

}  // namespace client
