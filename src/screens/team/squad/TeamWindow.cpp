#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/competitions/Flows.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"
#include "ui/cards/lists/TeamPanel.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The squad as cards, and the way to its lineup.
class TeamWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_teamPanel, _badge, _count, &TeamWindow::OnFormationClickTop);
    }

    void Awake() override {
        using enum ServerCmd;
        _badge->SetUpdateNotificationAction(
            [](int& red, int&, std::string&) { red = Game::State().Team().GetAvailableTrainingPlayersCount(); });
        _badge->SetServerEvents(
            {SellKicker, Training, KickerLvlChangeEvent, McFinishedEvent, McComplete, UpdateKicker});
    }

    void Open() override { Open({}); }

    void Open(const WindowArgs& args) override {
        Window::Open(args);
        _teamPanel->Init(Game::State().Team().SortedByPosition());
    }

    void ReOpen(const WindowArgs& args) override {
        Window::ReOpen(args);
        _teamPanel->ReInit(Game::State().Team().SortedByPosition());
    }

    void OnActivateWindow() override {
        if (!Game::Inited()) return;
        EnableMedkits(true);
        ShowTeam();
        _badge->UpdateValues();
    }

    void Close(bool removeFromStack) override {
        EnableMedkits(false);
        Window::Close(removeFromStack);
    }

private:
    static void EnableMedkits(bool shown) {
        if (const auto hud = Game::WindowsManager().HUD) hud->EnableMedkits(shown);
    }

    void ShowTeam() {
        const PlayerTeam& team = Game::State().Team();
        _count->Format(team.PlayersCount(), Game::Parameters().PlayersGenerationParams.Options.PlayersTransferLimit);
    }

    void OnFormationClickTop() { OpenTeamBuilder(BuilderType::Team); }

    Weak<TeamPanel> _teamPanel;
    Weak<NotificationIcon> _badge;
    Weak<TovikUIText> _count;
};

const Registered<TeamWindow> registeredTeamWindow("TeamWindow");

}  // namespace
}  // namespace client
