#pragma once

#include "app/assets/ResourceNames.h"
#include "model/squad/PlayerList.h"
#include "platform/input/PointerEvents.h"
#include "ui/hints/MiniPlayerProfileHint.h"

namespace platform {
class Animator;
class Image;
}  // namespace platform

namespace client {

class BaseShirtItem;
class FlagItem;
class NewPlayerIndicator;
class PerksItem;
class PlayerHead;
class PlayerLevelItem;
class PositionItem;
class RarityItem;
class TalentItem;
class TovikUIText;
class UIColorStyle;
class Window;
class WindowButton;

enum class PlayerCellType { Undefined, BuyPlayer, SellPlayer, Team, Opponent, TeamBuilder };
enum class PlayerStatusGlowColor { Off, Selected, Drag, SmallProblem, BigProblem };  // Also the index of its colour.

// The widgets of a footballer's card, each found by its name. A card may lack all but the strength badge, and those
// that its own variant fills.
class PlayerCellData : public Component {
public:
    void Describe(Description& d) override;

    Weak<Animator> HintAnimator;  // With the clips "PlayerCell".
    Weak<client::FlagItem> FlagItem;
    Weak<TovikUIText> NameText, AgeText;
    Weak<client::PositionItem> PositionItem, CombinationItem;
    Weak<client::TalentItem> TalentItem;
    Weak<PerksItem> PerksGroup;
    Weak<Image> RarityBg;
    Weak<PlayerLevelItem> LevelItem;
    Weak<BaseShirtItem> PlayerShirt;
    Weak<client::PlayerHead> PlayerHead;
    Weak<UIColorStyle> StatusColor, Shade;
    client::MiniProfileHintData MiniProfileHintData;

    Weak<WindowButton> Button;
    Weak<client::RarityItem> RarityItem;  // In the button's place on a card that has nothing to do.
    Weak<Object> ButtonTimerBg;
    Weak<TovikUIText> ButtonTimerText;

    Weak<Object> YellowCardObj, RedCardObj, RedYellowCardObj, SubstInObj, SubstOutObj;
    Weak<Object> InjuryObj, LightInjuryObj, HeavyInjuryObj;  // The first holds whatever tells of an injury.
    Weak<TovikUIText> InjuryTypeText, TimerText;

    Weak<Object> FirstBonus;
    Weak<TovikUIText> FirstBonusValue;
    Weak<UIColorStyle> CurrentTrainingBgStyle, CurrentTrainingLabelStyle;
    Weak<Object> CurrentTrainingBg;
    Weak<TovikUIText> CurrentTrainingLabel;
    Weak<NewPlayerIndicator> NewPlayerIndicatorObject;

    ResourceNames ClickSound = ResourceNames::ClickSound, TrainSound = ResourceNames::Click2Sound;
    ResourceNames BoostSound = ResourceNames::TapCountrySound, BuySound = ResourceNames::TapCountrySound;
    ResourceNames SellSound = ResourceNames::TapCountrySound;
};

// What all cards of a footballer share: who he is, his strength, his injury, his bookings and the glow. A tap opens his
// profile. It follows the server and the clock only while it is enabled.
class PlayerCell : public Component, public PointerClickHandler {
public:
    void OnEnable() override;
    void OnDisable() override;
    void OnPointerClick(PointerEventData& data) override;

    virtual PlayerCellType CellType() const { return PlayerCellType::Undefined; }
    virtual void Init(PlayerPtr player);
    const PlayerPtr& Player() const { return _player; }
    void ClearPlayer() { _player = nullptr; }
    PlayerCellData& Data() const { return *Weak(Get<PlayerCellData>()); }

    void UpdateLevelItem();
    void SetupLevelItem(const PlayerList& best11);
    PlayerStatusGlowColor CurrentGlowStatus() const { return _glowStatus; }
    void SetStyle(PlayerStatusGlowColor status);
    void SetupPerks();
    void SetupCards();  // Only while a lineup builder is open that shows them.
    void HideInjury();
    void UpdateInjury();
    void ShowPlayerProfileWindow(bool forceFinishMc);
    void ShowMiniProfile();

    // What a list tells the lineup builder's cards.
    virtual void SetPlayerPlaced(bool) {}
    virtual void SetInOutStatus(PlayerCellSubstitute) {}

protected:
    virtual void OnButtonClick() {}
    virtual void SetupComponents();  // Hides all that only some variants show.
    virtual void SetupInjuries();
    virtual void SetupInjuryVisuals();
    virtual void OnTimerTick();
    virtual void SetupButton() {}
    void SetButtonToFullSize();
    void SetButtonBesideTimer();
    void SetupNewPlayerIndicator();
    void ShowShirt(const vamra::Tshirt& shirt);
    void StartTicking();
    void StopTicking();
    void SubscribeInjuryUpdate();
    void UnsubscribeInjuryUpdate();

    PlayerPtr _player;

private:
    void ShowPerson();
    void OnInjuryUpdate(const vamra::InjuryKicker& news);
    void OnHealInjury(const vamra::HealInjuryResponse& heal);

    PlayerStatusGlowColor _glowStatus = PlayerStatusGlowColor::Off;
};

struct PlayerProfileWindowBuilder {
    // The profile that belongs to a kind of card; none for an opponent's.
    static Weak<Window> Open(PlayerCellType type, const PlayerPtr& player, bool forceFinishMc = false);
};

// A portrait with strength and family name, for lineups that are only looked at.
class PlayerCellShort : public Component {
public:
    void Describe(Description& d) override;
    void Setup(const client::Player& player, const vamra::Tshirt& shirt, const PlayerList& list);

private:
    Weak<PlayerLevelItem> _lvl;
    Weak<TovikUIText> _lastName;
    Weak<BaseShirtItem> _shirt;
    Weak<PlayerHead> _head;
    Weak<Image> _bg;
};

}  // namespace client
