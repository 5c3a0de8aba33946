#include "ui/hints/RewardHints.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/quests/Quest.h"
#include "platform/ui/Slider.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PackRewards.h"
#include "ui/cards/RewardBox.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsUtils.h"

namespace client {

namespace {
class RewardsHint : public HintOf<RewardsHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_title, _titleStyle, _rewardsContent);
    }

private:
    using Type = RewardsHintData::HintPackType;
    static constexpr int PLAIN_TITLE = 7, FIRST_SPONSOR_PACK = 4;

    void Fill(const RewardsHintData& data) override {
        if (data.PackType == Type::SponsorPack) return FillSponsorPack(data);
        if (data.PackType == Type::ManagerPack) {
            SetTitle("hint_daily_pack", PLAIN_TITLE);
            return _rewardsContent->SetupManagerPack();
        }
        const tables::ShopPack* pack = Game::Parameters().PacksParameters.GetShopPack(data.PackID);
        if (!pack) return StayEmpty(Format("there is no shop pack {0}", data.PackID));
        _rewardsContent->Setup(*pack, data.LeagueID, data.WithMaxTalent);
        NameShopPack(*pack, data.PackType);
    }
    void FillSponsorPack(const RewardsHintData& data) {
        const tables::SponsorPack* pack = Game::Parameters().PacksParameters.GetSponsorPack(data.PackID);
        if (!pack) return StayEmpty(Format("there is no sponsor pack {0}", data.PackID));
        SetTitle(Format("sponsor_pack_{0}", pack->Id),
                 data.LeagueID != 0 ? pack->Id - FIRST_SPONSOR_PACK : PLAIN_TITLE);
        _rewardsContent->Setup(*pack, data.LeagueID);
    }
    void NameShopPack(const tables::ShopPack& pack, Type type) {
        const int rarity = pack.Prize.MinRarity();
        switch (type) {
            case Type::AchievementPack:
                return SetTitle("hint_achiev_pack", rarity);
            case Type::PvPTourPack:
                return SetTitle("hint_PvP_tournament_pack", rarity);
            case Type::ShopPack:
                if (!pack.IsRandomRarity) return SetTitle(Format("consist_pack_rarity_{0}", rarity), rarity);
                _title->SetAlias("consist_pack_rarity_random");
                return _titleStyle->SetCurStyleName(pack.UIStyle);
            case Type::WorldTourPack: {
                SetTitle("hint_WT_pack", rarity);
                const auto* country = Game::State().WorldTournamentManager().CurrentTournamentParam();
                return _title->Format(country ? Localization::Get(country->ZoneAlias).String : "");
            }
            default:
                StayEmpty(Format("Unsupported hint pack type [{0}]", static_cast<int>(type)));
        }
    }
    void SetTitle(const std::string& alias, int style) {
        _title->SetAlias(alias);
        _titleStyle->UpdateStyle(style);
    }

    Weak<TovikUIText> _title;
    Weak<UIColorStyle> _titleStyle;
    Weak<UIPackRewards> _rewardsContent;
};

class PvPTournamentRewardsHint : public HintOf<PvPTournamentRewardsHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_rewardBoxes, _sponsorPack);
    }

private:
    void Fill(const PvPTournamentRewardsHintData& data) override {
        if (!data.TierParams || !data.TierParams->Stage || !data.EventParam)
            return StayEmpty("the hint has no tournament tier");
        const tables::PvPTournamentStageParameter& stage = *data.TierParams->Stage;
        for (int round = 0; round < std::ssize(_rewardBoxes); ++round) {
            RewardBox& box = *_rewardBoxes[static_cast<size_t>(round)];
            const auto* prize = stage.PrizeByRound(round);
            box.GetObject().Parent()->SetActive(prize);  // With the round's name.
            box.GetObject().SetActive(prize);
            if (prize)
                box.Init(RewardsWithMultiplier(*prize, PvPTournamentManager::HappyTimeMultiplier()),
                         RewardBox::Packs::Shown);
        }

        // The first victory in a tier brings another prize.
        _sponsorPack->Init(nullptr);
        const auto* once = CurrentOneTimeReward(stage);
        if (!once || TierWon(data.EventParam->EventId) >= data.TierParams->Tier) return;
        RewardBox& winner = *_rewardBoxes.at(0);
        if (once->IsResourceType()) return winner.Init(std::vector{*once}, RewardBox::Packs::Shown);
        winner.GetObject().SetActive(false);
        _sponsorPack->Init(Game::Parameters().PacksParameters.GetShopPack(static_cast<int>(once->Amount)));
    }

    std::vector<Weak<RewardBox>> _rewardBoxes;  // From the final backwards.
    Weak<TournamentShopPackRewardItem> _sponsorPack;
};

