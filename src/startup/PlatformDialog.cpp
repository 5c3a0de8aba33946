#include "startup/PlatformDialog.h"

#include "app/Game.h"
#include "app/TaskRunner.h"
#include "app/text/Localization.h"
#include "platform/system/Desktop.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client::PlatformDialog {

namespace {
void RunLater(const Button& button, double seconds = 0) { GoDelayed(&Game::World().Root(), seconds, button.action); }

template <class Popup>
Weak<Popup> OpenInGame(const Message& message, const Button& positive) {
    const auto popup = WindowsManager::OpenPopup<Popup>(message.key, [positive] { RunLater(positive); },
                                                        {.persistent = true, .openSound = ResourceNames::NopeSound});
    if (!popup) return popup;
    popup->SetHeader(message.titleKey);
    if (!message.detail.empty()) popup->UiText().Format(Literal(message.detail));
    popup->RightButtonText().SetAlias(positive.key);
    return popup;
}

void OpenSystemBox(const Message& message, const std::vector<Button>& buttons) {
    std::vector<std::string> labels;
    for (const Button& button : buttons) labels.push_back(Localization::Get(button.key).String);
    const auto pressed = ShowModalBox(Localization::Get(message.titleKey).String,
                                      Localization::Format(message.key, message.detail), labels);
    RunLater(buttons[pressed.value_or(0)], pressed ? 0 : 5);  // Where there is no box either, nobody sets the pace.
}
}  // namespace

void Show(const Message& message, Button positive) {
    if (!OpenInGame<PopupInfoWindow>(message, positive)) OpenSystemBox(message, {positive});
}

void Show(const Message& message, Button positive, Button negative) {
    const auto popup = OpenInGame<PopupDialogWindow>(message, positive);
    if (!popup) return OpenSystemBox(message, {positive, negative});
    popup->BackIsActive = false;  // The other button may do more than decline.
    popup->LeftButtonText().SetAlias(negative.key);
    popup->OnLeftClick.Do(popup.Get(), [negative](PopupDialogWindow&) { RunLater(negative); });
}

void Dismiss() {
    if (const auto popup = Game::WindowsManager().GetPersistentPopup()) popup->Close(true);
}

}  // namespace client::PlatformDialog
