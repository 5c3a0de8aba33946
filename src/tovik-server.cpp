#include "base/Content.h"
#include "server/Server.h"

#include <spawn.h>
#include <sys/wait.h>
#include <asio/signal_set.hpp>
#include <cstring>
#include <iostream>

// Starts the local game server, and the game with it when one is named:
// the game finds the server through TOVIK_SERVER, and both end together.

extern char** environ;

namespace {
constexpr auto usage = R"(tovik-server [options] [-- program arguments...]
  --folder FOLDER   where the clubs are kept
  --port PORT       of the web side; any free one without it
  --bundles FOLDER  what is delivered to clients
  --control         lets tests set the clock and play faults
  --fault NAME=...  plays a fault, see server/Faults.h
)";

std::filesystem::path UsersFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "tovik";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/tovik";
}
}  // namespace

int main(int count, char** arguments) try {
    server::ServerOptions options{.folder = UsersFolder() / "server", .bundles = base::ContentPath("bundles")};
    std::vector<std::string> faults;
    int next = 1;
    for (; next < count && std::strcmp(arguments[next], "--"); ++next) {
        const std::string option = arguments[next];
        const auto value = [&]() -> std::string {
            if (++next == count) throw std::invalid_argument(option + " needs a value");
            return arguments[next];
        };
        if (option == "--folder")
            options.folder = value();
        else if (option == "--port")
            options.port = static_cast<uint16_t>(std::stoi(value()));
        else if (option == "--bundles")
            options.bundles = value();
        else if (option == "--control")
            options.control = true;
        else if (option == "--fault")
            faults.push_back(value());
        else
            throw std::invalid_argument("unknown option " + option + "\n" + usage);
    }

    const tables::Parameters tables(tables::TablesIn(base::ContentPath("tables")));
    server::Server server(options, tables);
    for (const std::string& fault : faults) server.PlayFault(fault);
    const std::string address = "127.0.0.1:" + std::to_string(server.WebPort());

    int result = 0;
    asio::signal_set signals(server.Io(), SIGINT, SIGTERM, SIGCHLD);
    pid_t game = 0;
    signals.async_wait([&](std::error_code, int signal) {
        if (signal != SIGCHLD && game) kill(game, signal);
        server.Stop();
    });
    if (next + 1 < count) {
        setenv("TOVIK_SERVER", address.c_str(), 1);
        if (const int error = posix_spawnp(&game, arguments[next + 1], nullptr, nullptr, arguments + next + 1, environ))
            throw std::runtime_error(std::string(arguments[next + 1]) + ": " + std::strerror(error));
    } else {
        std::cout << address << std::endl;  // For whoever started it.
    }
    server.Run();
    if (game) {
        int status = 0;
        waitpid(game, &status, 0);
        result = WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    }
    return result;
} catch (const std::exception& error) {
    std::cerr << "tovik-server: " << error.what() << '\n';
    return 1;
}