class SubscriptionRewardsHint : public HintOf<SubscriptionRewardsHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_rewards);
    }

private:
    void Fill(const SubscriptionRewardsHintData& data) override {
        if (!data.TierParams) return StayEmpty("the hint has no subscription tier");
        _rewards->Init(RewardsSum(*data.TierParams), RewardBox::Packs::Shown);
    }

    Weak<RewardBox> _rewards;
};

class RarityInfoHintItem : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_rarityName, _rarityStyle, _powerBonus, _perksCount, _rarityChance);
    }
    void Init(int rarity, const std::string& chance) {
        const tables::PlayersProgress& progress = Game::Parameters().PlayersProgress;
        ShowRarity(*_rarityName, *_rarityStyle, rarity);
        const bool hasBonus = static_cast<size_t>(rarity) < progress.BonusForRarity.size();
        const int bonus = hasBonus ? progress.BonusForRarity[static_cast<size_t>(rarity)] : 0;
        _powerBonus->SetText(Localization::Get("hint_rarity_bonus").String + ToText(bonus));
        _perksCount->SetText(Localization::Get("hint_rarity_perks").String + ToText(progress.GetMaxPerks(rarity)));
        _rarityChance->GetObject().SetActive(!chance.empty());
        if (!chance.empty()) _rarityChance->Format(chance);
    }

private:
    Weak<TovikUIText> _rarityName, _powerBonus, _perksCount, _rarityChance;
    Weak<UIColorStyle> _rarityStyle;
};

class RarityTalentHint : public HintOf<RarityTalentHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_grid, _rarityInfoItems, _minTalentItem, _maxTalentItem, _paddingForTalentRange, _paddingForRarity,
                 _cellWidth, _cellHeightWithChance, _cellHeightNoChance);
    }

private:
    void Fill(const RarityTalentHintData& data) override {
        size_t shown = data.Rarities.size();
        if (shown > _rarityInfoItems.size())
            Log(LogLevel::Error, Format("Pack player rarities count = {0} is higher than max value for hint - {1}",
                                        std::exchange(shown, 0), _rarityInfoItems.size()));
        bool anyChance = false;
        for (size_t i = 0; i < _rarityInfoItems.size(); ++i) {
            _rarityInfoItems[i]->GetObject().SetActive(i < shown);
            if (i >= shown) continue;
            const auto row =
                std::ranges::find(data.RareChance, data.Rarities[i], &RarityTalentHintData::Chance::Rarity);
            const std::string chance = row == data.RareChance.end() ? "" : row->ChanceText;
            _rarityInfoItems[i]->Init(data.Rarities[i], chance);
            anyChance |= !chance.empty();
        }
        ShowTalentRange(*_minTalentItem, *_maxTalentItem, data.MinTalent, data.MaxTalent);

        Padding padding = _grid->GetPadding();
        padding.right = shown > 1 || data.MinTalent == data.MaxTalent ? _paddingForRarity : _paddingForTalentRange;
        _grid->SetPadding(padding);
        _grid->SetCell({_cellWidth, anyChance ? _cellHeightWithChance : _cellHeightNoChance});
        _grid->SetColumns(shown < 2 ? 1 : 2);
    }

    Weak<GridLayout> _grid;
    std::vector<Weak<RarityInfoHintItem>> _rarityInfoItems;
    Weak<TalentItem> _minTalentItem, _maxTalentItem;
    float _paddingForTalentRange = 400, _paddingForRarity = 180;
    float _cellWidth = 260, _cellHeightWithChance = 168, _cellHeightNoChance = 126;
};

