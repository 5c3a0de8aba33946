#pragma once

#include "platform/scene/Object.h"

namespace platform {
class CanvasGroup;
}

namespace client {

class Window;

// How all windows come and go: the whole fades, while `panel` grows and rises into its place. It stands beside the
// window and a CanvasGroup, and runs in real time. A closing window takes no more input.
class WindowAnimator : public Component {
public:
    void Describe(Description& d) override;
    void Update() override;
    void OnDisable() override { _window = nullptr; }

    void PlayOpen(Window& window) { Play(window, 0, 1); }
    void PlayClose(Window& window) { Play(window, _shown, -1); }
    void ShowOpen();  // At the end of the opening, with none of its events.

    float Speed = 1;

private:
    void Play(Window& window, float from, float direction);
    void Show(float shown);

    Weak<RectTransform> _panel;
    float _seconds = .2f, _fromScale = 1, _rise = 0;

    Weak<Window> _window;  // While it plays.
    float _shown = 1, _direction = 1, _lowered = 0;
};

}  // namespace client
