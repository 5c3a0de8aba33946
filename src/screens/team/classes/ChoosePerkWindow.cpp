#include "app/Game.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Toggle.h"
#include "screens/team/classes/MCPanel.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Popups.h"

namespace client {
namespace {

// One offered perk, or the building level that would reveal it.
class PerkCard : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_perk, _perkName, _perkDescription, _lockIcon, _topBonus, _gain, _toggle, _group);
    }

    platform::Toggle& Toggle() const { return *_toggle; }
    PerkLevel Offer() const { return _perk->Perk(); }

    void SetPerk(PerkLevel perk, const Player& player) {
        SetOpen(true);
        _perk->SetPerk(perk);
        _perkName->SetAlias(base::ToText(perk.First));
        _perkName->Format(perk.Second);
        _perkDescription->SetAlias(base::ToText(perk.First) + "_desc");
        const int gain = CalcTopBonusDelta(player);
        _gain->SetActive(gain > 0);
        _topBonus->SetBonus(gain);
    }

    void SetLock(int startBonusValue) {
        SetOpen(false);
        _gain->SetActive(false);
        const BuildingStep step = NextStepOf(vamra::CHOICE_PERK_COUNT, startBonusValue);
        _perkName->SetAlias(step.level > 0 ? "building_lvl" : "perk_locked");
        if (step.level > 0) _perkName->Format(step.name, step.level);
        _perkDescription->SetAlias("need_building_update");
    }

    void Appear(double delay) {
        StopTweens(*this);
        _group->SetAlpha(0);
        StartTween(*this, FadeTo(*_group, _toggle->InteractableFlag() ? 1 : .7f, .25).Delay(delay));
    }

    void HideIfNeeds() {
        if (!_toggle->IsOn()) StartTween(*this, FadeTo(*_group, 0, .08));
    }

private:
    void SetOpen(bool open) {
        _perk->GetObject().SetActive(open);
        _lockIcon->SetActive(!open);
        _toggle->SetInteractable(open);
    }

    // The next level of a perk takes the place of the one that he has.
    int CalcTopBonusDelta(const Player& player) const {
        const auto& bonuses = Game::Parameters().PlayersProgress.BonusForPerkLevel;
        const auto own = player.GetPerk(Offer().First);
        return tables::Entry(bonuses, Offer().Second - 1) - (own ? tables::Entry(bonuses, own->Second - 1) : 0);
    }

    Weak<PerkItem> _perk;
    Weak<TovikUIText> _perkName, _perkDescription;
    Weak<Object> _lockIcon, _gain;
    Weak<PlayerLevelBonusItem> _topBonus;
    Weak<platform::Toggle> _toggle;
    Weak<CanvasGroup> _group;
};

// After a perk master class: up to three offers, and his perks as they would be. Argument: the PlayerPtr.
class ChoosePerkWindow : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_perkCards, _perks, _owner);
    }

    void Awake() override {
        PopupDialogWindow::Awake();
        for (const auto& card : _perkCards)
            card->Toggle().OnValueChanged.Do(this, [this, card](bool isOn) {
                if (isOn) PerkOnSelected(*card);
            });
    }

    using PopupDialogWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        _player = args.Get<PlayerPtr>(0);
        _owner->Format(Literal(_player->LastName()));
        FillPerkCards();
        _perkCards.at(MIDDLE)->Toggle().SetIsOn(true);
        PerkOnSelected(*_perkCards[MIDDLE]);
        RightButton().SetButtonEnabled(true);
    }

    void ReOpen(const WindowArgs& args) override { Open(args); }

    void RightButtonClick() override {
        if (!PlayerUtils::CompleteTrainingCheck(*_player)) return;
        RightButton().SetButtonEnabled(false);
        Game::State().Team().CompleteMasterClassPlayer(*_player, _selectedPerkCard->Offer());
        PlaySound(ResourceNames::CompleteSound, &GetObject());
        PopupDialogWindow::RightButtonClick();
    }

private:
    static constexpr size_t MIDDLE = 1;

    void BeginClosing() override {
        PopupDialogWindow::BeginClosing();
        for (const auto& card : _perkCards) card->HideIfNeeds();
    }

    // The club's base opens the middle card first, then the others from the left.
    void FillPerkCards() {
        const auto& offers = _player->MasterClassPerks();
        const size_t count = std::min(offers.size(), _perkCards.size());
        const size_t first = count == _perkCards.size() ? 0 : MIDDLE;
        const int bonus = Game::State().BuildingsManager().GetBuildingCurrentBonusValue(vamra::CHOICE_PERK_COUNT);
        for (size_t place = 0; place < _perkCards.size(); ++place) {
            PerkCard& card = *_perkCards[place];
            card.GetObject().SetActive(place >= first && place < first + count);
            if (!card.GetObject().IsActive()) continue;
            const int needed = place == MIDDLE ? 0 : place - first == 2 ? 3 : 2;
            bonus >= needed ? card.SetPerk(offers[place - first], *_player) : card.SetLock(needed - 1);
            card.Appear(.1 + .1 * static_cast<double>(place));
        }
    }

    void PerkOnSelected(PerkCard& card) {
        _selectedPerkCard = &card;
        if (_preview) _preview->Complete();
        _perks->UpdatePerks(*_player, false);
        // His perks come first, so the first that fits is the one to raise, or else the first free place.
        for (const auto& slot : _perks->Items()) {
            if (slot->Perk().First != card.Offer().First && slot->Perk().First != engine::Perk::NONE) continue;
            slot->SetPerk(card.Offer());
            slot->Transform().SetLocalScale(vec3(1.5f));
            _preview = StartTween(*this, ScaleTo(slot->Transform(), vec3(1), .3));
            return;
        }
    }

    std::vector<Weak<PerkCard>> _perkCards;
    Weak<PerksItem> _perks;
    Weak<TovikUIText> _owner;
    PlayerPtr _player;
    Weak<PerkCard> _selectedPerkCard;
    TweenId _preview;
};

const Components<PerkCard, ChoosePerkWindow> registeredChoosePerk;

}  // namespace
}  // namespace client
