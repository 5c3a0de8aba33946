#include "screens/team/classes/MCPanel.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/base/BuildingsManager.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Durations.h"
#include "ui/text/Markup.h"
#include "ui/widgets/Controls.h"

namespace client {

namespace {
std::string ColoredRarityName(int rarity) {
    const tables::RarePlayer* row = Game::Parameters().PlayersProgress.GetPlayerRarityById(rarity);
    return Colored(row ? Localization::Get(row->Alias).String : "", RarityColor(rarity));
}
}  // namespace

BuildingStep NextStepOf(vamra::BuildingBonusType bonus, std::optional<int> value) {
    const Building* building = Game::State().BuildingsManager().GetBuildingByBonus(bonus);
    if (!building) return {};
    const auto* next =
        value ? building->GetUpgradeForNextBonus(bonus, *value) : building->GetUpgradeForNextBonus(bonus);
    if (!next) return {};
    return {building->Id(), next->Level, Localization::Get(building->Name()).String};
}

void MCPanel::Describe(Description& d) {
    d.FIELDS(_startButton, _skipPanel, _skipButton, _timer, _completeButton, _lockedButton, _blockLabel, _duration,
             _progress, _masteredLayout, _blockedLayout, _readyLayout, _startSound, _skipSound, _completeSound);
}

void MCPanel::SetPlayer(PlayerPtr player) {
    _startButton->OnClick.Add(this, &MCPanel::OnStartClick);
    _skipButton->OnClick.Add(this, &MCPanel::OnSkipClick);
    _completeButton->OnClick.Add(this, &MCPanel::OnCompleteClick);
    _lockedButton->OnClick.Add(this, &MCPanel::OnLockedButtonClick);
    _player = std::move(player);
    UpdateState(true);
}

void MCPanel::DisablePanel() {
    _player = nullptr;
    Game::Routiner().RemoveOnTimerTick(this);
}

void MCPanel::UpdateState(bool forceUpdate) {
    using enum MCPanelState;
    _availabilityStatus = tables::McAvailabilityStatus::Available;
    const MCPanelState state = _player->MasterClassType() != McType() ? CheckAvailability()
                               : _player->IsOnMasterClass()           ? InProgress
                                                                      : TrainComplete;
    if (forceUpdate || state != _currentState) SetState(state);
    if (state == Opened) UpdateTrainPrice();
    _blockedLayout->SetActive(IsLocked());
    UpdateUI();
}

MCPanel::MCPanelState MCPanel::CheckAvailability() {
    using enum tables::McAvailabilityStatus;
    const vamra::BuildingBonusType bonus = tables::GetBuildingBonusTypeForMC(McType());
    _availabilityStatus = Game::Parameters().MasterClassParameters.GetMcAvailabilityStatus(
        McType(), _player->Kicker(), Game::State().BuildingsManager().GetBuildingCurrentBonusValue(bonus));
    if (_availabilityStatus == Available) return MCPanelState::Opened;
    if (const BuildingStep step = NextStepOf(bonus); _availabilityStatus == BlockedByBuilding && step.level > 0) {
        _lockedButton->Label()->Format(Game::AssetsManager().GetSprite(ResourceNames::IconLock), step.name, step.level);
        return MCPanelState::BlockedByBuilding;
    }
    _blockLabel->SetAlias(_availabilityStatus == MaxForRarity ? "master_class_max_for_rarity"
                                                              : "master_class_mastered");
    if (_availabilityStatus == MaxForRarity) _blockLabel->Format(ColoredRarityName(_player->RarityId()));
    return MCPanelState::Blocked;
}

void MCPanel::SetState(MCPanelState state) {
    using enum MCPanelState;
    _currentState = state;
    _startButton->GetObject().SetActive(state == Opened);
    _duration->GetObject().Parent()->SetActive(state == Opened);
    _skipPanel->SetActive(state == InProgress);
    _completeButton->GetObject().SetActive(state == TrainComplete);
    _readyLayout->SetActive(state == TrainComplete);
    _lockedButton->GetObject().SetActive(state == BlockedByBuilding);
    _masteredLayout->SetActive(state == Blocked);
    _startButton->SetButtonEnabled(true);
    _skipButton->SetButtonEnabled(true);
    Game::Routiner().RemoveOnTimerTick(this);
    if (state != InProgress) return;
    Game::Routiner().AddOnTimerTick(this, &MCPanel::OnTimerTick);
    OnTimerTick();
}

void MCPanel::UpdateTrainPrice() {
    const tables::MasterClassParameters& classes = Game::Parameters().MasterClassParameters;
    _startButton->Label()->Format(GetResourceIconBig(PriceResource()),
                                  ToStringNumber(classes.GetTrainPrice(McType(), _player->Kicker())));
    ShowTime(*_duration, classes.GetTrainTime(McType(), _player->Kicker()));
}

bool MCPanel::IsLocked() const {
    return _player->IsMasterClassRewardPending() && _player->MasterClassType() != McType();
}

void MCPanel::OnTimerTick() {
    if (!_player || !_player->IsOnMasterClass()) return;
    const float left = _player->MasterClassTime();
    const int64_t whole = Game::Parameters().MasterClassParameters.GetTrainTime(McType(), _player->Kicker());
    ShowTime(*_timer, static_cast<int64_t>(left));
    _progress->SetFillAmount(1 - left / std::max(left, static_cast<float>(whole)));
    PlayerUtils::ShowSkipPrice(*_skipButton->Label(), "skip_price", vamra::BOOSTERS,
                               _player->FinishMasterClassTrainCost());
}

void MCPanel::OnStartClick() {
    if (!_player || _player->IsMasterClassRewardPending()) return;
    if (!PlayerUtils::TryStartMasterClassPlayer(PlayerPtr(_player), McType())) return;
    PlaySound(_startSound, &GetObject());
    _startButton->SetButtonEnabled(false);
}

void MCPanel::OnSkipClick() {
    if (!_player) return;
    PlayerUtils::TryFinishMasterClass(PlayerPtr(_player), [panel = Weak(this), player = _player](bool isSpent) {
        if (!isSpent || !panel || panel->_player != player) return;
        PlaySound(panel->_skipSound, &panel->GetObject());
        panel->_skipButton->SetButtonEnabled(false);
    });
}

void MCPanel::OnCompleteClick() {
    if (!_player || !PlayerUtils::CompleteTrainingCheck(*_player)) return;
    PlaySound(_completeSound, &GetObject());
    CompleteMc();
}

void MCPanel::CompleteMc() { Game::State().Team().CompleteMasterClassPlayer(*_player); }

void MCPanel::OnLockedButtonClick() {
    const BuildingStep step = NextStepOf(tables::GetBuildingBonusTypeForMC(McType()));
    const auto popup =
        ShowBuildingSkipPopup({"building_required", "mc_need_descr", "later", "go_to_building", "building_lvl"});
    if (!popup) return;
    dynamic_cast<ISkipPopup&>(*popup).TimerLbl().Format(step.name, step.level);
    popup->OnRightClick.Do(popup.Get(), [id = step.id](PopupInfoWindow&) { PlayerUtils::GoToBuilding(id); });
}

}  // namespace client
