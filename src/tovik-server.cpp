#include "base/Content.h"
#include "base/Log.h"
#include "base/UserFolder.h"
#include "server/link/Keeper.h"
#include "server/link/Server.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <asio/signal_set.hpp>
#include <cstring>
#include <iostream>

// Starts the local game server, and the game with it when one is named:
// both end together, see server/link/Keeper.h.

namespace {
constexpr auto usage = R"(tovik-server [options] [-- program arguments...]
  --folder FOLDER   where the clubs are kept
  --port PORT       of the web side; any free one without it
  --bundles FOLDER  what is delivered to clients
  --tester          whoever logs in gets the developer console
  --no-tutorial     new clubs are past the tutorial
  --control         lets tests set the clock and play faults
  --fault NAME=...  plays a fault, see src/server/link/Faults.h
  --verbose         tells why requests are refused
)";

struct Options {
    server::ServerOptions server{
        .folder = base::UserFolder() / "server",
        .bundles = base::ContentPath("bundles"),
        .groupTables = std::bind_front(tables::TablesIn, base::ContentPath("tables")),
    };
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
            close(std::exchange(options.server.webListener, server::Listen(static_cast<uint16_t>(std::stoi(value())))));
        else if (option == "--bundles")
            options.server.bundles = value();
        else if (option == "--no-tutorial")
            options.server.tutorial = false;
        else if (option == "--tester")
            options.server.testers = true;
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

// Why there is no server, for the terminal and for the player.
struct Obstacle {
    std::string text, textKey, detail;
};

// Until this process ends. Two servers would overwrite each other's clubs.
std::optional<Obstacle> TakeFolder(const std::filesystem::path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const int lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (lock < 0) {
        const std::string why = folder.string() + ": " + (error ? error.message() : std::strerror(errno));
        return Obstacle{why, "cannot_save", why};
    }
    if (flock(lock, LOCK_EX | LOCK_NB) == 0) return std::nullopt;
    return Obstacle{"the game is running already with the clubs in " + folder.string(), "running_already", folder};
}

int Serve(const Options& options) {
    const tables::Parameters tables(tables::TablesIn(base::ContentPath("tables")));
    server::Server server(options.server, tables);
    for (const std::string& fault : options.faults) server.PlayFault(fault);
    asio::signal_set signals(server.Io(), SIGINT, SIGTERM, SIGHUP);
    signals.async_wait([&](std::error_code, int) { server.Stop(); });
    if (!options.game) std::cout << "127.0.0.1:" << server.WebPort() << std::endl;  // For whoever started it.
    server.Run();
    return 0;
}
}  // namespace

int main(int, char** arguments) try {
    const Options options = ReadOptions(arguments + 1);
    base::SetLogSink([least = options.isVerbose ? base::LogLevel::Debug : base::LogLevel::Warning](
                         base::LogLevel level, std::string_view text) {
        if (level >= least) std::cerr << "tovik-server: " << text << '\n';
    });
    const std::optional<Obstacle> obstacle = TakeFolder(options.server.folder);
    if (obstacle) base::Log(base::LogLevel::Error, obstacle->text);
    if (!options.game) return obstacle ? 1 : Serve(options);

    server::Keeper keeper(options.game, {options.server.webListener, options.server.gameListener});
    return obstacle ? keeper.GiveUp(obstacle->textKey, obstacle->detail)
                    : keeper.KeepServing([&] { return Serve(options); });
} catch (const std::exception& error) {
    std::cerr << "tovik-server: " << error.what() << '\n';
    return 1;
}
