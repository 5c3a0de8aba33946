#include "base/Background.h"
#include "bench/DrawnStage.h"
#include "match/Match.h"
#include "model/GameState.h"
#include "model/QualityManager.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/ViewerController.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace client::bench {

namespace {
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
            return Game::Match().Phase() == MatchPhase::Playing && ViewerController::Current()->Puppeteer().IsReady();
        };
        if (!stage.RunUntil(isSeen, 20, .001)) throw std::runtime_error("no kick-off");
    });
    framesWaitForThreads = true;
    return frames;
}

// Gives the memory once the second half is under way.
double FinishMatch(DrawnStage& stage) {
    stage.Unseen([&] {
        stage.Play({"click skipButton", "click continue", "click @match_continue", "expect @SECOND_TIME"});
    });
    stage.Run(6);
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
    // Freed memory comes back in pieces, so the least of three matches tells what stays.
    const double grown = std::ranges::min(std::span(memory).last(3)) - std::ranges::min(std::span(memory).first(3));
    figures.push_back({"growth from there to the tenth", grown, 5, "MB"});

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
}

}  // namespace client::bench
