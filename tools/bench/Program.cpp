#include "base/Files.h"
#include "base/Text.h"
#include "bench/Bench.h"
#include "model/Settings.h"
#include "playtest/Stage.h"

#include <unistd.h>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <thread>

namespace client::bench {

namespace {
// The game with its server, on a driver that draws as into a window; its output starts with the game's process id.
class Launch {
public:
    Launch(const std::filesystem::path& folder, const std::string& options) {
        setenv("BENCH_PROGRAMS", std::filesystem::read_symlink("/proc/self/exe").parent_path().c_str(), 1);
        setenv("BENCH_FOLDER", folder.c_str(), 1);
        const std::string command =
            R"(cd "$BENCH_FOLDER" && unset DBUS_SESSION_BUS_ADDRESS XDG_RUNTIME_DIR && SDL_VIDEODRIVER=offscreen )"
            R"(SDL_AUDIODRIVER=dummy XDG_CACHE_HOME="$PWD/cache" "$BENCH_PROGRAMS/tovik-server" --folder server -- )"
            R"(sh -c 'echo $$; exec "$BENCH_PROGRAMS/tovik" --folder . )" +
            options + "'";
        _output = popen(command.c_str(), "r");
        if (!_output || std::fscanf(_output, "%d", &process) != 1) throw std::runtime_error("the game does not start");
    }
    ~Launch() { pclose(_output); }

    double MillisecondsToMainScene() {
        double seconds = 0;
        if (std::fscanf(_output, " main scene after %lf", &seconds) != 1) throw std::runtime_error("no main scene");
        return seconds * 1000;
    }
    double ProcessorSeconds() const {
        std::ifstream stat(Format("/proc/{0}/stat", process));
        std::string skipped;
        for (int field = 1; field < 14; ++field) stat >> skipped;
        double user = 0, system = 0;
        stat >> user >> system;
        return (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
    }

    int process = 0;

private:
    FILE* _output;
};
}  // namespace

void MeasureProgram(Figures& figures) {
    const TemporaryFolder folder;
    {
        playtest::Stage stage({.start = Now() - 60'000});
        Game::Settings().SetQualityPreset("");  // It was chosen without a renderer.
        copy(stage.game.Folder(), folder.Path(), std::filesystem::copy_options::recursive);
    }
    const auto start = [&folder] { return Launch(folder.Path(), "--screenshot start.png").MillisecondsToMainScene(); };
    figures.push_back({"start to the main screen, the very first time", start(), 2000, "ms"});
    figures.push_back({"start to the main screen", Quantile({start(), start(), start()}, .5), 1000, "ms"});

    constexpr int SECONDS = 5;
    const Launch game(folder.Path(), "");
    std::this_thread::sleep_for(std::chrono::seconds(SECONDS));
    const double before = game.ProcessorSeconds();
    std::this_thread::sleep_for(std::chrono::seconds(SECONDS));
    figures.push_back(
        {"the main screen at rest, of one core", (game.ProcessorSeconds() - before) / SECONDS * 100, 20, "%"});
    figures.push_back({"own memory in the main screen", OwnMegabytes(ToText(game.process)), 90, "MB"});
    kill(game.process, SIGTERM);
}

}  // namespace client::bench
