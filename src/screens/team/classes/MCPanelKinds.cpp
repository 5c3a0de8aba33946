#include "app/Game.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "screens/team/classes/MCPanel.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

class PerkMCPanel : public MCPanel {
public:
    void Describe(Description& d) override {
        MCPanel::Describe(d);
        d.FIELDS(_perks, _lockIcon);
    }
    vamra::MasterClassType McType() const override { return vamra::PERK_TRAINING; }

    void CompleteMc() override {
        if (_player->MasterClassPerks().empty())
            Game::State().Team().RequestMasterClassResult(*_player);
        else
            OnMcResult();
    }

    void OnMcResult() override {
        if (!_player->MasterClassPerks().empty())
            Game::WindowsManager().OpenWindow(PrefabNames::ChoosePerkWindow, _player);
    }

private:
    void UpdateUI() override { _lockIcon->SetActive(!_perks->UpdatePerks(*_player, true)); }

    Weak<PerksItem> _perks;
    Weak<Object> _lockIcon;
};

class PositionMCPanel : public MCPanel {
public:
    void Describe(Description& d) override {
        MCPanel::Describe(d);
        d.FIELDS(_mainPosition, _combinationPosition, _vacancy);
    }
    vamra::MasterClassType McType() const override { return vamra::POSITION_TRAINING; }
    void CompleteMc() override { Game::WindowsManager().OpenWindow(PrefabNames::ChoosePositionWindow, _player); }

private:
    void UpdateUI() override {
        _mainPosition->SetPosition(_player->Position());
        _combinationPosition->SetPosition(_player->CombinationPosition());
        _vacancy->SetActive(!_player->IsGoalkeeper() && _player->CombinationPosition() == engine::Positions::UNDEFINED);
        if (_player->IsGoalkeeper()) _blockLabel->SetAlias("position_mc_disabled_for_gk");
    }

    Weak<PositionItem> _mainPosition, _combinationPosition;
    Weak<Object> _vacancy;
};

class TalentMCPanel : public MCPanel {
public:
    void Describe(Description& d) override {
        MCPanel::Describe(d);
        d.FIELDS(_talent);
    }
    vamra::MasterClassType McType() const override { return vamra::TALENT_TRAINING; }
    void OnMcComplete() override { Game::WindowsManager().OpenWindow(PrefabNames::TalentWindow, _player, McType()); }

private:
    void UpdateUI() override { _talent->SetTalent(_player->Talent()); }

    Weak<TalentItem> _talent;
};

class RarityMCPanel : public MCPanel {
public:
    void Describe(Description& d) override {
        MCPanel::Describe(d);
        d.FIELDS(_rarityItem, _myContractsCount);
    }
    vamra::MasterClassType McType() const override { return vamra::RARITY_TRAINING; }
    void OnMcComplete() override { Game::WindowsManager().OpenWindow(PrefabNames::TalentWindow, _player, McType()); }

private:
    vamra::ResourceType PriceResource() const override {
        const auto* row = Game::Parameters().MasterClassParameters.GetRarityParams(_player->RarityId());
        return row ? row->ContractResourceType : vamra::RARE_CONTRACT;
    }

    void UpdateUI() override {
        using enum tables::McAvailabilityStatus;
        _rarityItem->SetRarity(_player->RarityId());
        if (_availabilityStatus == Unavailable) _blockLabel->SetAlias("mc_rarity_upgrade_navbl");
        if (_availabilityStatus == MasteredRarity) _blockLabel->SetAlias("mc_rarity_upgrade_max");
        const bool isOpen = _startButton->GetObject().IsActive();
        _myContractsCount->GetObject().SetActive(isOpen);
        if (!isOpen) return;
        const int64_t owned = Game::State().GetResourceCount(PriceResource());
        _myContractsCount->Format(GetResourceIconBig(PriceResource()), owned);
        if (owned < Game::Parameters().MasterClassParameters.GetTrainPrice(McType(), _player->Kicker()))
            _startButton->SetDisabledInteractable();
        else
            _startButton->SetButtonEnabled(true);
    }

    Weak<RarityItem> _rarityItem;
    Weak<TovikUIText> _myContractsCount;
};

const Components<PerkMCPanel, PositionMCPanel, TalentMCPanel, RarityMCPanel> registeredRarityPanel;

}  // namespace
}  // namespace client
