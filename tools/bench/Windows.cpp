#include "base/Content.h"
#include "base/Files.h"
#include "bench/DrawnStage.h"
#include "ui/windows/WindowsManager.h"

#include <set>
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

void AddOpenings(Figures& figures, const std::string& name, std::vector<Opening> openings, double usual,
                 double longest) {
    constexpr size_t NAMED = 3;
    if (openings.size() < NAMED) throw std::runtime_error(name + ": too few were measured");
    std::ranges::sort(openings, std::greater(), &Opening::milliseconds);
    const double median = openings[openings.size() / 2].milliseconds;
    figures.push_back({Format("{0}: median of {1}", name, openings.size()), median, usual, "ms"});
    for (const auto& [window, milliseconds] : std::span(openings).first(NAMED))
        figures.push_back({"  slowest: " + ToText(window), milliseconds, longest, "ms"});
}

class DaysOfPlay {
public:
    DaysOfPlay() { _stage.Run(4); }  // A look at the base.

    enum class Match { WITHOUT, WITH };
    void Play(Match match) {
        for (const playtest::Line& line : StepsOfTheDay()) {
            if (line.Verb() == "kick-off" && match == Match::WITHOUT) break;
            if (line.Verb() == "kick-off") _seenSinceKickOff.clear();
            if (line.Verb() != "click")
                playtest::TakeStep(_stage, line);
            else if (const auto opening = Click(_stage, line.Word(1)))
                Note(*opening);
            _stage.Run(.3);
        }
    }

    void AddTo(Figures& figures) const {
        AddFrames(figures, "busiest window, " + ToText(_busiestWindow), _busiest, 8);
        figures.push_back({"own memory after all these windows, with the server's", OwnMegabytes(), 250, "MB"});
        AddOpenings(figures, "first opening", _first, 25, 50);
        AddOpenings(figures, "later opening", _later, 10, 35);
        AddOpenings(figures, "opening in a new scene", _inNewScene, 20, 50);  // Windows end with their scene.
    }

private:
    void Note(const Opening& opening) {
        const int visit = ++_visits[opening.window];
        const bool isMadeAnew = _seenSinceKickOff.insert(opening.window).second;
        (visit == 1 ? _first : isMadeAnew ? _inNewScene : _later).push_back(opening);
        if (visit != 2 || opening.window == PrefabNames::BuildingWindow) return;  // Its wheel moves the base.
        const std::vector<double> frames = Scroll(_stage);
        if (!_busiest.empty() && Quantile(frames, .5) <= Quantile(_busiest, .5)) return;
        _busiest = frames;
        _busiestWindow = opening.window;
    }

    DrawnStage _stage;
    std::map<PrefabNames, int> _visits;
    std::set<PrefabNames> _seenSinceKickOff;
    std::vector<Opening> _first, _later, _inNewScene;
    std::vector<double> _busiest;
    PrefabNames _busiestWindow{};
};
}  // namespace

void MeasureWindows(Figures& figures) {
    using enum DaysOfPlay::Match;
    DaysOfPlay days;
    for (const auto match : {WITHOUT, WITH, WITHOUT}) days.Play(match);
    days.AddTo(figures);
}

}  // namespace client::bench
