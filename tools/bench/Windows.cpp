#include "base/Content.h"
#include "base/Files.h"
#include "bench/DrawnStage.h"
#include "ui/windows/WindowsManager.h"

#include <sstream>

namespace client::bench {

namespace {
std::vector<playtest::Line> StepsOfTheDay() {
    std::vector<playtest::Line> steps;
    std::istringstream walk(ReadFile(ContentPath("every-day.walk")));
    for (std::string line; std::getline(walk, line);)
        if (!line.empty() && !line.starts_with('#') && !line.starts_with("club ")) steps.emplace_back(line);
    return steps;
}

std::vector<double> Scroll(DrawnStage& stage) {
    constexpr int FRAMES = 40;
    stage.MoveTo(stage.Size() * .5f);
    return stage.Time([&] {
        for (int frame = 0; frame < FRAMES; ++frame) {
            Renderer::Of(Game::World())->Invalidate();
            stage.Wheel(frame < FRAMES / 2 ? -.3f : .3f);
        }
    });
}

struct Opening {
    PrefabNames window;
    double milliseconds;  // Of the longest frame from the first that shows it until it stands.
};

std::optional<Opening> Click(DrawnStage& stage, const std::string& button) {
    std::optional<PrefabNames> asked;
    Target listener;
    Game::WindowsManager().OnWindowAsked.Do(&listener, [&](PrefabNames name, const WindowArgs&) { asked = name; });
    stage.MoveTo(playtest::Reach(stage, button));
    stage.SetButton(true);
    std::vector<double> frames = stage.Time([&] {
        stage.SetButton(false);
        stage.RunUntil([&] { return asked.has_value(); }, .3, SMOOTH_FRAME);  // It may wait for the server.
    });
    if (!asked) return std::nullopt;
    const double firstFrame = frames.back();
    frames = stage.Time([&] { stage.Run(.25, SMOOTH_FRAME); });
    return Opening{*asked, std::max(firstFrame, Quantile(frames, 1))};
}

void AddOpenings(Figures& figures, const std::string& name, const std::vector<Opening>& openings, double budget) {
    std::vector<double> times;
    for (const auto& [window, milliseconds] : openings) {
        times.push_back(milliseconds);
        if (milliseconds > budget) figures.push_back({name + ": " + ToText(window), milliseconds, budget, "ms"});
    }
    figures.push_back({Format("{0}: median of {1}", name, times.size()), Quantile(times, .5), budget, "ms"});
    figures.push_back({name + ": slowest", Quantile(times, 1), budget, "ms"});
}
}  // namespace

void MeasureWindows(Figures& figures) {
    DrawnStage stage;
    stage.Run(4);  // A look at the base.
    std::vector<Opening> first, later;
    std::vector<double> busiest;
    PrefabNames busiestWindow{};
    std::map<PrefabNames, int> visits;
    for (int day = 0; day < 2; ++day)
        for (const playtest::Line& line : StepsOfTheDay()) {
            const std::optional<Opening> opening = line.Verb() == "click" ? Click(stage, line.Word(1)) : std::nullopt;
            if (line.Verb() != "click") playtest::TakeStep(stage, line);
            stage.Run(.3);
            if (!opening) continue;
            const int visit = ++visits[opening->window];
            (visit == 1 ? first : later).push_back(*opening);
            if (visit != 2 || opening->window == PrefabNames::BuildingWindow) continue;  // Its wheel moves the base.
            const std::vector<double> frames = Scroll(stage);
            if (!busiest.empty() && Quantile(frames, .5) <= Quantile(busiest, .5)) continue;
            busiest = frames;
            busiestWindow = opening->window;
        }
    AddFrames(figures, "busiest window, " + ToText(busiestWindow), busiest, 8);
    AddOpenings(figures, "first opening", first, 50);
    AddOpenings(figures, "later opening", later, 10);
}

}  // namespace client::bench
