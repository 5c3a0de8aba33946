#pragma once

#include "platform/ui/Selectable.h"

namespace client {

// The game's button. A UIButtonStyle beside it shows its states. Looking enabled and taking clicks are two things.
class TovikUIButton : public Button {
public:
    void Describe(Description& d) override;
    void DoStateTransition(State state, bool instant) override;

    bool ButtonEnabled() const { return _buttonEnabled; }
    virtual void SetButtonEnabled(bool enabled);
    void SetDisabledInteractable();  // Looks disabled but is heard, so that the screen can say why not.

private:
    bool _buttonEnabled = true;
};

}  // namespace client
