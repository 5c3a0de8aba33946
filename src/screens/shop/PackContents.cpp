#include "screens/shop/PackContents.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/RewardBox.h"
#include "ui/cards/ShirtItem.h"
#include "ui/hints/RewardHints.h"
#include "ui/text/Markup.h"
#include "ui/text/TovikUIText.h"

namespace client {
namespace {

// One footballer of a pack, or any of them: rarity, position, talent and the number of his perks.
class PlayerPackInfo : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_subHeader, _possibleRarity, _positionItem, _minTalentItem, _maxTalentItem, _perks, _ground,
                 _additionalInfo, _infoHintCreator);
    }

    void Init(const tables::ShopPack& pack, int kickerIndex) {
        const std::set<int> rarities = pack.Prize.GetRarities(kickerIndex);
        GetObject().SetActive(!rarities.empty());
        if (rarities.empty()) return;
        const int min = GetMinTalent(pack.Prize, -1, true, kickerIndex),
                  max = GetMaxTalent(pack.Prize, -1, kickerIndex);
        ShowRarities(rarities);
        ShowTalentRange(*_minTalentItem, *_maxTalentItem, min, max);
        ShowPerks(rarities);

        _positionItem->GetObject().SetActive(pack.ShowPosition());
        if (pack.ShowPosition()) {
            const size_t index = static_cast<size_t>(std::max(kickerIndex, 0)) % pack.Prize.Positions.Order.size();
            _positionItem->SetPosition(static_cast<engine::Positions>(pack.Prize.Positions.PositionsList().at(index)));
        }
        _additionalInfo->GetObject().SetActive(!pack.AddText.empty());
        if (!pack.AddText.empty()) _additionalInfo->SetAlias(pack.AddText);

        RarityTalentHintData& hint = _infoHintCreator->Data;
        hint.Rarities.assign(rarities.begin(), rarities.end());
        for (const auto& chance : pack.Prize.RareChance) hint.RareChance.push_back({chance.Rarity, chance.ChanceText});
        hint.MinTalent = min;
        hint.MaxTalent = max;
    }

private:
    void ShowRarities(const std::set<int>& rarities) {
        const ColorStyle& colors = *Styles::All().Colors("RarityText");
        const bool isCertain = rarities.size() == 1;
        _subHeader->SetAlias(isCertain ? "offers_rarity_" + ToText(*rarities.begin()) : "pack_content");
        _subHeader->SetColor(isCertain ? colors.GetColorByIndex(*rarities.begin()) : Color());
        _ground->SetColor(Styles::All().Colors("Rarity")->GetColorByIndex(*rarities.begin()));
        std::string line;
        for (const int rarity : rarities)
            line += (line.empty() ? "" : " ") +
                    Colored(Localization::Get("rarity_" + ToText(rarity)).String, colors.GetColorByIndex(rarity));
        _possibleRarity->GetObject().SetActive(!isCertain);
        _possibleRarity->SetText(line);
    }

    void ShowPerks(const std::set<int>& rarities) {
        const std::vector<int>& slots = Game::Parameters().PlayersProgress.PerksForRarity;
        std::set<int> counts;
        for (const size_t rarity : rarities) counts.insert(rarity < slots.size() ? slots[rarity] : 0);
        const int least = *counts.begin(), most = *counts.rbegin();
        _perks->GetObject().SetActive(most > 0);
        _perks->Format(least == most ? ToText(most) : Format("{0}–{1}", least, most));
    }

    Weak<TovikUIText> _subHeader, _possibleRarity, _perks, _additionalInfo;
    Weak<Graphic> _ground;
    Weak<PositionItem> _positionItem;
    Weak<TalentItem> _minTalentItem, _maxTalentItem;
    Weak<RarityTalentHintCreator> _infoHintCreator;
};

class FormPackInfo : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_shirtItem, _header, _kitName); }

    void Init(int kitId, bool singleReward) {
        const tables::Kit* kit = Game::Parameters().PlayerKitsParams.GetKit(kitId);
        GetObject().SetActive(kit);
        if (!kit) return;
        _shirtItem->UpdateShirt(*kit);
        _kitName->SetAlias(kit->Name);
        _header->SetActive(!singleReward);
    }

private:
    Weak<ShirtItem> _shirtItem;
    Weak<Object> _header;
    Weak<TovikUIText> _kitName;
};

class ResourcesPackInfo : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_header, _rewards); }

    void Init(const std::vector<tables::ResourcesParameter>& reward, const char* header) {
        _header->SetAlias(header);
        _rewards->Init(reward, RewardBox::Packs::Shown);
    }

private:
    Weak<TovikUIText> _header;
    Weak<RewardBox> _rewards;
};

const Components<PlayerPackInfo, FormPackInfo, ResourcesPackInfo> registeredResourcesInfo;

template <class Cell>
Cell& AddCell(PrefabNames name, Object& column) {
    return *Weak(Game::AssetsManager().AddObject<Cell>(name, column));
}

}  // namespace

void ShowPackContents(const tables::ShopPack& pack, Object& column) {
    while (!column.Children().empty()) column.Children().back()->Destroy();
    const tables::PrizeParams& prize = pack.Prize;
    const auto [guaranteed, possible] = GetReward(pack);
    const bool hasFootballers = !prize.SetTemplates.empty(), hasKit = prize.AdditionalKit > 0;
    const int kinds = hasFootballers + hasKit + !guaranteed.empty() + !possible.empty();

    const int cells = !hasFootballers ? 0 : pack.ExactParam ? prize.KickersCount : 1;
    for (int i = 0; i < cells; ++i)
        AddCell<PlayerPackInfo>(PrefabNames::PlayerPackInfo, column)
            .Init(pack, pack.ExactParam && prize.ShuffleList == 0 ? i : -1);
    if (hasKit) AddCell<FormPackInfo>(PrefabNames::FormPackInfo, column).Init(prize.AdditionalKit, kinds == 1);
    if (kinds == 1 && guaranteed.size() == 1)
        return AddCell<RewardItem>(PrefabNames::OneResourcePackInfo, column).Init(guaranteed[0]);
    if (!guaranteed.empty())
        AddCell<ResourcesPackInfo>(PrefabNames::ResourcesPackInfo, column).Init(guaranteed, "resources_lower");
    if (!possible.empty())
        AddCell<ResourcesPackInfo>(PrefabNames::ResourcesPackInfo, column).Init(possible, "possible_rewards");
}

}  // namespace client
