#pragma once

#include "tables/Rewards.h"

#include <limits>

namespace tables {

enum class BuildingType { None, Building, Complex };

struct IdLevelPair {
    int Id = 0, Level = 0;

    void Describe(auto& d) { d("Id", Id)("Level", Level); }
};

struct UpgradeParams {
    int Level = 0;
    int64_t Price = 0;  // Money for reaching this level.
    int64_t ConstructionTime = -1;
    int PrefabId = 0;  // Which model of the building stands there.

    void Describe(auto& d) {
        d("Level", Level)("Price", Price)("ConstructionTime", ConstructionTime)("PrefabId", PrefabId);
    }
};

// The parts of a complex that may be built at one of its levels, and the buildings that this takes.
struct AllowedUpgrades {
    std::vector<IdLevelPair> NecessaryBuildings, Upgrades;

    void Describe(auto& d) { d("NecessaryBuildings", NecessaryBuildings)("Upgrades", Upgrades); }
};

struct BuildingBonusItem {
    vamra::BuildingBonusType Type = vamra::COMBINATION_STEP;
    int Value = 0;

    void Describe(auto& d) { d("Type", Type)("Value", Value); }
};

struct BuildingUpgradeParams : UpgradeParams {
    static constexpr int NO_BONUS = std::numeric_limits<int>::min();

    std::vector<IdLevelPair> NecessaryBuildings;
    tables::AllowedUpgrades AllowedUpgrades;
    std::vector<BuildingBonusItem> BuildingBonuses;

    int GetBuildingBonusValue(vamra::BuildingBonusType type) const;  // NO_BONUS where the level does not list it.

    void Describe(auto& d) {
        UpgradeParams::Describe(d);
        d("NecessaryBuildings", NecessaryBuildings)("AllowedUpgrades", AllowedUpgrades);
        d("BuildingBonuses", BuildingBonuses);
    }
};

struct BuildingParams {
    struct BonusByLevel {
        vamra::BuildingBonusType Type = vamra::COMBINATION_STEP;
        std::vector<int> Values;

        void Describe(auto& d) { d("Type", Type)("Values", Values); }
    };

    int Id = 0;
    std::string Name, Description;
    tables::BuildingType Type = BuildingType::None;
    std::vector<BuildingUpgradeParams> Upgrades;

    // What a file gives in place of upgrades; their costs are those that all buildings share.
    float PriceCoef = 1;
    std::vector<IdLevelPair> Needs;      // Buildings, with levels counted from the one to be built.
    int Parts = 0;                       // A complex's first parts, each of which may reach the complex's level.
    std::vector<IdLevelPair> PartsNeed;  // Buildings, with levels counted from the complex's.
    std::vector<int> Gifts;              // Levels that cost neither money nor time.
    std::vector<BonusByLevel> Bonuses;   // From level 0 on.

    const BuildingUpgradeParams* GetLevel(int level) const;

    void Fill(const std::vector<UpgradeParams>& costs);

    void Describe(auto& d) {
        d("Id", Id)("Name", Name)("Description", Description)("Type", Type)("Upgrades", Upgrades);
        d("PriceCoef", PriceCoef)("Needs", Needs)("Parts", Parts)("PartsNeed", PartsNeed)("Gifts", Gifts);
        d("Bonuses", Bonuses);
    }
};

struct BuildingsParameters {
    std::vector<UpgradeParams> Costs;  // From level 0 on.
    std::vector<BuildingParams> Buildings;

    const BuildingParams* GetById(int id) const;

    void AfterReading();
    void Describe(auto& d) { d("Costs", Costs)("Buildings", Buildings); }
};

struct ComplexPartUpgrade : UpgradeParams {
    int CapacityBonus = 0;
    int GrowthBonus = 0;  // Produced each hour.

    void Describe(auto& d) {
        UpgradeParams::Describe(d);
        d("CapacityBonus", CapacityBonus)("GrowthBonus", GrowthBonus);
    }
};

struct ComplexPartParams {
    int Id = 0;
    std::string Name;
    int ShowLevel = 0;
    std::vector<ComplexPartUpgrade> Upgrades;

    std::vector<int> Capacity, Growth;  // What a file gives in place of upgrades: their bonuses from level 1 on.

    const ComplexPartUpgrade* GetLevel(int level) const;

    void Describe(auto& d) {
        d("Id", Id)("Name", Name)("ShowLevel", ShowLevel)("Upgrades", Upgrades)("Capacity", Capacity);
        d("Growth", Growth);
    }
};

struct BubblePos {
    int X = 0, Y = 0, Z = 0;

    void Describe(auto& d) { d("X", X)("Y", Y)("Z", Z); }
};

struct ComplexPartsParams {
    int BuildingId = 0;
    vamra::ResourceType Resource = vamra::UNDEFINED_RESOURCE_TYPE;
    tables::BubblePos BubblePos;
    std::vector<ComplexPartParams> UpgradesList;

    const ComplexPartParams* GetPart(int id) const;

    void Describe(auto& d) {
        d("BuildingId", BuildingId)("Resource", Resource)("BubblePos", BubblePos)("UpgradesList", UpgradesList);
    }
};

struct ComplexesUpgradesParameters {
    int ShowBubbleTresholds = 0;       // Percent of the capacity. Spelled so in the file.
    std::vector<UpgradeParams> Costs;  // Of all parts, from level 1 on.
    std::vector<ComplexPartsParams> ComplexesUpgrades;

    float ShowBubbleTresholdsPartial() const { return static_cast<float>(ShowBubbleTresholds) / 100; }
    const ComplexPartsParams* GetByBuildingId(int buildingId) const;

    void AfterReading();
    void Describe(auto& d) {
        d("ShowBubbleTresholds", ShowBubbleTresholds)("Costs", Costs)("ComplexesUpgrades", ComplexesUpgrades);
    }
};

}  // namespace tables