class QuestBadgeHint : public HintOf<QuestBadgeHintData>, public PointerDownHandler {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_group, _info, _progress, _progressLabel, _arrow, _textOnlyPadding, _textWithProgressPadding);
    }
    // Any press closes a hint, so that it may be gone before the release could make a click.
    void OnPointerDown(PointerEventData& data) override {
        if (data.button == PointerButton::LEFT) GoToTarget();
    }

private:
    static constexpr int ACHIEVEMENTS_TAB = 1;

    void GoToTarget() const {
        if (_target.empty())
            Game::WindowsManager().OpenWindow(PrefabNames::QuestsWindow, ACHIEVEMENTS_TAB);
        else
            WindowsUtils::GoToTarget(std::string(_target));
    }
    void Fill(const QuestBadgeHintData& data) override {
        const Quest* quest = data.QuestInfo.get();
        for (Object* part : {&_progress->GetObject(), &_progressLabel->GetObject(), &*_arrow}) part->SetActive(quest);
        _group->SetPadding(quest ? _textWithProgressPadding : _textOnlyPadding);
        _target = quest ? quest->TargetType() : "";
        _info->SetAlias(quest ? quest->Description() : "tutor_achiev_end");
        if (!quest) return;

        if (const auto values = quest->TextReplacement(); !values.empty())
            _info->FormatWith({values.begin(), values.end()});
        _progress->SetRange(0, static_cast<float>(quest->TotalProgress()));
        _progress->SetValue(static_cast<float>(quest->CurrentProgress()));
        _progressLabel->SetText(Format("{0} / {1}", quest->CurrentProgress(), quest->TotalProgress()));
        Game::Settings().SetShownBadgeQuestID(quest->Id());
        EventManager::CallEvent(InGameEvent::QuestBadgeHintShown);
    }

    Weak<LayoutGroup> _group;
    Weak<TovikUIText> _info, _progressLabel;
    Weak<Slider> _progress;
    Weak<Object> _arrow;
    Padding _textOnlyPadding, _textWithProgressPadding;
    std::string _target;
};

class UniformHint : public HintOf<UniformHintData> {
public:
    void Describe(Description& d) override {
        BaseHint::Describe(d);
        d.FIELDS(_title, _shirtItem);
    }

private:
    void Fill(const UniformHintData& data) override {
        const tables::Kit* kit = Game::Parameters().PlayerKitsParams.GetKit(data.KitId);
        if (!kit) return StayEmpty(Format("there is no kit {0}", data.KitId));
        _shirtItem->UpdateShirt(*kit);
        _title->SetAlias(kit->Name);
    }

    Weak<TovikUIText> _title;
    Weak<ShirtItem> _shirtItem;
};

const Components<RewardsHint, RewardsHintCreator, PvPTournamentRewardsHint, PvPTournamentRewardsHintCreator,
                 SubscriptionRewardsHint, SubscriptionRewardsHintCreator, RarityInfoHintItem, RarityTalentHint,
                 RarityTalentHintCreator, QuestBadgeHint, QuestBadgeHintCreator, UniformHint, UniformHintCreator>
    registeredUniformHintCreator;
}  // namespace

void RewardsHintData::Describe(Description& d) {
    HintData::Describe(d);
    d.FIELDS(PackType, PackID, LeagueID, WithMaxTalent);
}
void RarityTalentHintData::Chance::Describe(Description& d) { d.FIELDS(Rarity, ChanceText); }
void RarityTalentHintData::Describe(Description& d) {
    HintData::Describe(d);
    d.FIELDS(Rarities, RareChance, MinTalent, MaxTalent);
}
void UniformHintData::Describe(Description& d) {
    HintData::Describe(d);
    d.FIELDS(KitId);
}

}  // namespace client
