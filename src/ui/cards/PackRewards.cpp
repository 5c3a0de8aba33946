#include "ui/cards/PackRewards.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/text/Localization.h"
#include "base/Utf8.h"
#include "model/CurrentRows.h"
#include "model/GameRules.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/RewardBox.h"
#include "ui/hints/RewardHints.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Markup.h"
#include "ui/text/TovikUIText.h"

namespace client {

static const Components<UIResourceRewards, UIPackRewards, TournamentShopPackRewardItem>
    registeredTournamentShopPackRewardItem;

void UIResourceRewards::Describe(Description& d) { d.FIELDS(_guaranteedRewards, _possibleRewards); }

void UIResourceRewards::Init(const tables::Pack& pack, int leagueId) {
    const tables::PackReward reward = GetReward(pack, leagueId);
    _guaranteedRewards->Init(reward.guaranteed, RewardBox::Packs::Shown);
    _possibleRewards->Init(reward.possible, RewardBox::Packs::Shown);
    for (const auto& box : {_guaranteedRewards, _possibleRewards})
        box->GetObject().Parent()->SetActive(box->Count() > 0);
}

void UIPackRewards::Describe(Description& d) {
    d.FIELDS(_footballer, _playerTxt, _playerTxtRarityStyle, _rarityRange, _minRarityTxt, _maxRarityTxt,
             _minRarityStyle, _maxRarityStyle, _minTalentItem, _maxTalentItem, _resourceRewards);
}

void UIPackRewards::Setup(const tables::ShopPack& pack, int leagueId, bool withMaxTalent) {
    _resourceRewards->Init(pack, leagueId);
    _footballer->SetActive(pack.Prize.KickersCount > 0);
    if (!_footballer->IsActive()) return;

    const int min = pack.Prize.MinRarity(), max = pack.Prize.MaxRarity();
    ShowRarity(*_minRarityTxt, *_minRarityStyle, min);
    ShowRarity(*_maxRarityTxt, *_maxRarityStyle, max);
    _rarityRange->SetActive(min != max);
    _playerTxt->SetAlias(min == max ? "one_player_rarity" : "one_player");
    if (min == max)
        _playerTxt->Format(Colored(LowerCase(_minRarityTxt->ShownText()), _playerTxtRarityStyle->GetColorByIndex(min)));
    ShowTalentRange(*_minTalentItem, *_maxTalentItem, GetMinTalent(pack.Prize, leagueId, withMaxTalent),
                    GetMaxTalent(pack.Prize, leagueId));
}

void UIPackRewards::Setup(const tables::SponsorPack& pack, int leagueId) {
    _footballer->SetActive(false);
    _resourceRewards->Init(pack, leagueId);
}

void UIPackRewards::SetupManagerPack() {
    _footballer->SetActive(false);
    _resourceRewards->Init(Game::Parameters().PacksParameters.ManagerPack, -1);
}

void TournamentShopPackRewardItem::Describe(Description& d) {
    d.FIELDS(_nameText, _talentItem, _packIcon);
    d.Optional("_hintCreator", _hintCreator);
}

void TournamentShopPackRewardItem::Init(const tables::ShopPack* pack) {
    GetObject().SetActive(pack);
    if (!pack) return;
    _packIcon->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, pack->PackIconSprite()));
    _talentItem->SetTalent(GetMinTalent(pack->Prize));
    _nameText->SetAlias(pack->AliasHeader);
    if (!_hintCreator) return;
    _hintCreator->Data.PackID = pack->Id;
    _hintCreator->Data.LeagueID = CurrentLeague();
}

}  // namespace client
