#pragma once

#include <functional>

namespace client {

// The playback clock. It spans the whole match: each time moves its end, and arms its two triggers again.
class TimeController {
public:
    TimeController(int fps, std::function<void()> onStatistics, std::function<void()> onTimeEnd)
        : _fps(fps), _onStatistics(std::move(onStatistics)), _onTimeEnd(std::move(onTimeEnd)) {}

    void Initialize(int frameCount, float statisticsShowOffset);
    void Update(float seconds);  // Only this runs the triggers.

    double Time() const { return _time; }  // Seconds from the first frame.
    int Frame() const;
    int NextFrame() const;
    float FrameBias() const;  // How far it is from the one to the other.
    bool IsAtEnd() const { return _totalFrameCount > 0 && _time >= MaxTime(); }

    void RewindOn(double seconds);
    void RewindOn(int frame) { RewindOn(frame / _fps); }
    void Rewind(int frames) { RewindOn(_time + frames / _fps); }
    void Skip() { RewindOn(_totalFrameCount); }

private:
    double MaxTime() const { return (_totalFrameCount - 1) / _fps; }

    double _fps;
    std::function<void()> _onStatistics, _onTimeEnd;
    double _time = 0, _statisticsTime = 0;
    int _totalFrameCount = 0;
    bool _isTimeEndInvoked = true, _statisticsInvoked = true;
};

}  // namespace client
