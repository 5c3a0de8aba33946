#pragma once

#include "app/services/PlatformDialog.h"
#include "base/Date.h"
#include "platform/scene/Component.h"

namespace client {

// The game recovers from every serious failure in one way: it forgets all, and starts again from the scene "Login".
// A phone also does so after a while in the background.
class ReinitHandler : public Component {
public:
    static constexpr int TimeToReinit = 30;  // Seconds in the background.

    void Awake() override;

    void StartReinit();  // At the end of this frame.

    // A popup over everything, whose one button starts it. It takes the place of an earlier one.
    void ShowError(const std::string& textKey);
    void ShowCannotSave(const std::string& fileAndReason);

    // For what no new start can cure. From now on this is the only message, and its button ends the game.
    void EndWith(PlatformDialog::Message message);
    bool ShowEndIfCome();

    bool InBackgroundDelay = false;  // The line may have been cut by a stay in the background.
    bool CancelReinit = false;       // Set before another screen is shown: the next pause does not count.

private:
    Task WatchLifeline(int pipe);
    void OnPause();
    void OnResume();
    void CheckSignOut();

    std::optional<PlatformDialog::Message> _end;
    bool _inBackground = false, _gameServiceAuthorized = false;
    Moment _backgroundTime = 0;
    Tasks::Id _delay;
};

}  // namespace client
