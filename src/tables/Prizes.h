#pragma once

#include "tables/PlayersGeneration.h"

namespace tables {

struct PlayersProgress;

struct PrizePlayerPositionsParam {
    struct PositionWeight {
        vamra::Position Position = vamra::UNDEFINED_POSITION;
        int Weight = 0;

        void Describe(auto& d) { d("Position", Position)("Weight", Weight); }
    };
    std::vector<vamra::Position> Order;  // Footballer after footballer, from the start again after the last.
    std::vector<PositionWeight> WithWeights;

    std::vector<vamra::Position> PositionsList() const;

    void Describe(auto& d) { d("Order", Order)("WithWeights", WithWeights); }
};

struct PrizePlayerTemplateParam {
    int Id = 0;
    int Weight = 1;  // How often the game server takes it.

    void Describe(auto& d) { d("Id", Id)("Weight", Weight); }
};
struct PrizePlayerTemplateSetParam {
    std::vector<PrizePlayerTemplateParam> PlayersTemplates;

    void Describe(auto& d) { d("PlayersTemplates", PlayersTemplates); }
};

// What a pack, a contract or a season can bring: footballers, resources for sure or by chance, a kit.
struct PrizeParams {
    struct RarityChanceParam {
        int Rarity = 0;
        std::string ChanceText;

        void Describe(auto& d) { d("Rarity", Rarity)("ChanceText", ChanceText); }
    };

    PrizePlayerPositionsParam Positions;
    std::vector<RarityChanceParam> RareChance;
    int KickersCount = 0;
    int ShuffleList = 0;                                    // 1: the footballers come in no fixed order.
    std::vector<PrizePlayerTemplateSetParam> SetTemplates;  // Footballer i is of set i, from the start again.
    std::vector<float> ContractsChance;                     // By rarity.
    std::vector<ResourcesParameter> ResourcesChance;
    std::vector<ConditionResourcesParam> Resources;
    int AdditionalKit = 0;

    int MinRarity() const;  // 0 when there are no footballers; the same for the highest.
    int MaxRarity() const;
    std::set<int> TemplateIds() const;
    std::set<int> GetTemplateIdsForKickerIndex(int index) const;  // All of them for -1.
    std::set<int> GetRarities(int kickerIndex) const;

    int GetMinTalent(int league, std::optional<int> teamTalent, int kickerIndex = -1) const;
    int GetMaxTalent(int league, std::optional<int> teamTalent, int kickerIndex = -1) const;

    // nullptr when no row fits. Rows by place are in ascending order, each with the last place that it covers.
    const std::vector<ResourcesParameter>* GetRewardsForLeague(int league) const;
    const std::vector<ResourcesParameter>* GetRewardsForManagerLevel(int level) const;
    const std::vector<ResourcesParameter>* GetRewardsByPlace(int64_t place) const;
    int GetIndexByPlace(int64_t place) const;

    void Join(const PlayersGenerationParameters& generation) { _generation = &generation; }

    void Describe(auto& d) {
        d("Positions", Positions)("RareChance", RareChance)("KickersCount", KickersCount)("ShuffleList", ShuffleList);
        d("SetTemplates", SetTemplates)("ContractsChance", ContractsChance)("ResourcesChance", ResourcesChance);
        d("Resources", Resources)("AdditionalKit", AdditionalKit);
    }

private:
    const PlayersGenerationParameters* _generation = nullptr;
};

struct PackReward {
    std::vector<ResourcesParameter> guaranteed, possible;
};

// Base of every row that is a pack.
struct Pack {
    int Id = 0;
    PrizeParams Prize;

    virtual ~Pack() = default;

    // The resources that it gives to a club of this league or, for the manager's pack, of this manager level.
    virtual PackReward GetReward(int league, int managerLevel) const;

    void Join(const PlayersGenerationParameters& generation, const PlayersProgress& progress);

    void Describe(auto& d) { d("Id", Id)("Prize", Prize); }

protected:
    PackReward Split(const std::vector<ResourcesParameter>* rewards) const;

private:
    const PlayersProgress* _progress = nullptr;
};

}  // namespace tables
