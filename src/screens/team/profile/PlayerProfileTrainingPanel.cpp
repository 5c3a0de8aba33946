#include "screens/team/profile/PlayerProfileTrainingPanel.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "screens/team/profile/PlayerSkillItem.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/NotificationIcon.h"

namespace client {

static const Registered<PlayerProfileTrainingPanel> registeredTrainingPanel("PlayerProfileTrainingPanel");

void PlayerProfileTrainingPanel::Describe(Description& d) {
    d.FIELDS(_trainingNotification, _trainingActiveIcon, _pointsLabel, _pointsValue, _pointsValueStyle, _levelText,
             _playerLevelInfo, _levelBar, _playerAgeInfo, _positionName, _skillItems, _buttons, _trainButton,
             _saveButton, _buttonTimerBg, _buttonTimerText, _positionItem, _combinationItem, _rarityItem, _talentItem,
             _perksItem, _blockForRarityText, _rarityLevelBonus, _perksLevelBonus, _trainButtonSound,
             _cancelButtonSound, _skipButtonSound, _saveButtonSound, &PlayerProfileTrainingPanel::OnTrainButtonClick,
             &PlayerProfileTrainingPanel::OnSaveButtonClick);
}

void PlayerProfileTrainingPanel::Awake() {
    _levelText->ChangeLevel.Add(this, &PlayerProfileTrainingPanel::UpdateLevelInfo);
    for (const auto& row : _skillItems) row->OnPointPlaced.Add(this, &PlayerProfileTrainingPanel::OnPlusClick);
}

void PlayerProfileTrainingPanel::Init(PlayerCellType type, PlayerPtr player) {
    DisablePanel();
    _type = type;
    _player = std::move(player);
    UpdateLevelInfo();
    ShowPerson();
    const auto skills = GetSkillsForPosition(_player->Position());
    for (size_t i = 0; i < skills.size(); ++i) _skillItems.at(i)->Init(skills[i], _player);
    ShowTrainingState();
}

void PlayerProfileTrainingPanel::DisablePanel() {
    _player = nullptr;
    Game::Routiner().RemoveOnTimerTick(this);
}

void PlayerProfileTrainingPanel::UpdateLevelInfo() {
    if (!_player) return;
    _levelText->SetPlayer(*_player);
    _levelText->SetBest11Mark(_type != PlayerCellType::BuyPlayer &&
                              ContainInBest11(_player->PlayerId(), Game::State().Team().TeamList()));
    const int most = std::max({_player->MaxLevelCurrent(), _player->Level(), 1});
    _playerLevelInfo->Format(_player->Level(), most);
    _levelBar->SetFillAmount(static_cast<float>(_player->Level()) / static_cast<float>(most));
    _playerAgeInfo->SetAlias(_player->IsRetired() ? "profile_veteran" : "profile_age");
    _playerAgeInfo->Format(_player->Age());
}

void PlayerProfileTrainingPanel::ShowPerson() {
    _positionItem->SetPosition(_player->Position());
    _combinationItem->SetPosition(_player->CombinationPosition());
    _positionName->SetAlias("hint_" + base::ToText(_player->Position()));
    _talentItem->SetTalent(_player->Talent());
    _rarityItem->SetRarity(_player->RarityId());
    _rarityLevelBonus->SetBonus(_player->AdditionalLevelForRarity());
    _perksLevelBonus->SetBonus(_player->AdditionalLevelForPerk());
    _blockForRarityText->SetActive(!_perksItem->UpdatePerks(*_player, true));
}

void PlayerProfileTrainingPanel::ShowTrainingState() {
    const bool isOwn = _type == PlayerCellType::Team;
    const bool hasPoints = isOwn && _player->IsTrainingComplete(), trains = isOwn && _player->IsOnTraining();
    Game::Routiner().RemoveOnTimerTick(this);
    _buttons->SetActive(isOwn);
    _pointsLabel->SetActive(hasPoints);
    _playerLevelInfo->GetObject().SetActive(!hasPoints);
    _saveButton->GetObject().SetActive(hasPoints);
    _buttonTimerBg->SetActive(trains);
    _trainingActiveIcon->SetActive(trains);
    _trainingNotification->SetValue(hasPoints ? 1 : 0, 0, hasPoints ? NotificationIcon::EXCLAMATION_MARK : "");
    for (const auto& row : _skillItems) row->SetAddSkillEnabled(hasPoints);
    if (hasPoints) return SetSkillPoints();
    if (!trains) return SetTrainButton();
    _trainButton->SetButtonEnabled(true);
    _trainButton->SetButtonType(WindowButtonType::Green);
    Game::Routiner().AddOnTimerTick(this, &PlayerProfileTrainingPanel::OnTimerTick);
    OnTimerTick();
}

void PlayerProfileTrainingPanel::SetTrainButton() {
    _trainButton->SetButtonEnabled(!Game::State().Team().IsTrainingAsked(*_player));
    _trainButton->SetButtonType(WindowButtonType::Blue);
    TovikUIText& label = *_trainButton->Label();
    label.SetAlias(_player->IsMaxLevelCurrent() ? "max_player_lvl" : "start_training");
    if (_player->IsMaxLevelCurrent()) return _trainButton->SetDisabledInteractable();
    label.Format(GetResourceIconNormal(vamra::XP), ToStringNumber(_player->GetTrainCost()));
}

void PlayerProfileTrainingPanel::OnTimerTick() {
    if (!_player || !_player->IsOnTraining()) return;
    ShowTime(*_buttonTimerText, static_cast<int64_t>(_player->TrainingTime()));
    PlayerUtils::ShowSkipPrice(*_trainButton->Label(), "finish_with_currency", vamra::BOOSTERS,
                               _player->FinishTrainingCost());
}

void PlayerProfileTrainingPanel::OnEndTraining() {
    ShowTrainingState();
    // The badge's animation brings the new level, where it is seen.
    IsEnabled() ? _levelText->UpdateLevelWithAnimation() : UpdateLevelInfo();
}

void PlayerProfileTrainingPanel::SetSkillPoints() {
    _skillPointsLeft = _player->SkillPoints();
    _trainButton->Label()->SetAlias("cancel");
    _trainButton->SetButtonType(WindowButtonType::Blue);
    CheckPoints();
}

void PlayerProfileTrainingPanel::CheckPoints() {
    _pointsValue->SetText(ToText(_skillPointsLeft));
    _pointsValueStyle->SetCurStyleName(_skillPointsLeft > 0 ? "Good" : "Muted");
    _trainButton->SetButtonEnabled(_skillPointsLeft < _player->SkillPoints());
    _saveButton->SetButtonEnabled(_skillPointsLeft == 0);
    for (const auto& row : _skillItems) row->SetButtonEnabled(_skillPointsLeft > 0 && !row->IsFull());
}

void PlayerProfileTrainingPanel::OnPlusClick() {
    --_skillPointsLeft;
    CheckPoints();
    if (_skillPointsLeft == 0 && !IsTutorialComplete()) Tutor().EndPlayerSkillsState();
}

void PlayerProfileTrainingPanel::OnTrainButtonClick() {
    const PlayerPtr player = _player;
    if (!player) return;
    if (player->IsOnTraining())
        return PlayerUtils::TryFinishTraining(player, [panel = Weak(this), player](bool isSpent) {
            if (isSpent && panel && panel->_player == player) panel->WaitForAnswer(panel->_skipButtonSound);
        });
    if (!player->IsTrainingComplete()) {
        if (PlayerUtils::TryTrainPlayer(player)) WaitForAnswer(_trainButtonSound);
        return;
    }
    PlaySound(_cancelButtonSound, &GetObject());
    for (const auto& row : _skillItems) row->ResetPoints();
    SetSkillPoints();
}

void PlayerProfileTrainingPanel::OnSaveButtonClick() {
    if (!_player || !PlayerUtils::CompleteTrainingCheck(*_player)) return;
    for (const auto& row : _skillItems) row->ApplyPoints();
    _player->ResetSkillPoints();
    WaitForAnswer(_saveButtonSound);
    Game::State().Team().UpdatePlayerSkills(*_player);
}

void PlayerProfileTrainingPanel::WaitForAnswer(ResourceNames sound) {
    PlaySound(sound, &GetObject());
    _trainButton->SetButtonEnabled(false);
    _saveButton->SetButtonEnabled(false);
}

void PlayerProfileTrainingPanel::OnAged() {
    UpdateLevelInfo();
    ShowPerson();
    for (const auto& row : _skillItems) row->Refresh();
    if (!_player->IsTrainingComplete()) ShowTrainingState();  // Else he is placing the points.
}

void PlayerProfileTrainingPanel::UpdateSkills() {
    for (const auto& row : _skillItems) row->UpdateNewSkill();
    ShowTrainingState();
    UpdateLevelInfo();
}

}  // namespace client
