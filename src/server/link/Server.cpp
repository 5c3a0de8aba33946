#include "server/link/Server.h"

#include "base/Files.h"

namespace server {

namespace {
constexpr std::string_view assets = "/assets/";

// Each step of the path must be a plain name, so that nobody reads outside the folder.
std::optional<std::string> FileBelow(std::filesystem::path path, std::string_view names) {
    while (!names.empty()) {
        const auto name = names.substr(0, names.find('/'));
        if (!IsPlainFileName(name)) return std::nullopt;
        path /= name;
        names.remove_prefix(std::min(names.size(), name.size() + 1));
    }
    return ReadFileIfThere(path);
}
}  // namespace

Server::Server(const ServerOptions& options, const tables::Parameters& tables)
    : _options(options), _game(options.folder, tables), _connections(_io, _game, options.patience),
      _web(
          _io, [this](const std::string& path, const std::string& query) { return Page(path, query); }, options.port,
          options.patience),
      _second(_io) {
    WaitSecond();
}

void Server::WaitSecond() {
    _second.expires_after(std::chrono::seconds(1));
    _second.async_wait([this](std::error_code error) {
        if (error) return;
        _game.PassTime();
        WaitSecond();
    });
}

std::optional<std::string> Server::Page(const std::string& path, const std::string& query) {
    const std::string address = "http://127.0.0.1:" + std::to_string(WebPort());
    if (path == "/config")
        return R"({"SFSBalancers":[{"PlatformName":"VK","DefaultBalancers":{"Balancers":[{"Url":")" + address +
               R"(/balancer"}],"NewsUrl":""},"ApprovalBalancers":{"Balancers":[],"NewsUrl":"","Version":0}}]})";
    if (path == "/balancer")
        return R"({"Balancers":[{"Address":"127.0.0.1","Port":)" + std::to_string(_connections.Port()) +
               R"(,"Load":0.1}]})";
    if (path.starts_with(assets)) return FileBelow(_options.bundles, std::string_view(path).substr(assets.size()));
    if (_options.control && path.starts_with("/control/")) return Control(path.substr(9), query);
    return std::nullopt;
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
