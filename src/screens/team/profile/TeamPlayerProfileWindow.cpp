#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/ui/Toggle.h"
#include "screens/team/classes/MasterClassUI.h"
#include "screens/team/profile/PlayerProfileTrainingPanel.h"
#include "screens/team/profile/PlayerProfileWindow.h"
#include "ui/figures/PlayerRenderer.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The profile of one's own footballer, with training, master classes and his shirt number.
// Arguments: the PlayerPtr; whether to collect a finished master class at once; the tab.
class TeamPlayerProfileWindow : public PlayerProfileWindow {
public:
    using PlayerProfileWindow::Open;
    void Open(const WindowArgs& args) override {
        PlayerProfileWindow::Open(args);
        const bool* forceFinish = args.Find<bool>(1);
        const auto tab = args.Find<int>(2);
        SelectPanel(tab ? *tab : TRAINING, forceFinish && *forceFinish);
    }

    void OnActivateWindow() override { EnableMedkits(true); }

    void Close(bool removeFromStack) override {
        EnableMedkits(false);
        PlayerProfileWindow::Close(removeFromStack);
    }

    std::optional<WindowsConfig> GetConfig() override { return WindowsConfig::Of(_selectedTabIndex); }
    void Configure(const WindowsConfig& config) override { SelectTab(config.Get<int>(0)); }

private:
    static constexpr int TRAINING = 0, MASTER_CLASS = 1, HIGHEST_NUMBER = 99;

    static void EnableMedkits(bool shown) {
        if (const auto hud = Game::WindowsManager().HUD) hud->EnableMedkits(shown);
    }

    PlayerCellType ProfileType() const override { return PlayerCellType::Team; }

    void SubscribeEvents() override {
        using Self = TeamPlayerProfileWindow;
        PlayerProfileWindow::SubscribeEvents();
        ServerEventSystem& server = Game::ServerEventSystem();
        server.Add(ServerCmd::Training, this, &Self::OnTrainingStart);
        server.Add(ServerCmd::McResult, this, &Self::OnMcResult);
        server.Add({ServerCmd::McStart, ServerCmd::McFinishedEvent}, this, &Self::UpdateMasterClasses);
        server.Add(ServerCmd::ChangeKickerNumber, this, &Self::OnNumberChanged);
        EventManager::AddEventListener(
            {InGameEvent::ManagerLevelChange, InGameEvent::UnionPointsCountChange, InGameEvent::ContractsCountChange},
            this, &Self::UpdateMasterClasses);
        Data().TrainingButton->OnValueChanged.Add(this, &Self::OnTabChange);
        Data().SetNumberButton->OnClick.Add(this, &Self::OnChangeNumberClick);
        Data().PlayerNumberInput->OnEndEdit.Add(this, &Self::OnInputEndEdit);
    }

    void UnsubscribeEvents() override {
        PlayerProfileWindow::UnsubscribeEvents();
        EventManager::RemoveEventListeners(this);
        Data().TrainingButton->OnValueChanged.RemoveAll(this);
        Data().SetNumberButton->OnClick.RemoveAll(this);
        Data().PlayerNumberInput->OnEndEdit.RemoveAll(this);
    }

    void Init(const PlayerPtr& player) override {
        PlayerProfileWindow::Init(player);
        Data().MasterClassPanel->SetPlayer(player);
    }

    void SelectPanel(int panelIndex, bool forceFinish) {
        const bool waits = _player->IsMasterClassComplete() && !_player->IsTrainingComplete();
        SelectTab(panelIndex == MASTER_CLASS || waits ? MASTER_CLASS : TRAINING);
        if (forceFinish && _selectedTabIndex == MASTER_CLASS) Data().MasterClassPanel->ForceFinishMc();
    }

    void OnTabChange(bool isTraining) { ShowTab(isTraining ? TRAINING : MASTER_CLASS); }

    void SelectTab(int index) {
        (index == TRAINING ? Data().TrainingButton : Data().MasterClassButton)->SetIsOn(true);
        ShowTab(index);
    }

    void ShowTab(int index) {
        _selectedTabIndex = index;
        Data().TrainingPanel->GetObject().SetActive(index == TRAINING);
        Data().MasterClassPanel->GetObject().SetActive(index == MASTER_CLASS);
        Data().TrainingPanel->UpdateLevelInfo();
    }

    void UpdateMasterClasses() { Data().MasterClassPanel->UpdateState(); }

    void OnTrainingStart(const vamra::TrainKickerResult& result) {
        if (Shows(result.id())) Data().TrainingPanel->OnStartTraining();
    }

    void OnMcResult(const vamra::MasterClassResult& result) {
        if (Shows(result.kicker_id())) Data().MasterClassPanel->OnMcResult();
    }

    void KickerLevelChangeAction() override {
        PlayerProfileWindow::KickerLevelChangeAction();
        UpdateMasterClasses();
    }

    void McCompleteAction() override {
        PlayerProfileWindow::McCompleteAction();
        Data().MasterClassPanel->OnMcComplete();
    }

    void OnChangeNumberClick() { Data().PlayerNumberInput->Focus(); }

    void OnInputEndEdit(const std::string& value) {
        int number = 0;
        const bool isValid = FromText(value, number) && number >= 1 && number <= HIGHEST_NUMBER;
        if (!isValid || number == _player->Number() ||
            !Game::State().Team().ChangePlayerNumber(_player->PlayerId(), number))
            ShowNumber();
    }

    void OnNumberChanged() {
        if (!Data().PlayerNumberInput->IsFocused()) ShowNumber();  // He may be typing the next one.
        Data().Renderer().UpdateAppearance(_player->Kicker());
    }

    int _selectedTabIndex = TRAINING;
};

const Registered<TeamPlayerProfileWindow> registeredTeamProfile("TeamPlayerProfileWindow");

}  // namespace
}  // namespace client
