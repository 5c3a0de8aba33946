#include "ui/widgets/TovikUIButton.h"

#include "ui/styles/StateStyles.h"

namespace client {

static const Registered<TovikUIButton> registeredTovikUIButton("TovikUIButton");

void TovikUIButton::Describe(Description& d) {
    Button::Describe(d);
    d("buttonEnabled", _buttonEnabled);
    d.FIELDS(&TovikUIButton::SetButtonEnabled);
}

void TovikUIButton::DoStateTransition(State state, bool instant) {
    if (auto* style = Get<UIButtonStyle>())
        style->UpdateColor(state, instant);
    else
        Button::DoStateTransition(state, instant);
}

void TovikUIButton::SetButtonEnabled(bool enabled) {
    _buttonEnabled = enabled;
    if (enabled != InteractableFlag())
        SetInteractable(enabled);
    else if (IsEnabled())
        DoStateTransition(GetState(), false);  // The state stays, but the style may be another.
}

void TovikUIButton::SetDisabledInteractable() {
    SetButtonEnabled(false);
    SetInteractable(true);
}

}  // namespace client
