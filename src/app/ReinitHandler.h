#pragma once

#include "platform/scene/Component.h"

#include <string>

namespace client {

// The game recovers from every serious failure in one way: it forgets all, and starts again from the scene "Login".
// A phone also does so after a while in the background.
class ReinitHandler : public Component {
public:
    static constexpr int TimeToReinit = 30;  // Seconds in the background.

    virtual void StartReinit() = 0;  // At the end of this frame.

    // A popup over everything, whose one button starts it. It takes the place of an earlier one.
    virtual void ShowError(const std::string& textKey) = 0;
    virtual void ShowCannotSave(const std::string& fileAndReason) = 0;

    // For what no new start can cure. From now on this is the only message, and its button ends the game.
    virtual void EndWith(const std::string& textKey, const std::string& detail = {}) = 0;
    virtual bool ShowEndIfCome() = 0;

    bool InBackgroundDelay = false;  // The line may have been cut by a stay in the background.
    bool CancelReinit = false;       // Set before another screen is shown: the next pause does not count.
};

}  // namespace client
