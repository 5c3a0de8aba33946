#pragma once

#include "tables/PlayersProgress.h"

#include <functional>

namespace tables {

enum class McAvailabilityStatus { Available, TotalMax, MaxForRarity, BlockedByBuilding, Unavailable, MasteredRarity };

// What a price or a condition must know of the club that asks.
struct ClubView {
    std::function<int64_t(vamra::ResourceType)> GetResourceCount;
    std::function<int(vamra::BuildingBonusType)> GetBuildingBonus;  // 0 while no building gives it.
};

struct Training {
    // Which of the three a row is found by: talent, sum of perk levels or rarity of the footballer; -1 for the others.
    int Talent = -1, Perks = -1, Rarity = -1;
    int64_t Time = 0;  // Seconds; -1 takes the row out.
    int64_t Price = 0;
    int ContractRarity = 0, NeedContractCount = 0, NewRarity = 0;               // Rarity training only.
    vamra::ResourceType ContractResourceType = vamra::UNDEFINED_RESOURCE_TYPE;  // Found when the tables are joined.

    void Describe(auto& d) {
        d("Talent", Talent)("Perks", Perks)("Rarity", Rarity)("Time", Time)("Price", Price);
        d("ContractRarity", ContractRarity)("NeedContractCount", NeedContractCount)("NewRarity", NewRarity);
    }
};

struct MCTimeStruct {
    int64_t Time = 0;
    float Price = 0;
};

struct TrainingParam {
    int64_t Time = 0;  // One duration for every row, unless 0.
    float PriceCoeff = 0, PriceMultiplierUpgrade = 0;
    std::vector<tables::Training> Training;

    // Time and price for a talent or a sum of perk levels; a key beyond the rows counts as the nearest one.
    MCTimeStruct GetTrainTime(int key) const;

    void Describe(auto& d) {
        d("Time", Time)("PriceCoeff", PriceCoeff)("PriceMultiplierUpgrade", PriceMultiplierUpgrade);
        d("Training", Training);
    }
};

struct MasterClassTrainings {
    TrainingParam PositionTraining, PerkTraining, TalentTraining, RarityTraining;

    void Describe(auto& d) {
        d("PositionTraining", PositionTraining)("PerkTraining", PerkTraining);
        d("TalentTraining", TalentTraining)("RarityTraining", RarityTraining);
    }
};

// The four master classes: who may take one, how long it lasts and what it costs.
struct MasterClassParameters {
    struct TalentPrice {
        int Lvl = 0;  // The talent.
        int64_t Price = 0;

        void Describe(auto& d) { d("Lvl", Lvl)("Price", Price); }
    };

    MasterClassTrainings Trainings;
    std::vector<float> RarityMultiplier;
    std::vector<TalentPrice> BaseTalentPrices;
    std::vector<float> AgeCoeff;

    const TrainingParam* GetTrainingParams(vamra::MasterClassType type) const;
    McAvailabilityStatus GetMcAvailabilityStatus(vamra::MasterClassType type, const vamra::Kicker& player,
                                                 int buildingBonus) const;
    const Training* GetRarityParams(int rarityId) const;
    int64_t GetTrainPrice(vamra::MasterClassType type, const vamra::Kicker& player) const;
    int64_t GetTrainTime(vamra::MasterClassType type, const vamra::Kicker& player) const;  // Seconds.

    // `priceResource` stays undefined when the master class is not open to him at all.
    bool CanBuyStartMC(vamra::MasterClassType type, const vamra::Kicker& player, const ClubView& club,
                       vamra::ResourceType& priceResource) const;
    int GetAvailableMCsForPlayer(const vamra::Kicker& player, const ClubView& club) const;  // He is on none now.

    void Join(const PlayersProgress& progress, const GenerationOptions& generation);

    void Describe(auto& d) {
        d("Trainings", Trainings)("RarityMultiplier", RarityMultiplier)("BaseTalentPrices", BaseTalentPrices);
        d("AgeCoeff", AgeCoeff);
    }

private:
    const PlayersProgress* _progress = nullptr;
    int _youngestAge = 0;
};

// The bonus of the club's base that opens a kind of master class.
vamra::BuildingBonusType GetBuildingBonusTypeForMC(vamra::MasterClassType type);

}  // namespace tables
