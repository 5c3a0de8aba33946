/*
 * Shows the message in the game's popup and falls back to a system box when no popup opens. Both
 * ways hand the callback to GoDelayed on the root object.
 */
#include "app/services/PlatformDialog.h"

#include "app/Game.h"
#include "app/TaskRunner.h"
#include "platform/system/Desktop.h"
#include "ui/text/Localization.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

void PlatformDialog::Show(const std::string& title, const std::string& message, const std::string& button,
                          std::function<void()> onClose) {
    Object& owner = Game::World().Root();
    // The callback is copied here because the fallback below still needs it when no popup comes.
    const auto popup = WindowsManager::OpenPopup(message, [&owner, onClose] { GoDelayed(&owner, 0, onClose); },
                                                 {.persistent = true, .openSound = ResourceNames::NopeSound});
    if (popup) {
        popup->SetHeader(title);
        popup->RightButtonText().SetAlias(button);
        return;
    }
    const bool isSeen = ShowModalBox(Localization::Get(title).String, Localization::Get(message).String,
                                     {Localization::Get(button).String})
                            .has_value();
    // With no answer from a box the delay is 5 instead of 0, so a retry that keeps failing does
    // not spin.
    GoDelayed(&owner, isSeen ? 0 : 5, std::move(onClose));  // Where there is no box either, nobody sets the pace.
}

}  // namespace client
