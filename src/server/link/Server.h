#pragma once

#include "server/Game.h"
#include "server/link/Door.h"

#include <asio/steady_timer.hpp>

namespace server {

struct ServerOptions {
    std::filesystem::path folder;                           // Where the clubs are kept.
    std::filesystem::path bundles = {};                     // What the web side delivers below "/assets/".
    int webListener = Listen(0), gameListener = Listen(0);  // The server takes them over.
    bool control = false;  // Tests may set the clock forward and play faults through the web side.
    bool testers = false;  // Whoever logs in gets the developer console.
    bool tutorial = true;  // For new clubs.
    std::function<tables::TableSource(const std::string& group)> groupTables = {};
    std::chrono::milliseconds patience{15'000};  // With a client that has not logged in yet.
    std::function<void()> onSecond = [] {};      // Also while a save waits for the disk.
};

// The whole game server: both sides over one game, on loopback only, in the thread that calls Run().
class Server {
public:
    Server(const ServerOptions& options, const tables::Parameters& tables);

    uint16_t WebPort() const { return _web.Port(); }
    asio::io_context& Io() { return _io; }
    void PlayFault(const std::string& fault) { _game.faults.Set(fault); }
    void Run() { _io.run(); }
    void Stop() { _io.stop(); }  // From any thread.

private:
    std::optional<std::string> Page(const std::string& path, const std::string& query, const std::string& form);
    std::optional<std::string> Control(const std::string& order, const std::string& value);
    void WaitSecond();

    ServerOptions _options;
    asio::io_context _io{1};
    Game _game;
    Door _connections, _web;
    asio::steady_timer _second;
};

}  // namespace server
