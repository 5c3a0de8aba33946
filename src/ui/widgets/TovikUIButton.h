#pragma once

#include "platform/ui/Selectable.h"

namespace client {

// The game's button. A UIButtonStyle beside it shows its states. Looking enabled and taking clicks are two things.
// One that offers something else as soon as it was clicked wants ignoresDoubleClick="true", or he pays for both.
class TovikUIButton : public Button {
public:
    void Describe(Description& d) override;
    void OnPointerClick(PointerEventData& data) override;
    void DoStateTransition(State state, bool instant) override;

    bool ButtonEnabled() const { return _buttonEnabled; }
    virtual void SetButtonEnabled(bool enabled);
    void SetDisabledInteractable();  // Looks disabled but is heard, so that the screen can say why not.

private:
    bool _buttonEnabled = true, _ignoresDoubleClick = false;
};

}  // namespace client
