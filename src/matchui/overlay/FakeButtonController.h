#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

#include <vector>

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace client {

class TweenPosition;

// The buttons with which a manager shouts from the touchline. They change nothing in the match; one press empties all
// of them, and they fill again together.
class FakeButtonController : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void Update() override;

    void Show();
    void Hide();

private:
    static constexpr float MIN_PROGRESS = 0, MAX_PROGRESS = 1;

    void OnButtonClick(Button& button);
    void SetProgress(float progress);

    Weak<TweenPosition> _animation;
    std::vector<Weak<Button>> _buttons;
    std::vector<Weak<Image>> _fills;
    float _cooldown = 8, _progress = MAX_PROGRESS;
    bool _shown = false;
};

}  // namespace client
