#include "base/Content.h"
#include "base/Log.h"
#include "base/UserFolder.h"
#include "server/link/FolderLock.h"
#include "server/link/Keeper.h"
#include "server/link/Server.h"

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

std::optional<Obstacle> TakeFolder(const std::filesystem::path& folder, std::vector<int>& held) try {
    std::filesystem::create_directories(folder);
    const std::optional<int> mark = server::LockFolder(folder);
    if (!mark)
        return Obstacle{"the game is running already with the clubs in " + folder.string(), "running_already", folder};
    held.push_back(*mark);
    return std::nullopt;
} catch (const std::system_error& error) {
    const std::string why = folder.string() + ": " + error.code().message();
    return Obstacle{why, "cannot_save", why};
}

int Serve(const Options& options) {
    if (!server::LockForServing(options.server.folder)) return 1;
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
    Options options = ReadOptions(arguments + 1);
    base::SetLogSink([least = options.isVerbose ? base::LogLevel::Debug : base::LogLevel::Warning](
                         base::LogLevel level, std::string_view text) {
        if (level >= least) std::cerr << "tovik-server: " << text << '\n';
    });
    std::vector<int> held{options.server.webListener, options.server.gameListener};
    const std::optional<Obstacle> obstacle = TakeFolder(options.server.folder, held);
    if (obstacle) base::Log(base::LogLevel::Error, obstacle->text);
    if (!options.game) {
        if (obstacle) return 1;
        server::MarkGame(held.back());  // This process is what the player has started.
        return Serve(options);
    }

    server::Keeper keeper(options.game, held);
    if (obstacle) return keeper.GiveUp(obstacle->textKey, obstacle->detail);
    server::MarkGame(held.back());
    close(held.back());  // So that the mark ends with the game.
    options.server.onSecond = server::Keeper::SignOfLife;
    return keeper.KeepServing([&] { return Serve(options); });
} catch (const std::exception& error) {
    std::cerr << "tovik-server: " << error.what() << '\n';
    return 1;
}
