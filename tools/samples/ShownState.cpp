#include "base/EnumNames.h"
#include "platform/ui/Selectable.h"

namespace platform {
static auto Names(Selectable::State) {
    return EnumNames<Selectable::State, static_cast<int>(Selectable::State::Disabled)>();
}
}  // namespace platform

namespace client {
namespace {

// For the gallery, where one pointer must serve many: <ShownState state="Pressed"/> beside a button or toggle.
class ShownState : public Component {
public:
    void Describe(Description& d) override { d("state", _state); }
    void Start() override {
        Selectable* selectable = Get<Selectable>();
        if (!selectable) return;
        selectable->SetInteractable(_state != Selectable::State::Disabled);
        selectable->DoStateTransition(_state, true);
    }

private:
    Selectable::State _state = Selectable::State::Normal;
};
const Registered<ShownState> registeredShownState("ShownState");

}  // namespace
}  // namespace client
