#pragma once

#include "platform/scene/Object.h"

namespace platform {

// The running program: its frames in real time, whether somebody looks at it, and its end.
// `world.Shared<Application>()`.
class Application {
public:
    explicit Application(World& world) : _world(world) {}

    // Frames until somebody quits. Without a window, or in one that doesn't wait for the screen, they keep to the rate.
    void Run();
    void SetFrameRate(int perSecond) { _frameRate = perSecond; }

    void Quit() { _quits = true; }  // After this frame.
    bool Quits() const { return _quits; }

    // The window tells. Whoever has the focus gets what is typed; in the background nobody sees the program.
    void SetFocus(bool focused);
    void SetInBackground(bool background);
    bool IsInBackground() const { return _background; }

    Event<bool> OnFocus;
    Event<bool> OnBackground;
    Event<> OnQuit;  // All objects are still there.

private:
    World& _world;
    int _frameRate = 60;
    bool _quits = false, _focused = true, _background = false;
};

}  // namespace platform
