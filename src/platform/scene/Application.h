#pragma once

#include "platform/scene/World.h"

#include <optional>

namespace platform {

// The running program: its frames in real time, whether somebody looks at it, and its end.
// `world.Shared<Application>()`.
class Application {
public:
    explicit Application(World& world) : _world(world) {}

    // Frames until somebody quits. The screen paces those that it shows, see FramePace; all others keep to the rate.
    void Run();
    int FrameRate() const { return _frameRate; }
    void SetFrameRate(int perSecond) { _frameRate = std::max(perSecond, 1); }
    // The window tells for how long the screen shows this frame; 0 where it holds the next one back for no time at all.
    void SetShownFor(double seconds) { _shownFor = seconds; }

    void Quit() { _quits = true; }  // After this frame.
    bool Quits() const { return _quits; }

    // The window tells. Whoever has the focus gets what is typed; in the background nobody sees the program.
    void SetFocus(bool focused);
    void SetInBackground(bool background);
    bool IsInBackground() const { return _background; }

    // What still moves half a minute after the last input only decorates, and is drawn less often. Whoever shows
    // something to be watched says so in every frame.
    void KeepAwake() { _lastAwake = _world.clock.RealNow(); }
    bool IsResting() const { return _world.clock.RealNow() - _lastAwake > 30; }

    Event<bool> OnFocus;
    Event<bool> OnBackground;
    Event<> OnPicturesLost;  // A fault of the graphics card took all textures and meshes. Who can make them anew does.
    Event<> OnQuit;          // All objects are still there.

private:
    World& _world;
    int _frameRate = 60;
    std::optional<double> _shownFor;  // Nothing: there was nothing new to draw.
    double _lastAwake = 0;
    bool _quits = false, _focused = true, _background = false;
};

}  // namespace platform
