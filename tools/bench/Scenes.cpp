#include "base/Background.h"
#include "bench/Bench.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/QualityManager.h"
#include "playtest/Walk.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/ViewerController.h"

#include <epoxy/gl.h>
#include <numeric>

namespace client::bench {

namespace {
using playtest::Stage;
constexpr double SMOOTH_FRAME = 1. / 60;

// A stage whose frames are drawn as in a window, and timed.
class DrawnStage : public Stage {
public:
    DrawnStage() : Stage({.club = Club::GROWN, .hasDisplay = true}) {
        afterFrame = [this] {
            if (_draws && Renderer::Of(Game::World())->DrawFrame()) glFinish();
            const double now = Milliseconds();
            _frames.push_back(now - std::exchange(_last, now));
        };
        Run(1);
    }

    void Play(std::initializer_list<const char*> steps) {
        for (const char* step : steps) playtest::TakeStep(*this, playtest::Line(step));
    }
    void Unseen(const std::function<void()>& work) {
        _draws = false;
        work();
        _draws = true;
    }
    // The milliseconds of each frame.
    std::vector<double> Time(const std::function<void()>& work) {
        _frames.clear();
        _last = Milliseconds();
        work();
        return _frames;
    }

private:
    std::vector<double> _frames;
    double _last = 0;
    bool _draws = true;
};

void AddFrames(Figures& figures, const std::string& name, const std::vector<double>& frames, double budget) {
    figures.push_back({name + ": median frame", Quantile(frames, .5), budget, "ms"});
    figures.push_back({name + ": 99 of 100 frames", Quantile(frames, .99), 2 * budget, "ms"});
}

double Sum(const std::vector<double>& frames) { return std::accumulate(frames.begin(), frames.end(), 0.); }

void ChooseOpponent(DrawnStage& stage) {
    stage.Unseen([&] {
        stage.Play({"try playMatchButton", "click PvpLeagueWindow/play", "click cell1/startMatchBtn", "wait 1"});
    });
    stage.Run(.2);
}

// In real time, since the half is generated beside the frames.
std::vector<double> KickOff(DrawnStage& stage) {
    const vec2 start = playtest::Reach(stage, "@start_match");
    framesWaitForThreads = false;
    const std::vector<double> frames = stage.Time([&] {
        stage.Click(start);
        const auto isSeen = [] {
            return Game::State().Match().Phase() == MatchPhase::Playing &&
                   ViewerController::Current()->Puppeteer().IsReady();
        };
        if (!stage.RunUntil(isSeen, 20, .001)) throw std::runtime_error("no kick-off");
    });
    framesWaitForThreads = true;
    return frames;
}

// Gives the memory at the end of the second half.
double FinishMatch(DrawnStage& stage) {
    stage.Unseen([&] {
        stage.Play({"click skipButton", "click continue", "click @match_continue", "expect @SECOND_TIME", "wait 6"});
    });
    stage.Run(.5);
    const double megabytes = OwnMegabytes();
    stage.Unseen([&] {
        stage.Play(
            {"click skipButton", "click continue", "click MatchRewardsWindow/rightButton", "expect scene \"Main\""});
        stage.game.Change([](server::Request& request) {  // Or the builder would warn of them.
            for (vamra::Kicker& kicker : *request.details.mutable_kickers())
                kicker.clear_injury(), kicker.clear_disqual();
        });
    });
    return megabytes;
}
}  // namespace

void MeasureMatch(Figures& figures) {
    DrawnStage stage;
    ChooseOpponent(stage);
    const std::vector<double> start = KickOff(stage);
    figures.push_back({"from the start button to the stadium", Sum(start), 1000, "ms"});
    figures.push_back({"the longest frame on that way", Quantile(start, 1), 250, "ms"});
    stage.Unseen([&] { stage.Play({"wait 6"}); });
    AddFrames(figures, "3D match with overlay", stage.Time([&] { stage.Run(12, SMOOTH_FRAME); }), 16);
    FinishMatch(stage);

    std::vector<double> memory;
    for (int match = 2; match <= 10; ++match) {
        stage.Unseen([&] { stage.Play({"kick-off 3d", "wait 6"}); });
        memory.push_back(FinishMatch(stage));
    }
    figures.push_back({"own memory in the second 3D match, with the server's", memory.front(), 180, "MB"});
    figures.push_back({"growth from there to the tenth", memory.back() - memory.front(), 0, "MB"});

    // No preset has multisampling alone, and a software renderer pays far more for the finer filtering.
    const_cast<tables::Parameters&>(Game::Parameters()).QualityParams.Quality.at("High").AnisotropicFiltering = false;
    Game::QualityManager().ApplyPreset("High");
    stage.Unseen([&] { stage.Play({"kick-off 3d", "wait 6"}); });
    stage.Run(.5);
    AddFrames(figures, "3D match with multisampling", stage.Time([&] { stage.Run(4, SMOOTH_FRAME); }), 25);
}

void MeasureMainScreen(Figures& figures) {
    DrawnStage stage;
    const auto pan = [&stage] {
        for (int round = 0; round < 8; ++round) {
            stage.MoveTo(stage.Size() * vec2(.5f, .3f));
            stage.SetButton(true);
            for (int step = 1; step <= 30; ++step)
                stage.MoveTo(stage.Size() * vec2(.5f + (round % 2 ? .01f : -.01f) * static_cast<float>(step), .3f));
            stage.SetButton(false);
        }
    };
    AddFrames(figures, "moving base with HUD", stage.Time(pan), 16);

    using enum PrefabNames;
    std::vector<double> first, later, busiest;
    for (const PrefabNames name :
         {TeamWindow, TransferWindow, Shop, QuestsWindow, MatchCentre, PvpLeagueWindow, SettingsWindow}) {
        for (std::vector<double>* times : {&first, &later}) {
            const auto open = [&] { Game::WindowsManager().OpenWindow(name), stage.Run(SMOOTH_FRAME, SMOOTH_FRAME); };
            times->push_back(Sum(stage.Time(open)));
            stage.Run(1);
            const std::vector<double> frames = stage.Time([&] {
                stage.MoveTo(stage.Size() * .5f);
                for (int step = 0; step < 60; ++step)
                    Renderer::Of(Game::World())->Invalidate(), stage.Wheel(step < 30 ? -.3f : .3f);
            });
            if (busiest.empty() || Quantile(frames, .5) > Quantile(busiest, .5)) busiest = frames;
            Game::WindowsManager().CloseWindows(true);
            stage.Run(1);
        }
    }
    AddFrames(figures, "busiest window, scrolling", busiest, 8);
    figures.push_back({"opening a window the first time: median", Quantile(first, .5), 50, "ms"});
    figures.push_back({"opening a window the first time: slowest", Quantile(first, 1), 50, "ms"});
    figures.push_back({"opening it later: median", Quantile(later, .5), 10, "ms"});
    figures.push_back({"opening it later: slowest", Quantile(later, 1), 10, "ms"});
}

}  // namespace client::bench
