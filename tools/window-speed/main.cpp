// Prints how long windows take to open, and what a thousand opens and closes leave behind.
//   window-speed [NAME...]     windows that need no arguments; by default the general ones and those of the club
#include "app/Game.h"
#include "platform/assets/Assets.h"
#include "platform/render/Renderer.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Display.h"
#include "tables/Parameters.h"
#include "ui/text/Localization.h"
#include "ui/windows/WindowsManager.h"

#include <epoxy/gl.h>
#include <malloc.h>
#include <unistd.h>
#include <chrono>
#include <cstdio>

using namespace client;

namespace {
constexpr int ROUNDS = 1000, WARMING_ROUNDS = 20;

// Onto the screen, as the game does: a screenshot would add the time that its own megabytes take.
void Draw(World& world) {
    if (Renderer* renderer = Renderer::Of(world); renderer && renderer->DrawFrame()) glFinish();
}

// What this thread has worked: unlike the time that passes, it says something on a busy machine too.
double OwnMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double OpenAndClose(World& world, PrefabNames name) {
    const auto start = std::chrono::steady_clock::now();
    const Weak<Window> window = Game::WindowsManager().OpenWindow(name);
    world.Frame(.05);
    Draw(world);
    const double took = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    window->Close(true);
    world.Frame(1);
    return took;
}

void Measure(World& world, Display* display, PrefabNames name) {
    const double ownBefore = OwnMilliseconds();
    const double first = OpenAndClose(world, name), own = OwnMilliseconds() - ownBefore;
    for (int i = 0; i < WARMING_ROUNDS; ++i) OpenAndClose(world, name);
    const int rounds = display ? WARMING_ROUNDS : ROUNDS;
    const auto before = static_cast<long>(mallinfo2().uordblks);
    double later = 0;
    for (int i = 0; i < rounds; ++i) later += OpenAndClose(world, name);
    std::printf("  %-20s first %6.2f ms (own work %5.2f), later %5.2f ms", ToText(name).c_str(), first, own,
                later / rounds);
    if (!display) std::printf(", %ld bytes more after %d", static_cast<long>(mallinfo2().uordblks) - before, rounds);
    std::puts("");
}

void MeasureAll(const std::vector<std::string>& names, bool isDrawn) {
    World world;
    std::optional<Display> display;
    if (isDrawn) display.emplace(world, Display::Options{.size = {1280, 720}, .mode = Display::Mode::OFFSCREEN});
    Preferences preferences(std::filesystem::temp_directory_path() / Format("window-speed-{0}.json", getpid()));
    Game game(world, preferences);
    Game::SetParameters(std::make_unique<tables::Parameters>(
        [](const std::string& table) { return ReadAsset("tables/" + table + ".json").value_or(""); }));
    Localization::InitWith(Language::English);
    // In the game a screen has been drawn before any window: the driver is awake, and the fonts are read.
    Object& screen = ContentTemplates().Make("LookOfScreens", Game::WindowsManager().PersistentCanvas());
    world.Frame(1);
    Draw(world);
    screen.Destroy();
    std::puts(isDrawn ? "until the first frame is drawn, at 1280 x 720:" : "without drawing:");
    for (const std::string& text : names) {
        PrefabNames name{};
        if (!base::FromText(text, name)) throw std::runtime_error("no window \"" + text + "\"");
        Measure(world, display ? &*display : nullptr, name);
    }
}
}  // namespace

int main(int count, char** arguments) try {
    std::vector<std::string> names(arguments + 1, arguments + count);
    if (names.empty())
        names = {"PopupInfoWindow", "PopupDialogWindow",  "TermOfUse",       "LanguageWindow",
                 "SettingsWindow",  "GenerateTeamWindow", "TeamRenameWindow"};
    SetLogSink([](LogLevel level, std::string_view text) {
        if (level > LogLevel::Info) std::fprintf(stderr, "%s\n", std::string(text).c_str());
    });
    for (const bool isDrawn : {true, false}) MeasureAll(names, isDrawn);
} catch (const std::exception& e) {
    std::fprintf(stderr, "window-speed: %s\n", e.what());
    return 1;
}
