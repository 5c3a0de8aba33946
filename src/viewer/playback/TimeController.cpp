#include "viewer/playback/TimeController.h"

#include <algorithm>
#include <utility>

namespace client {

void TimeController::Initialize(int frameCount, float statisticsShowOffset) {
    _isTimeEndInvoked = _statisticsInvoked = false;
    _totalFrameCount = frameCount;
    _statisticsTime = MaxTime() - statisticsShowOffset;
}

void TimeController::Update(float seconds) {
    // Time beyond the end would be missing at the start of the next half.
    RewindOn(std::min(_time + seconds, MaxTime()));
    if (_time >= _statisticsTime && !std::exchange(_statisticsInvoked, true)) _onStatistics();
    if (IsAtEnd() && !std::exchange(_isTimeEndInvoked, true)) _onTimeEnd();
}

void TimeController::RewindOn(double seconds) { _time = std::max(seconds, 0.0); }

int TimeController::Frame() const {
    constexpr double ROUNDING = 1e-6;  // A frame's own time must give that frame.
    return std::max(std::min(static_cast<int>(_time * _fps + ROUNDING), _totalFrameCount - 1), 0);
}

int TimeController::NextFrame() const { return std::max(std::min(Frame() + 1, _totalFrameCount - 1), 0); }

float TimeController::FrameBias() const {
    return Frame() == NextFrame() ? 0 : std::max(static_cast<float>(_time * _fps - Frame()), 0.f);
}

}  // namespace client
