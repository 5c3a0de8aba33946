#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

namespace platform {
class Animator;
}

namespace client {

class TovikUIToggle;

// A panel of the overlay that its toggle opens. It closes by itself after a while, at the end of a time, at Escape, and
// when the template tells it of a tap elsewhere or of another panel.
class TimedPanel : public Component {
public:
    void Describe(Description& d) override;
    void Start() override;
    void Update() override;
    void OnDisable() override { ClosePanel(); }

protected:
    void ClosePanel();

private:
    void OnToggleClick(bool isOn);
    void OnOtherPanel(bool isOpen);
    Task CloseByTimeout();

    Weak<Animator> _panelAnimator;
    Weak<TovikUIToggle> _toggle;
    float _closeTimeout = 7;
    Tasks::Id _closing;
};

}  // namespace client
