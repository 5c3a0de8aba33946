#pragma once

#include "bench/Bench.h"
#include "playtest/Walk.h"

#include <epoxy/gl.h>

namespace client::bench {

constexpr double SMOOTH_FRAME = 1. / 60;

// A stage whose frames are drawn as in a window, and timed.
class DrawnStage : public playtest::Stage {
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

}  // namespace client::bench
