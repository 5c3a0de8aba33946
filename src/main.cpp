/*
 * Starts the client from the command line, with a window or, for a screenshot, without one. The
 * options are read first, then the program, its world and the display are built, and the
 * application runs until it quits. A screenshot run adds a task that watches the start-up, quits
 * the application by itself and sets the exit code.
 */
#include "app/InternalSettings.h"
#include "app/ReinitHandler.h"
#include "app/services/TovikLogger.h"
#include "app/text/Localization.h"
#include "base/UserFolder.h"
#include "platform/reminders/Reminders.h"
#include "platform/scene/Application.h"
#include "platform/system/Display.h"
#include "startup/Program.h"
#include "ui/windows/WindowsManager.h"

#include <chrono>
#include <iostream>

using namespace client;

namespace {
constexpr auto USAGE = R"(tovik [options]        started by ./run, which brings the game server along
  --folder FOLDER      for the player's identity, settings and replays
  --verbose            shows the whole log, not only what led to a failure
  --accept-terms       accepts the terms of use without asking
  --screenshot FILE    without a window: starts, saves a picture of the main scene and ends;
                       where it stops before, the picture shows why, and the exit code is 1
)";

struct Options {
    std::filesystem::path folder = UserFolder(), screenshot;
    bool acceptsTerms = false;
};

Options ReadOptions(std::span<char*> arguments) {
    Options options;
    // Starts at 1, past the program's name. An option that needs a value but stands last matches
    // no branch, so "--folder" alone ends in the exception like an unknown word.
    for (size_t next = 1; next < arguments.size(); ++next) {
        const std::string option = arguments[next];
        const bool hasValue = next + 1 < arguments.size();
        if (option == "--folder" && hasValue)
            options.folder = arguments[++next];
        else if (option == "--screenshot" && hasValue)
            options.screenshot = arguments[++next];
        else if (option == "--verbose")
            TovikLogger::IsVerbose = true;
        else if (option == "--accept-terms")
            options.acceptsTerms = true;
        else
            throw std::invalid_argument("what is " + option + "?\n" + USAGE);
    }
    return options;
}

// The start-up always ends in a scene or at a window that waits for the player.
Task TakeScreenshot(Display& display, std::filesystem::path file, std::chrono::steady_clock::time_point start,
                    int& exitCode) {
    World& world = Game::World();
    const WindowsManager& windows = Game::WindowsManager();
    // Counts as a failure until the picture is saved, so an application that quits earlier also
    // returns 1.
    exitCode = 1;
    for (double waited = 0; !windows.IsMainScene() && waited < 1;) {
        // Only an unbroken second with a popup or window open counts as stopped: a frame without
        // one sets the time back to 0, so dialogs that pass quickly don't end the wait.
        waited = windows.GetPersistentPopup() || windows.HasOpenedWindow(true) ? waited + world.clock.RealDelta() : 0;
        co_await NextFrame();
    }
    display.Screenshot();  // The first picture counts.
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::cout << Format("{0} after {1:0.00} s\n", windows.IsMainScene() ? "main scene" : "stopped at a dialog",
                        time.count());
    co_await RealSeconds(.5);  // What fades in.
    world.Shared<Application>().Quit();
    display.SaveScreenshot(file);
    exitCode = windows.IsMainScene() ? 0 : 1;
}
}  // namespace

// The try spans the whole body, so wrong options and a failed start alike end in one line on the
// error stream and exit code 1.
int main(int count, char** arguments) try {
    const auto start = std::chrono::steady_clock::now();
    // Known only as the sole argument; beside others, ReadOptions rejects it.
    if (count == 2 && arguments[1] == std::string_view("--help")) {
        std::cout << USAGE;
        return 0;
    }
    // Comes before the logger is made, as --verbose sets a static of its class.
    const Options options = ReadOptions({arguments, static_cast<size_t>(count)});
    const bool hasWindow = options.screenshot.empty();
    TovikLogger logger;
    Program program(options.folder);
    World& world = program.world;
    Display display(world, {.title = "Tovik",
                            .mode = hasWindow ? Display::Mode::WINDOW : Display::Mode::OFFSCREEN,
                            .withoutGraphics = hasWindow ? Localization::Get("graphics_missing").String : "",
                            .icon = "app/crest"});

    int exitCode = 0;
    if (options.acceptsTerms) program.AcceptTermsWhenAsked();
    // The task writes to exitCode by reference, which is why that is declared out here and read
    // only after Run has returned.
    if (!hasWindow) world.tasks.Start(&display, TakeScreenshot(display, options.screenshot, start, exitCode));
    if (Game::InternalSettings().IsServerMissing) Game::Reinit->EndWith("server_missing");
    if (hasWindow) world.Shared<Reminders>().Open(options.folder);
    program.Start();
    world.Shared<Application>().Run();
    world.Shared<Reminders>().HandOver();
    return exitCode;
} catch (const std::exception& error) {
    std::cerr << "tovik: " << error.what() << '\n';
    return 1;
}
