#include "platform/scene/Application.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace platform {

void Application::Run() {
    using Time = std::chrono::steady_clock;
    auto last = Time::now(), due = last;
    while (!_quits) {
        const auto now = Time::now();
        _world.Frame(std::chrono::duration<double>(now - last).count());
        last = now;
        // Counted on from when this frame was due, so that the rate holds; after a long one there is nothing to make
        // up.
        due = std::max(due + std::chrono::nanoseconds(1'000'000'000 / std::max(_frameRate, 1)), now);
        std::this_thread::sleep_until(due);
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
