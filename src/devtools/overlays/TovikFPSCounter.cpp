#include "base/Text.h"
#include "platform/ui/Text.h"

#include <limits>

namespace client {
namespace {

// The frame rate, and its lowest and highest of the last half minute.
class TovikFPSCounter : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(UpdateInterval, ResetMinMaxValuesTime, _fpsLbl, _minFpsLbl, _maxFpsLbl);
    }

    void Update() override {
        const float delta = GetWorld().clock.RealDelta();
        ++_frames;
        _sinceRefresh += delta;
        _sinceReset += delta;
        if (_sinceRefresh <= 0) return;
        const float rate = static_cast<float>(_frames) / _sinceRefresh;
        if (_sinceReset >= ResetMinMaxValuesTime) {
            _sinceReset = 0;
            _minFps = _maxFps = rate;
        }
        if (_sinceRefresh >= UpdateInterval) Refresh(rate);
    }

    float UpdateInterval = .5f, ResetMinMaxValuesTime = 30;

private:
    void Refresh(float rate) {
        _minFps = std::min(_minFps, rate);
        _maxFps = std::max(_maxFps, rate);
        _fpsLbl->SetText(Format("{0:F1} FPS", rate));
        _minFpsLbl->SetText(Format("{0:F1} MIN", _minFps));
        _maxFpsLbl->SetText(Format("{0:F1} MAX", _maxFps));
        _sinceRefresh = 0;
        _frames = 0;
    }

    Weak<Text> _fpsLbl, _minFpsLbl, _maxFpsLbl;
    int _frames = 0;
    float _sinceRefresh = 0, _sinceReset = 0;
    float _minFps = std::numeric_limits<float>::max(), _maxFps = 0;
};
const Registered<TovikFPSCounter> registeredTovikFPSCounter("TovikFPSCounter");

}  // namespace
}  // namespace client
