#pragma once

#include <cstdint>

namespace platform {

// The time as the frame sees it: the same for everybody within one frame, and it stands still between frames. The frame
// loop sets it from the machine's clock, a test as it likes. Scaled time can run slower, faster or not at all.
class Clock {
public:
    double Now() const { return _now; }  // Scaled seconds since the start.
    double RealNow() const { return _realNow; }
    float Delta() const { return _delta; }  // Scaled seconds since the last frame.
    float RealDelta() const { return _realDelta; }
    int64_t Frame() const { return _frame; }

    float Scale() const { return _scale; }
    void SetScale(float scale) { _scale = scale > 0 ? scale : 0; }

    void Advance(double realSeconds) {
        ++_frame;
        _realNow += realSeconds;
        _realDelta = static_cast<float>(realSeconds);
        _now += realSeconds * _scale;
        _delta = _realDelta * _scale;
    }

private:
    double _now = 0, _realNow = 0;
    float _delta = 0, _realDelta = 0, _scale = 1;
    int64_t _frame = 0;
};

}  // namespace platform
