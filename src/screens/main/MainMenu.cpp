#include "screens/main/MainMenu.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/connection/ServerCmd.h"
#include "app/services/OutsideServices.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/competitions/LeagueManager.h"
#include "model/shop/ReferralsManager.h"
#include "platform/system/Desktop.h"
#include "ui/SharedFlows.h"
#include "ui/hints/Tooltips.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {
const Registered<MainMenu> registeredMainMenu("MainMenu");

// nullptr: the entry does not lead to a web page.
const std::string* AddressOfEntry(std::string_view name) {
    const auto& paths = Game::InternalSettings().Paths;
    if (name == "MenuWiki") return &paths.Wiki;
    if (name == "MenuFB") return &paths.PageFB;
    if (name == "MenuVK") return &paths.PageVK;
    if (name == "MenuTelegram") return &paths.Telegram;
    return name == "MenuSupport" ? &paths.Support : nullptr;
}
}  // namespace

void MainMenu::Describe(Description& d) { d.FIELDS(_buttons, _referralsNotification, _panel, _veil); }

void MainMenu::Awake() {
    _referralsNotification->SetUpdateNotificationAction(SetReferralsNotification);
    for (const auto& button : _buttons) {
        const std::string& name = button->GetObject().name;
        button->OnClick.Do(this, [this, name] { OnButtonClick(name); });
        if (const std::string* address = AddressOfEntry(name)) button->GetObject().SetActive(!address->empty());
    }
}

void MainMenu::SetOpened(bool opened) {
    if (std::exchange(_opened, opened) == opened) return;
    FollowReferrals(*_referralsNotification, opened);
    if (_slide) _slide->Stop();
    const auto show = [this](float part) { ShowAt(part); };
    _slide = StartTween(*this, Change(_shown, opened ? 1.f : 0.f, .22, show).By(Ease::OUT_CUBIC));
}

void MainMenu::HideInstantly() {
    SetOpened(false);
    if (_slide) _slide->Complete();
}

void MainMenu::ShowAt(float opened) {
    _shown = opened;
    for (const auto& part : {_panel, _veil}) {
        part->GetObject().SetActive(opened > 0);
        part->SetBlocksHits(_opened);
    }
    _veil->SetAlpha(opened);
    RectTransform& panel = _panel->Transform();
    panel.SetAnchoredPosition({std::lerp(-panel.Size().x - 60, 24.f, opened), panel.AnchoredPosition().y});
}

void MainMenu::SetReferralsNotification(int& red, int& green, std::string& text) {
    green = !Game::Settings().ShownReferrals();
    red = !green && Game::State().ReferralsManager().HasReward();
    if (red || green) text = NotificationIcon::EXCLAMATION_MARK;
}

void MainMenu::FollowReferrals(NotificationIcon& badge, bool follows) {
    if (!follows) return badge.ClearListeners();
    badge.SetEvents({InGameEvent::ReferralsShown});
    badge.SetServerEvents({ServerCmd::ReferralProgressChanged, ServerCmd::ReferralCollectReward});
    badge.UpdateValues();
}

void MainMenu::OnButtonClick(const std::string& name) {
    OnChoice.Raise();
    WindowsManager& windows = Game::WindowsManager();
    if (name == "MenuSupport")
        HelpshiftHandler::ShowFAQ();
    else if (const std::string* address = AddressOfEntry(name))
        OpenAddress(*address);
    else if (name == "MenuReferrals")
        windows.OpenWindow(PrefabNames::ReferralsWindow);
    else if (name == "MenuSettings")
        windows.OpenWindow(PrefabNames::SettingsWindow);
    else if (name == "MenuReplays")
        windows.OpenWindow(PrefabNames::ReplaysWindow);
    else if (name == "MenuRating" && Game::State().LeagueManager().IsInActiveSeason())
        windows.OpenWindow(PrefabNames::Top100Window);
    else if (name == "MenuRating")
        ShowTooltip("not_in_active_season");
    else if (name == "MenuProfile")
        ShowManagerProfile(false);
    else if (name == "MenuLeave")
        WindowsManager::AskToLeave();
    else
        Log(LogLevel::Info, Format("Action for button '{0}' is undefined", name));
}

}  // namespace client
