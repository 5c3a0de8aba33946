// Prints what the frames cost while a recycling list of a thousand rows is scrolled from end to end.
#include "app/Game.h"
#include "platform/assets/Assets.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Search.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Display.h"
#include "ui/text/Localization.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/windows/WindowsManager.h"

#include <epoxy/gl.h>
#include <unistd.h>
#include <algorithm>
#include <cstdio>
#include <ctime>

using namespace client;

namespace {
constexpr double FRAME_SECONDS = 1. / 60;

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// As in a window. A screenshot would add the time for fresh memory of its size.
void Draw(World& world) {
    if (Renderer* renderer = Renderer::Of(world); renderer && renderer->DrawFrame()) glFinish();
}

void Print(const char* what, std::vector<double> times) {
    std::ranges::sort(times);
    std::printf("    %-24s median %5.2f ms, 99%% %5.2f ms, worst %5.2f ms\n", what, times[times.size() / 2],
                times[times.size() * 99 / 100], times.back());
}

// The processor's times tell a hitch of the list from one of a busy machine.
void Scroll(World& world, DynamicScrollView& list, float unitsInFrame) {
    constexpr std::pair<const char*, clockid_t> CLOCKS[] = {{"by the clock", CLOCK_MONOTONIC},
                                                            {"processor, main thread", CLOCK_THREAD_CPUTIME_ID},
                                                            {"processor, all threads", CLOCK_PROCESS_CPUTIME_ID}};
    list.ScrollTo(0);
    const float way = list.Content().transform.Size().y - list.Transform().Size().y;
    std::map<clockid_t, std::vector<double>> times;
    for (float at = 0; at < way; at += unitsInFrame) {
        for (const auto& [name, clock] : CLOCKS) times[clock].push_back(-Milliseconds(clock));
        list.SetContentAnchoredPosition(-at);
        world.Frame(FRAME_SECONDS);
        Draw(world);
        for (const auto& [name, clock] : CLOCKS) times[clock].back() += Milliseconds(clock);
    }
    std::printf("  %.0f units a frame, with %zu views:\n", unitsInFrame, list.AllItems().size());
    for (const auto& [name, clock] : CLOCKS) Print(name, times[clock]);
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
    Draw(world);

    std::puts(isDrawn ? "drawn at 1280 x 720:" : "without drawing:");
    for (const float step : {100.f, 2000.f}) Scroll(world, *GetAllInChildren<DynamicScrollView>(screen).at(0), step);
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
