#include "platform/scene/Application.h"

#include "platform/time/FramePace.h"

#include <thread>

namespace platform {

void Application::Run() {
    auto last = FramePace::Clock::now();
    FramePace pace(last);
    while (!_quits) {
        const auto now = FramePace::Clock::now();
        _shownFor.reset();
        _world.Frame(std::chrono::duration<double>(now - last).count());
        last = now;
        std::this_thread::sleep_until(_shownFor.value_or(0) > 0 ? pace.EndOfShown(now, *_shownFor)
                                                                : pace.EndOf(now, _frameRate));
    }
    OnQuit.Raise();
}

void Application::SetFocus(bool focused) {
    if (std::exchange(_focused, focused) != focused) OnFocus.Raise(focused);
}
void Application::SetInBackground(bool background) {
    if (std::exchange(_background, background) != background) OnBackground.Raise(background);
}

}  // namespace platform
