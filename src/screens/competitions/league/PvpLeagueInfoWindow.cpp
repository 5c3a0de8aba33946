#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/SponsorPacks.h"
#include "platform/time/Changes.h"
#include "platform/ui/Image.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cups/Cup3D.h"
#include "ui/hints/RewardHints.h"
#include "ui/rewards/SponsorPackView.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Window.h"

namespace client {
namespace {

// A pack of the shop, and the least talent that it holds in a league.
class PvpLeaguePlayerPackItem : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_packImage, _rarityName, _talentItem, _hintCreator); }

    void Init(const tables::ShopPack& pack, int league) {
        _packImage->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, pack.PackIconSprite()));
        ShowRarity(*_rarityName, *Weak(_rarityName->Get<UIColorStyle>()), pack.Prize.MinRarity());
        _talentItem->SetTalent(GetMinTalent(pack.Prize, league, false));
        _hintCreator->Data.PackID = pack.Id;
        _hintCreator->Data.LeagueID = league;
        _hintCreator->Data.WithMaxTalent = false;
    }

private:
    Weak<Image> _packImage;
    Weak<TovikUIText> _rarityName;
    Weak<TalentItem> _talentItem;
    Weak<RewardsHintCreator> _hintCreator;
};

// A rank of sponsor; its hint tells what the pack holds in a league.
class PvpLeagueSponsorItem : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_pack, _rank, _hintCreator); }

    void Init(int rarity, int league) {
        vamra::SponsorPack sample;
        sample.set_pack_id(GetSponsorPackID(rarity));
        _pack->Init(sample);
        _rank->SetAlias(SponsorRankAlias(sample));
        _rank->SetColor(SponsorColor(sample));
        _hintCreator->Data.PackID = sample.pack_id();
        _hintCreator->Data.LeagueID = league;
    }

private:
    Weak<SponsorPackView> _pack;
    Weak<TovikUIText> _rank;
    Weak<RewardsHintCreator> _hintCreator;
};

// Pages through all leagues, from the club's own.
class PvpLeagueInfoWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_leagueName, _leagueColorStyle, _glowStyle, _here, _leagueRatingText, _leagueRatingIcon, _page,
                 _matchRewardXp, _matchRewardMoney, _limit, _cup3D, _minTalentForTransfer, _sponsorPackItems,
                 _shopPackItems, &PvpLeagueInfoWindow::OnPrevClick, &PvpLeagueInfoWindow::OnNextClick);
    }

    void OnActivateWindow() override {
        if (!Game::Inited()) return;
        const tables::MatchRules& rules = Game::Parameters().ServerRules.Match;
        _limit->Format(rules.FullPayMatches, std::lround(100 * rules.LimitedCoef));
        _leagueId = CurrentLeague();
        InitByLeagueId();
    }

private:
    static int LeagueCount() { return static_cast<int>(Game::Parameters().LeaguesParameters.Leagues.size()); }
    void OnPrevClick() { Turn(-1); }
    void OnNextClick() { Turn(1); }

    void Turn(int step) {
        _leagueId = (_leagueId + step + LeagueCount()) % std::max(LeagueCount(), 1);
        InitByLeagueId();
        StopTweens(*this);
        _cup3D->Transform().SetLocalScale(vec3(.8f));
        StartTween(*this, ScaleTo(_cup3D->Transform(), vec3(1), .3).By(Ease::OUT_BACK));
    }

    void InitByLeagueId() {
        const tables::League* league = Game::Parameters().LeaguesParameters.GetLeagueParam(_leagueId);
        if (!league) return;
        const bool isTutorials = _leagueId == 0;
        _leagueName->SetAlias("league_" + ToText(_leagueId));
        _leagueColorStyle->UpdateStyle(_leagueId);
        _glowStyle->UpdateStyle(_leagueId);
        _cup3D->SetPvPLeagueCup(_leagueId);
        _here->SetActive(_leagueId == CurrentLeague());
        _page->SetText(Format("{0} / {1}", _leagueId + 1, LeagueCount()));
        isTutorials ? _leagueRatingText->SetAlias("tutorial_league")
                    : _leagueRatingText->SetText(std::to_string(league->MinPoints) + "+");
        _leagueRatingIcon->SetActive(!isTutorials);
        ShowReward(*_matchRewardXp, *league, vamra::XP, "resources/Xp");
        ShowReward(*_matchRewardMoney, *league, vamra::MONEY, "resources/Money");
        _minTalentForTransfer->SetTalent(league->BaseTalent);

        // The tutorial's league knows only the best sponsor.
        for (int rarity = 0; const auto& item : _sponsorPackItems) {
            item->GetObject().SetActive(!isTutorials || &item == &_sponsorPackItems.back());
            item->Init(rarity++, _leagueId);
        }
        const std::vector<tables::ShopPack>& packs = Game::Parameters().PacksParameters.ShopPacks;
        for (size_t i = 0; i < _shopPackItems.size(); ++i) {
            _shopPackItems[i]->GetObject().SetActive(i < packs.size());
            if (i < packs.size()) _shopPackItems[i]->Init(packs[i], _leagueId);
        }
    }

    static void ShowReward(TovikUIText& label, const tables::League& league, vamra::ResourceType type,
                           const char* icon) {
        const auto isOfType = [type](const tables::ResourcesParameter& reward) {
            return reward.ResourceType() == type;
        };
        const auto reward = std::ranges::find_if(league.Rewards, isOfType);
        const int64_t amount = reward == league.Rewards.end() ? 0 : reward->Amount;
        label.GetObject().SetActive(amount > 0);
        label.Format(icon, ToStringNumber(amount));
    }

    Weak<TovikUIText> _leagueName, _leagueRatingText, _matchRewardXp, _matchRewardMoney, _limit, _page;
    Weak<UIGradientStyle> _leagueColorStyle;
    Weak<UIColorStyle> _glowStyle;
    Weak<Object> _leagueRatingIcon, _here;
    Weak<TalentItem> _minTalentForTransfer;
    std::vector<Weak<PvpLeagueSponsorItem>> _sponsorPackItems;  // By rarity.
    std::vector<Weak<PvpLeaguePlayerPackItem>> _shopPackItems;
    Weak<Cup3D> _cup3D;
    int _leagueId = 0;
};

const Components<PvpLeaguePlayerPackItem, PvpLeagueSponsorItem, PvpLeagueInfoWindow> registeredPvpLeagueInfoWindow;

}  // namespace
}  // namespace client
