#include "bench/Bench.h"
#include "match-lab/Match.h"
#include "match/TimeGeneration.h"
#include "rig/LocalGame.h"
#include "viewer/post/PostProcessor2d.h"
#include "viewer/post/PostProcessor3d.h"
#include "viewer/stadium/Catalogue.h"

namespace client::bench {

void MeasureEngine(Figures& figures) {
    const LocalGame game;  // The referee is one of its footballers.
    const ViewerTimings timings = ViewerTimings::Load();
    PostProcessor3d stadium(FootballerCatalogue(), MatchEngine());
    std::vector<double> generated, prepared;
    for (int seed = 1; seed <= 5; ++seed) {
        const lab::Match match = lab::PlayMatch(MatchEngine(), {}, seed);
        generated.insert(generated.end(), match.milliseconds.begin(), match.milliseconds.end());
        for (const auto& half : match.times) {
            const double start = Milliseconds();
            PostProcessor2d board(timings, static_cast<int>(FRAMES_PER_SECOND));
            stadium.PostProcess(board.PostProcess(*half, {engine::TeamType::HOME, false}), 0);
            prepared.push_back(Milliseconds() - start);
        }
    }
    figures.push_back({"one candidate of a half generated", Quantile(generated, .5), 20, "ms"});
    figures.push_back({"a half prepared for the 3D view", Quantile(prepared, .5), 100, "ms"});
}

}  // namespace client::bench
