#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "platform/animation/Animator.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/TutorialElement.h"

namespace client {
namespace {

// The card of one's own squad. Its button does what he needs next: heal, collect, hurry or train.
class TeamPlayerCell : public PlayerCell, public QueuingButton {
public:
    PlayerCellType CellType() const override { return PlayerCellType::Team; }

    void OnEnable() override {
        PlayerCell::OnEnable();
        ServerEventSystem& server = Game::ServerEventSystem();
        server.Add(ServerCmd::Training, this, &TeamPlayerCell::OnStartTraining);
        server.Add(ServerCmd::KickerLvlChangeEvent, this, &TeamPlayerCell::OnEndTraining);
        server.Add(ServerCmd::McFinishedEvent, this, &TeamPlayerCell::OnMasterClassTrainEnd);
        Data().LevelItem->ChangeLevel.Add(this, &TeamPlayerCell::ChangeLevelFromAnimation);
    }

    void OnDisable() override {
        Data().LevelItem->ChangeLevel.RemoveAll(this);
        Game::ServerEventSystem().Remove(this);
        PlayerCell::OnDisable();
    }

    std::optional<ServerCmd> QueuedCommand() const override {
        return _player && CurrentState() == State::Idle ? std::optional(ServerCmd::Training) : std::nullopt;
    }

    void Init(PlayerPtr player) override {
        PlayerCell::Init(std::move(player));
        SetupButton();
        SetupNewPlayerIndicator();
        MarkForTutorial();
    }

private:
    enum class State { Injured, TrainingFinished, MasterClassFinished, Training, MasterClass, Idle };

    State CurrentState() const {
        if (_player->IsInjured()) return State::Injured;
        if (_player->IsTrainingComplete()) return State::TrainingFinished;
        if (_player->IsMasterClassComplete()) return State::MasterClassFinished;
        if (_player->IsOnTraining()) return State::Training;
        return _player->IsOnMasterClass() ? State::MasterClass : State::Idle;
    }

    void MarkForTutorial() {
        GetObject().tag.clear();
        if (IsTutorialComplete() || Tutor().TargetPlayer() != _player) return;
        GetObject().tag = Tutor().IsHelpStateNow() ? TutorialController::MC_TRAINING_PLAYER_CELL
                                                   : TutorialController::TRAINING_PLAYER_CELL;
        if (!Get<TutorialUIElement>()) GetObject().Add<TutorialUIElement>().SetCurGraphic(Data().RarityBg.Get());
    }

    void SetupButton() override {
        StopTicking();
        Data().CurrentTrainingBg->SetActive(false);
        switch (CurrentState()) {
            case State::Injured:
                return SetTimerButton();
            case State::TrainingFinished:
                SetTrainingState();
                return SetCollectButton();
            case State::MasterClassFinished:
                SetMasterClassState();
                return SetCollectButton();
            case State::Training:
                SetTrainingState();
                return SetTimerButton();
            case State::MasterClass:
                SetMasterClassState();
                return SetTimerButton();
            case State::Idle:
                return SetTrainButton();
        }
    }

    void SetTrainingState() { ShowState("training_state", "Good", "OnGood"); }
    void SetMasterClassState() { ShowState("master_class_state", "MasterClass", "OnMasterClass"); }

    void ShowState(const char* key, const char* ground, const char* letters) {
        const PlayerCellData& data = Data();
        data.CurrentTrainingBg->SetActive(true);
        data.CurrentTrainingBgStyle->SetCurStyleName(ground);
        data.CurrentTrainingLabelStyle->SetCurStyleName(letters);
        data.CurrentTrainingLabel->SetAlias(key);
    }

    TovikUIText& ShowButton(WindowButtonType type, const char* key) {
        Data().Button->SetButtonType(type);
        Data().Button->Label()->SetAlias(key);
        return *Data().Button->Label();
    }

    void SetCollectButton() {
        SetButtonToFullSize();
        ShowButton(WindowButtonType::Green, "increase_player");
    }

