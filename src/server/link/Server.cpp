#include "server/link/Server.h"

#include "server/link/Connections.h"
#include "server/link/Pages.h"
#include "server/link/ReplayReports.h"
#include "server/link/Web.h"

namespace server {

Server::Server(const ServerOptions& options, const tables::Parameters& tables)
    : _options(options), _game(options.folder, tables),
      _connections(_io, options.gameListener, GameConnections(_game, options.patience)),
      _web(_io, options.webListener, WebRequests(std::bind_front(&Server::Page, this), options.patience)),
      _second(_io) {
    _game.admitsTesters = options.testers;
    _game.teachesNewClubs = options.tutorial;
    _game.groupTables = options.groupTables;
    _game.WhileSaving(options.onSecond);
    WaitSecond();
}

void Server::WaitSecond() {
    _second.expires_after(std::chrono::seconds(1));
    _second.async_wait([this](std::error_code error) {
        if (error) return;
        _game.PassTime();
        _options.onSecond();
        WaitSecond();
    });
}

std::optional<std::string> Server::Page(const std::string& path, const std::string& query, const std::string& form) {
    if (_options.control && path.starts_with("/control/")) return Control(path.substr(9), query);
    if (path == REPLAY_REPORT_PATH) return TakeReplayReport(_options.folder, form);
    return Pages{WebPort(), _connections.Port(), _options.bundles}.At(path);
}

// "/control/advance?3600" sets the clock forward by an hour, "/control/fault?error=ping" plays a fault.
std::optional<std::string> Server::Control(const std::string& order, const std::string& value) {
    if (order == "advance") {
        _game.Advance(std::stoll(value) * 1000);
        _game.PassTime();
    } else if (order == "fault") {
        _game.faults.Set(value);
    } else if (order == "no-faults") {
        _game.faults.Clear();
    } else {
        return std::nullopt;
    }
    return std::to_string(_game.Now());
}

}  // namespace server
