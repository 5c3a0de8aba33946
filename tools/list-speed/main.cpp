// Prints what the frames cost while a recycling list of a thousand rows is scrolled from end to end.
#include "app/Game.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Search.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Display.h"
#include "ui/text/Localization.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/windows/WindowsManager.h"

#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <cstdio>

using namespace client;

namespace {
constexpr double FRAME_SECONDS = 1. / 60;

void Scroll(World& world, Display* display, DynamicScrollView& list, float unitsInFrame) {
    list.ScrollTo(0);
    const float way = list.Content().transform.Size().y - list.Transform().Size().y;
    std::vector<double> times;
    for (float at = 0; at < way; at += unitsInFrame) {
        const auto start = std::chrono::steady_clock::now();
        list.SetContentAnchoredPosition(-at);
        world.Frame(FRAME_SECONDS);
        if (display) display->Screenshot();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    std::printf("  %5.0f units a frame, %4zu frames, %zu views: median %5.2f ms, 99%% %5.2f ms, worst %5.2f ms\n",
                unitsInFrame, times.size(), list.AllItems().size(), times[times.size() / 2],
                times[times.size() * 99 / 100], times.back());
}

void Measure(bool isDrawn) {
    World world;
    std::optional<Display> display;
    if (isDrawn) display.emplace(world, Display::Options{.size = {1280, 720}, .mode = Display::Mode::OFFSCREEN});
    Preferences preferences(std::filesystem::temp_directory_path() / Format("list-speed-{0}.json", getpid()));
    Game game(world, preferences);
    Localization::InitWith(Language::English);
    Object& screen = ContentTemplates().Make("LookOfTabs", Game::WindowsManager().PersistentCanvas());
    for (int frame = 0; frame < 3; ++frame) world.Frame(1);
    if (display) display->Screenshot();

    std::puts(isDrawn ? "drawn and read back at 1280 x 720:" : "without drawing:");
    for (const float step : {100.f, 2000.f})
        Scroll(world, display ? &*display : nullptr, *GetAllInChildren<DynamicScrollView>(screen).at(0), step);
}
}  // namespace

int main() try {
    SetLogSink([](LogLevel level, std::string_view text) {
        if (level > LogLevel::Info) std::fprintf(stderr, "%s\n", std::string(text).c_str());
    });
    for (const bool isDrawn : {false, true}) Measure(isDrawn);
} catch (const std::exception& e) {
    std::fprintf(stderr, "list-speed: %s\n", e.what());
    return 1;
}
