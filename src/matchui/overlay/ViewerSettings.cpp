#include "app/Game.h"
#include "matchui/TimedPanel.h"
#include "model/Settings.h"
#include "tables/Parameters.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/WindowsManager.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// Sound, music and view during a match, and the way to its statistics.
class ViewerSettings : public TimedPanel {
public:
    void Describe(Description& d) override {
        TimedPanel::Describe(d);
        d.FIELDS(_soundFxStateLbl, _musicStateLbl, _matchViewLbl, _soundFxStateToggle, _musicStateToggle,
                 _matchViewToggle, _statisticToggle, &ViewerSettings::OnShowStatisticToggleClick);
    }

    void Start() override {
        TimedPanel::Start();
        if (!Game::Inited() || !Game::SoundManager) return;
        Wire(*_soundFxStateToggle, *_soundFxStateLbl, Game::SoundManager->SoundOn(), &OnSoundFxToggleClick);
        Wire(*_musicStateToggle, *_musicStateLbl, Game::SoundManager->MusicOn(), &OnMusicToggleClick);
        Wire(*_matchViewToggle, *_matchViewLbl, Game::Settings().MatchView3D(), &OnMatchViewToggleClick);
        if (Game::Parameters().GlobalParams.Enable3DMatch) return;
        _matchViewLbl->SetText("N / A");
        _matchViewToggle->GetObject().SetActive(false);
    }

private:
    void Wire(ToggleManipulator& toggle, TovikUIText& label, bool state, void (*apply)(bool)) {
        label.SetAlias(state ? "on" : "off");
        toggle.Initialize(state, [label = Weak(&label), apply](bool on) {
            apply(on);
            label->SetAlias(on ? "on" : "off");
        });
    }

    static void OnSoundFxToggleClick(bool state) { Game::SoundManager->SetSoundOn(state); }
    static void OnMusicToggleClick(bool state) { Game::SoundManager->SetMusicOn(state); }

    static void OnMatchViewToggleClick(bool state) {
        if (state == Game::Settings().MatchView3D()) return;
        Game::Settings().SetMatchView3D(state);
        if (ViewerController* viewer = ViewerController::Current()) viewer->ToggleMatchView();
    }

    void OnShowStatisticToggleClick(bool state) {
        constexpr bool POST_TIME = false;
        if (!state) return;
        _statisticToggle->SetIsOn(false);
        Game::WindowsManager().OpenWindow(PrefabNames::MatchStatisticWindow, POST_TIME);
    }

    Weak<TovikUIText> _soundFxStateLbl, _musicStateLbl, _matchViewLbl;
    Weak<ToggleManipulator> _soundFxStateToggle, _musicStateToggle, _matchViewToggle;
    Weak<TovikUIToggle> _statisticToggle;
};
const Registered<ViewerSettings> registeredViewerSettings("ViewerSettings");

}  // namespace
}  // namespace client
