#pragma once

#include "platform/scene/Component.h"

namespace client {

// The game recovers from every serious failure in one way: it forgets all, and starts again from the scene "Login".
class ReinitHandler : public Component {
public:
    void Awake() override;

    void StartReinit();  // At the end of this frame.

    // A popup over everything, whose one button starts it. It takes the place of an earlier one.
    void ShowError(const std::string& textKey);
};

}  // namespace client
