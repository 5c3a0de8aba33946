#include "base/Content.h"
#include "base/Log.h"
#include "base/UserFolder.h"
#include "server/link/Server.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <asio/signal_set.hpp>
#include <cstring>
#include <iostream>
#include <thread>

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
  --verbose         tells why requests are refused
)";

struct Options {
    server::ServerOptions server{.folder = base::UserFolder() / "server", .bundles = base::ContentPath("bundles")};
    std::vector<std::string> faults;
    bool isVerbose = false;
    char** game = nullptr;  // Program and arguments.
};

Options ReadOptions(char** next) {
    Options options;
    for (; *next && std::strcmp(*next, "--"); ++next) {
        const std::string option = *next;
        const auto value = [&]() -> std::string {
            if (!*++next) throw std::invalid_argument(option + " needs a value");
            return *next;
        };
        if (option == "--folder")
            options.server.folder = value();
        else if (option == "--port")
            options.server.port = static_cast<uint16_t>(std::stoi(value()));
        else if (option == "--bundles")
            options.server.bundles = value();
        else if (option == "--control")
            options.server.control = true;
        else if (option == "--fault")
            options.faults.push_back(value());
        else if (option == "--verbose")
            options.isVerbose = true;
        else
            throw std::invalid_argument("unknown option " + option + "\n" + usage);
    }
    if (*next && next[1]) options.game = next + 1;
    return options;
}

// Until this process ends. Two servers would overwrite each other's clubs.
void TakeFolder(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    if (flock(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC), LOCK_EX | LOCK_NB) != 0)
        throw std::runtime_error("the game is running already with the clubs in " + folder.string());
}

pid_t StartGame(char** arguments, const std::string& address) {
    setenv("TOVIK_SERVER", address.c_str(), 1);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);  // The ports must end with the server.
    pid_t game = 0;
    const int error = posix_spawnp(&game, *arguments, &files, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    if (error) throw std::runtime_error(std::string(*arguments) + ": " + std::strerror(error));
    return game;
}
}  // namespace

int main(int, char** arguments) try {
    const Options options = ReadOptions(arguments + 1);
    base::SetLogSink([least = options.isVerbose ? base::LogLevel::Debug : base::LogLevel::Warning](
                         base::LogLevel level, std::string_view text) {
        if (level >= least) std::cerr << "tovik-server: " << text << '\n';
    });
    TakeFolder(options.server.folder);
    const tables::Parameters tables(tables::TablesIn(base::ContentPath("tables")));
    server::Server server(options.server, tables);
    for (const std::string& fault : options.faults) server.PlayFault(fault);
    const std::string address = "127.0.0.1:" + std::to_string(server.WebPort());

    asio::signal_set signals(server.Io(), SIGINT, SIGTERM, SIGHUP);
    const pid_t game = options.game ? StartGame(options.game, address) : 0;
    signals.async_wait([&](std::error_code, int) { game ? void(kill(game, SIGTERM)) : server.Stop(); });
    if (!game) {
        std::cout << address << std::endl;  // For whoever started it.
        server.Run();
        return 0;
    }
    int status = 0;
    std::thread watch([&] {
        while (waitpid(game, &status, 0) < 0 && errno == EINTR) {}
        server.Stop();
    });
    server.Run();
    watch.join();
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
} catch (const std::exception& error) {
    std::cerr << "tovik-server: " << error.what() << '\n';
    return 1;
}
