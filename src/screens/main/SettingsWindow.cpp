#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "model/Settings.h"
#include "protocol/Values.h"
#include "ui/sound/SoundManager.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/FlagItem.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// Keeps nothing of its own: each opening reads the settings, and each switch stores its change at once.
class SettingsWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_soundToggle, _musicToggle, _notificationsToggle, _languageFlag, _languageName, _languageButton,
                 &SettingsWindow::OnLanguageClick, &SettingsWindow::OnAgreementCancellationButtonClick);
    }

    void OnActivateWindow() override {
        const Settings& settings = Game::Settings();
        _soundToggle->Initialize(settings.SoundOn(), SoundChange);
        _musicToggle->Initialize(settings.MusicOn(), MusicChange);
        _notificationsToggle->Initialize(settings.NotificationsOn(), NotificationsChange);

        if (const LanguageParams* language = Localization::GetLanguageParam(Localization::Language())) {
            _languageFlag->SetFlagID(language->FlagId);
            _languageName->SetText(language->Name);
        }
        _languageButton->SetInteractable(Localization::GetLanguagesParams().size() > 1);
    }

private:
    static void SoundChange(bool on) {
        if (Game::SoundManager) Game::SoundManager->SetSoundOn(on);
    }
    static void MusicChange(bool on) {
        if (Game::SoundManager) Game::SoundManager->SetMusicOn(on);
    }
    static void NotificationsChange(bool on) { Game::Settings().SetNotificationsOn(on); }

    void OnLanguageClick() { Game::WindowsManager().OpenWindow(PrefabNames::LanguageWindow); }

    void OnAgreementCancellationButtonClick() {
        if (const auto dialog = Game::WindowsManager().OpenWindow<PopupDialogWindow>(PrefabNames::PopupWithdrawConsent))
            dialog->OnLeftClick.Add(this, &SettingsWindow::WithdrawConsent);
    }

    // No answer is awaited: the start-up asks for the terms again if the server has heard of it.
    void WithdrawConsent(PopupDialogWindow& dialog) {
        dialog.CloseOnButtonClick = false;
        Game::ServerEventSystem().Request(ServerCmd::AcceptTermsOfUse, protocol::Bool(false));
        Game::Reinit->StartReinit();
    }

    Weak<ToggleManipulator> _soundToggle, _musicToggle, _notificationsToggle;
    Weak<FlagItem> _languageFlag;
    Weak<TovikUIText> _languageName;
    Weak<TovikUIButton> _languageButton;
};

const Registered<SettingsWindow> registeredSettingsWindow("SettingsWindow");

}  // namespace
}  // namespace client
