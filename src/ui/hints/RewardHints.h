#pragma once

#include "ui/hints/HintsController.h"

namespace tables {
struct DailyLoginTierParams;
struct PvPTournamentParameter;
struct PvPTournamentTiersParameter;
struct TournamentEventParam;
}  // namespace tables

// The hints about what can be won. Rows of the tables last until the next login, as the screens that name them do.
namespace client {

class Quest;

// What a pack holds.
struct RewardsHintData : HintDataOf<PrefabNames::RewardsHint> {
    enum class HintPackType { SponsorPack, ManagerPack, AchievementPack, ShopPack, WorldTourPack, PvPTourPack };
    void Describe(Description& d) override;

    HintPackType PackType = HintPackType::SponsorPack;
    int PackID = 0, LeagueID = 0;
    bool WithMaxTalent = true;
};
class RewardsHintCreator : public HintCreatorOf<RewardsHintData> {};

// The prizes of a tournament's tier, round by round.
struct PvPTournamentRewardsHintData : HintDataOf<PrefabNames::PvPTournamentRewardsHint> {
    const tables::PvPTournamentTiersParameter* TierParams = nullptr;
    const tables::PvPTournamentParameter* TourParam = nullptr;
    const tables::TournamentEventParam* EventParam = nullptr;
};
class PvPTournamentRewardsHintCreator : public HintCreatorOf<PvPTournamentRewardsHintData> {};

// All days of a subscription together.
struct SubscriptionRewardsHintData : HintDataOf<PrefabNames::SubscriptionRewardsHint> {
    const tables::DailyLoginTierParams* TierParams = nullptr;
};
class SubscriptionRewardsHintCreator : public HintCreatorOf<SubscriptionRewardsHintData> {};

// Which footballers a pack can bring.
struct RarityTalentHintData : HintDataOf<PrefabNames::RarityTalentHint> {
    struct Chance {
        int Rarity = 0;
        std::string ChanceText;
        void Describe(Description& d);
    };
    void Describe(Description& d) override;

    std::vector<int> Rarities;
    std::vector<Chance> RareChance;
    int MinTalent = 0, MaxTalent = 0;
};
class RarityTalentHintCreator : public HintCreatorOf<RarityTalentHintData> {};

// The quest behind a badge; pressing the hint leads to where it can be done.
struct QuestBadgeHintData : HintDataOf<PrefabNames::QuestBadgeHint> {
    std::shared_ptr<const Quest> QuestInfo;  // None: all are done.
};
class QuestBadgeHintCreator : public HintCreatorOf<QuestBadgeHintData> {};

struct UniformHintData : HintDataOf<PrefabNames::UniformHint> {
    void Describe(Description& d) override;

    int KitId = 0;
};
class UniformHintCreator : public HintCreatorOf<UniformHintData> {};

}  // namespace client
