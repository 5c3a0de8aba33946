#pragma once

#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCell.h"

namespace client {

class NotificationIcon;
class PlayerSkillItem;

// What a footballer is and can do. For one's own it is also where he trains: start, wait or skip, place the points,
// save. Points that are not saved are back when it is filled again.
class PlayerProfileTrainingPanel : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void Init(PlayerCellType type, PlayerPtr player);
    void DisablePanel();

    void OnStartTraining() { ShowTrainingState(); }
    void OnEndTraining();
    void UpdateSkills();  // They were saved.
    void OnAged();
    void OnMcComplete() { Init(_type, PlayerPtr(_player)); }  // A new rarity changes nearly all that is shown.
    void UpdateLevelInfo();

private:
    void ShowPerson();
    void ShowTrainingState();
    void SetTrainButton();
    void SetSkillPoints();
    void CheckPoints();
    void OnTimerTick();
    void OnPlusClick();
    void OnTrainButtonClick();
    void OnSaveButtonClick();
    void WaitForAnswer(ResourceNames sound);

    Weak<NotificationIcon> _trainingNotification;
    Weak<Object> _trainingActiveIcon, _pointsLabel, _buttons, _buttonTimerBg, _blockForRarityText;
    Weak<PlayerLevelItem> _levelText;
    Weak<TovikUIText> _pointsValue, _buttonTimerText, _playerLevelInfo, _playerAgeInfo, _positionName;
    Weak<UIColorStyle> _pointsValueStyle;
    Weak<Image> _levelBar;
    std::vector<Weak<PlayerSkillItem>> _skillItems;
    Weak<WindowButton> _trainButton, _saveButton;
    Weak<PositionItem> _positionItem, _combinationItem;
    Weak<RarityItem> _rarityItem;
    Weak<TalentItem> _talentItem;
    Weak<PerksItem> _perksItem;
    Weak<PlayerLevelBonusItem> _rarityLevelBonus, _perksLevelBonus;
    ResourceNames _trainButtonSound = ResourceNames::Click2Sound, _cancelButtonSound = ResourceNames::ClickSound;
    ResourceNames _skipButtonSound = ResourceNames::TapCountrySound, _saveButtonSound = ResourceNames::CompleteSound;

    PlayerCellType _type = PlayerCellType::Undefined;
    PlayerPtr _player;
    int _skillPointsLeft = 0;
};

}  // namespace client