    void SetTrainButton() {
        SetButtonToFullSize();
        if (_player->IsMaxLevelCurrent()) {
            ShowButton(WindowButtonType::Blue, "max_player_lvl");
            return Data().Button->SetDisabledInteractable();
        }
        ShowButton(WindowButtonType::Blue, "start_training")
            .Format(GetResourceIconNormal(vamra::XP), ToStringNumber(_player->GetTrainCost()));
        if (Game::State().Team().IsTrainingAsked(*_player)) Data().Button->SetButtonEnabled(false);
    }

    void SetTimerButton() {
        _player->IsInjured() ? SetButtonToFullSize() : SetButtonBesideTimer();
        StartTicking();
        OnTimerTick();
    }

    void OnTimerTick() override {
        if (!_player) return StopTicking();
        switch (CurrentState()) {
            case State::Injured:
                PlayerCell::OnTimerTick();
                return ShowPrice("heal_price", vamra::MEDKIT, _player->MedkitsForHeal());
            case State::Training:
                return ShowWait(_player->TrainingTime(), _player->FinishTrainingCost());
            case State::MasterClass:
                return ShowWait(_player->MasterClassTime(), _player->FinishMasterClassTrainCost());
            default:
                return StopTicking();
        }
    }

    void ShowWait(float seconds, int64_t price) {
        ShowTime(*Data().ButtonTimerText, static_cast<int64_t>(seconds));
        ShowPrice("skip_price", vamra::BOOSTERS, price);
    }

    void ShowPrice(const char* key, vamra::ResourceType type, int64_t price) {
        Data().Button->SetButtonType(WindowButtonType::Green);
        PlayerUtils::ShowSkipPrice(*Data().Button->Label(), key, type, price);
    }

    bool Shows(int id) const { return _player && _player->PlayerId() == id; }

    void OnStartTraining(const vamra::TrainKickerResult& result) {
        if (Shows(result.id())) SetupButton();
    }

    void OnEndTraining(const vamra::TrainingCompleteResult& result) {
        if (!Shows(result.kicker().id())) return;
        SetupButton();
        Data().LevelItem->UpdateLevelWithAnimation();
        Data().HintAnimator->SetTrigger("ChangeLevel");
    }

    void ChangeLevelFromAnimation() {
        if (_player) UpdateLevelItem();
    }

    void OnMasterClassTrainEnd(const vamra::MasterClassTimeEndResult& end) {
        if (Shows(end.kicker_id())) SetupButton();
    }

    void OnButtonClick() override {
        if (!_player) return Log(LogLevel::Warning, "OnButtonClick WARNING - _player is NULL!");
        const PlayerPtr player = _player;
        const auto onBoost = [card = Weak(this), player](bool isSpent) {
            if (isSpent && card && card->_player == player) card->WaitForAnswer(card->Data().BoostSound);
        };
        switch (CurrentState()) {
            case State::Injured:
                if (PlayerUtils::TryHealPlayer(player)) WaitForAnswer(ResourceNames::CompleteSound);
                return;
            case State::TrainingFinished:
                return Collect(false);
            case State::MasterClassFinished:
                return Collect(true);
            case State::Training:
                return PlayerUtils::TryFinishTraining(player, onBoost);
            case State::MasterClass:
                return PlayerUtils::TryFinishMasterClass(player, onBoost);
            case State::Idle:
                if (PlayerUtils::TryTrainPlayer(player)) WaitForAnswer(Data().TrainSound);
        }
    }

    void Collect(bool forceFinishMc) {
        if (!PlayerUtils::CompleteTrainingCheck(*_player)) return;
        PlaySound(Data().ClickSound, &GetObject());
        ShowPlayerProfileWindow(forceFinishMc);
    }

    void WaitForAnswer(ResourceNames sound) {
        PlaySound(sound, &GetObject());
        StopTicking();
        Data().Button->SetButtonEnabled(false);
    }
};

const Registered<TeamPlayerCell> registeredTeamCell("TeamPlayerCell");

}  // namespace
}  // namespace client
