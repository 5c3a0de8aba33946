#include "app/EventManager.h"
#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/Markup.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// How far the club is with one kind of contracts.
struct ContractCollection {
    explicit ContractCollection(vamra::ResourceType type)
        : owned(Game::State().GetResourceCount(type)), cap(Game::Parameters().PacksParameters.GetContractCap(type)) {
        if (const auto* row = Game::Parameters().PlayersProgress.GetPlayerRarityByContractType(type)) rarity = row->Id;
        templates = Game::Parameters().PlayersGenerationParams.GetContractTemplateIds(rarity);
    }
    bool IsComplete() const { return owned >= cap; }
    float Part() const { return IsComplete() ? 1 : static_cast<float>(owned) / static_cast<float>(cap); }

    int64_t owned, cap;
    int rarity = 0;
    std::set<int> templates;
};

// One rarity on the contracts' tab.
class ContractPlayerPlate : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_rarityId, _talentItem, _contractsCount, _signButton, _rarityItem, _stage, _contract, _progress,
                 _ready, &ContractPlayerPlate::OnButtonClick, &ContractPlayerPlate::OnInfoClick);
    }

    void OnEnable() override {
        if (!Game::Inited()) return;
        const tables::RarePlayer* row = Game::Parameters().PlayersProgress.GetPlayerRarityById(_rarityId);
        if (!row) return GetObject().SetActive(false);
        _contractType = row->ResourceType();
        EventManager::AddEventListener(InGameEvent::ContractsCountChange, this,
                                       &ContractPlayerPlate::UpdateContractsCount);
        _rarityItem->SetRarity(_rarityId);
        _stage->SetSprite(Sprite::Find(Format("market/unknown{0}", _rarityId)));
        _contract->SetSprite(GetResourceIconBig(_contractType));
        UpdateContractsCount();
    }

    void OnDisable() override { EventManager::RemoveEventListeners(this); }

private:
    void UpdateContractsCount() {
        const ContractCollection contracts(_contractType);
        _talentItem->SetTalent(GetMinTalent(contracts.templates));
        _contractsCount->Format(ToStringNumber(contracts.owned), ToStringNumber(contracts.cap));
        _progress->SetFillAmount(contracts.Part());
        _ready->SetActive(contracts.IsComplete());
        _signButton->SetButtonType(contracts.IsComplete() ? WindowButtonType::Green : WindowButtonType::Disable);
    }

    void OnButtonClick() {
        if (ContractCollection(_contractType).IsComplete())
            PlayerUtils::TryGetContractedPlayer(_contractType);
        else
            PlayerUtils::ShowContractsTooltip(_rarityId);
    }

    void OnInfoClick() { Game::WindowsManager().OpenWindow(PrefabNames::ContractInfoWindow, _contractType); }

    int _rarityId = 1;
    vamra::ResourceType _contractType{};
    Weak<TalentItem> _talentItem;
    Weak<RarityItem> _rarityItem;
    Weak<TovikUIText> _contractsCount;
    Weak<WindowButton> _signButton;
    Weak<Image> _stage, _contract, _progress;
    Weak<Object> _ready;
};

// What a kind of contracts brings, and where more are won. Argument: their vamra::ResourceType.
class ContractInfoWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_header, _countContractsLbl, _contractsInfoLbl, _contractsInfoStyle, _descriptionText, _buttonText,
                 _minTalentItem, _maxTalentItem, _stage, _contract, _goToPvPSound, _signSound,
                 &ContractInfoWindow::OnButtonClick);
    }

    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        _contractType = args.Get<vamra::ResourceType>(0);
        const ContractCollection contracts(_contractType);
        const bool isBest = contracts.rarity == Game::Parameters().PlayersProgress.Limits.BestRarity;
        _stage->SetSprite(Sprite::Find(Format("market/unknown{0}", contracts.rarity)));
        _contract->SetSprite(GetResourceIconBig(_contractType));
        _header->SetAlias(Format("contract_header_{0}", contracts.rarity));
        _countContractsLbl->Format(contracts.owned, contracts.cap);
        _contractsInfoLbl->SetAlias(Format("contract_player_info_rarity_{0}", contracts.rarity));
        _contractsInfoLbl->Format(ColorToHex(_contractsInfoStyle->GetColorByIndex(contracts.rarity)), contracts.cap);
        _minTalentItem->SetTalent(GetMinTalent(contracts.templates));
        _maxTalentItem->SetTalent(GetMaxTalent(contracts.templates));
        _descriptionText->SetAlias(isBest ? "contract_player_info_text_4" : "contract_player_info_text_2");
        _isEnoughContracts = contracts.IsComplete();
        _buttonText->SetAlias(_isEnoughContracts ? "sign" : "go_to_pvp_arrow");
        if (!_isEnoughContracts) _buttonText->Format(Game::AssetsManager().GetSprite(ResourceNames::RoundedArrow));
    }

private:
    void OnButtonClick() {
        Close(true);
        if (!_isEnoughContracts) {
            PlaySound(_goToPvPSound, &GetObject());
            Game::WindowsManager().OpenWindow(PrefabNames::PvpLeagueWindow);
        } else if (PlayerUtils::TryGetContractedPlayer(_contractType)) {
            PlaySound(_signSound, &GetObject());
        }
    }

    Weak<TovikUIText> _header, _countContractsLbl, _contractsInfoLbl, _descriptionText, _buttonText;
    const ColorStyle* _contractsInfoStyle = nullptr;
    Weak<TalentItem> _minTalentItem, _maxTalentItem;
    Weak<Image> _stage, _contract;
    ResourceNames _goToPvPSound = ResourceNames::Click2Sound, _signSound = ResourceNames::NoSound;
    vamra::ResourceType _contractType{};
    bool _isEnoughContracts = false;
};

const Components<ContractPlayerPlate, ContractInfoWindow> registeredContractInfo;

}  // namespace
}  // namespace client
