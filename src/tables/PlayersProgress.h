#pragma once

#include "tables/Rewards.h"

namespace vamra {
class Kicker;
}

namespace tables {

struct GenerationOptions;

struct TalentLevelPair {
    int Talent = 0, MaxLevel = 0;

    void Describe(auto& d) { d("Talent", Talent)("MaxLevel", MaxLevel); }
};

// What one training costs at a level.
struct Threshold {
    int Level = 0;
    int64_t Experience = 0;

    void Describe(auto& d) { d("Level", Level)("Experience", Experience); }
};

struct SecondPositionsParam {
    std::vector<vamra::Position> Positions;

    void Describe(auto& d) { d("Positions", Positions); }
};
struct AllowedPosition {
    vamra::Position MainPosition = vamra::UNDEFINED_POSITION;
    std::vector<SecondPositionsParam> SecondPositions;  // One entry for each step that the club's base reaches.

    void Describe(auto& d) { d("MainPosition", MainPosition)("SecondPositions", SecondPositions); }
};
struct PositionCombination {
    std::vector<AllowedPosition> AllowedPositions;

    void Describe(auto& d) { d("AllowedPositions", AllowedPositions); }
};

struct RarePlayer {
    int Id = 0;
    std::string Resource;  // The contracts that sign such a footballer; none for the common ones.
    std::string Alias;
    std::vector<std::string> ShowObjects, HideObjects;  // Decorations of the presentation window.

    vamra::ResourceType ResourceType() const;

    void Describe(auto& d) {
        d("Id", Id)("Resource", Resource)("Alias", Alias)("ShowObjects", ShowObjects)("HideObjects", HideObjects);
    }
};

struct ProgressParam {
    std::vector<float> TrainDiscountForTalent;
    std::vector<TalentLevelPair> MaxLevelForTalent;
    std::vector<Threshold> Thresholds;
    std::vector<Threshold> ThresholdCurve;  // What a file gives in their place: between two rows they rise evenly.
    tables::PositionCombination PositionCombination;
    std::vector<RarePlayer> RarePlayers;
    std::vector<float> AgeCoeff;  // From the youngest age that is generated.
    int StartRetirement = 0;

    void AfterReading();
    void Describe(auto& d) {
        d("TrainDiscountForTalent", TrainDiscountForTalent)("MaxLevelForTalent", MaxLevelForTalent);
        d("Thresholds", Thresholds)("PositionCombination", PositionCombination)("RarePlayers", RarePlayers);
        d("AgeCoeff", AgeCoeff)("StartRetirement", StartRetirement)("ThresholdCurve", ThresholdCurve);
    }
};

// What selling a footballer of a rarity pays; without an amount it pays pro points instead.
struct Contracts {
    int RarityGive = 0, RarityGet = 0, Amount = 0;
    vamra::ResourceType RarityToResRarity = vamra::UNDEFINED_RESOURCE_TYPE;  // Found when the tables are joined.

    void Describe(auto& d) { d("RarityGive", RarityGive)("RarityGet", RarityGet)("Amount", Amount); }
};

struct ProPointsParam {
    struct TalentPoints {
        int Talent = 0, Points = 0, Level = 0, AdditionalLevelPoints = 0;

        void Describe(auto& d) {
            d("Talent", Talent)("Points", Points)("Level", Level)("AdditionalLevelPoints", AdditionalLevelPoints);
        }
    };
    struct RarityFactor {
        int Rarity = 0;
        float Multiplier = 0;

        void Describe(auto& d) { d("Rarity", Rarity)("Multiplier", Multiplier); }
    };
    std::vector<TalentPoints> TalentPrice;
    std::vector<RarityFactor> RarityMultiplier;

    int64_t GetPrice(const vamra::Kicker& player) const;

    void Describe(auto& d) { d("TalentPrice", TalentPrice)("RarityMultiplier", RarityMultiplier); }
};

struct SellPriceParam {
    std::vector<tables::Contracts> Contracts;
    ProPointsParam ProPoints;

    void Describe(auto& d) { d("Contracts", Contracts)("ProPoints", ProPoints); }
};

struct ProgressLimits {
    int MaxPerks = 0, MaxPerkLevel = 0, BestRarity = 0;

    void Describe(auto& d) { d("MaxPerks", MaxPerks)("MaxPerkLevel", MaxPerkLevel)("BestRarity", BestRarity); }
};

// How a footballer grows and what that costs. Client and game server ask the same questions about the same record.
struct PlayersProgress {
    ProgressParam Progress;
    std::vector<int> LevelsForManagerLvl, MaxLevelForRarity, BonusForRarity, BonusForPerkLevel, PerksForRarity;
    SellPriceParam SellPrice;
    ProgressLimits Limits;
    int MaxSkill = 0;

    const Threshold* GetTrainingThreshold(int level) const;
    const RarePlayer* GetPlayerRarityById(int id) const;
    const RarePlayer* GetPlayerRarityByContractType(vamra::ResourceType contractType) const;
    const Contracts* GetPlayerRarityForTransferById(int rarityId) const;

    // The second positions that a main position may learn at a step of the club's base; steps beyond the table count
    // as the nearest one.
    const std::vector<vamra::Position>& GetPossibleCombinations(vamra::Position position, int step) const;

    int GetStrength(const vamra::Kicker& player) const;
    int GetMaxLevel(const vamra::Kicker& player, int managerLevel) const;
    int GetMaxPerks(int rarityId) const;
    int64_t GetTrainCost(const vamra::Kicker& player) const;

    void Join(const GenerationOptions& generation);

    void Describe(auto& d) {
        d("Progress", Progress)("LevelsForManagerLvl", LevelsForManagerLvl)("MaxLevelForRarity", MaxLevelForRarity);
        d("BonusForRarity", BonusForRarity)("BonusForPerkLevel", BonusForPerkLevel)("PerksForRarity", PerksForRarity);
        d("SellPrice", SellPrice)("Limits", Limits)("MaxSkill", MaxSkill);
    }

private:
    int _youngestAge = 0;
};

// How many medical kits an injury takes; one row for each strength, from strength 1.
struct MedKitParams {
    struct MedKitParam {
        float MedkitCoef = 0;

        void Describe(auto& d) { d("MedkitCoef", MedkitCoef); }
    };
    std::vector<MedKitParam> Medkit;

    float GetCoef(int strength) const;
    int64_t GetMedkitsForHeal(int strength, float secondsLeft) const;

    void Describe(auto& d) { d("Medkit", Medkit); }
};

}  // namespace tables
