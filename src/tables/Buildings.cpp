#include "tables/Buildings.h"

#include "tables/Rounding.h"
#include "tables/Rows.h"

namespace tables {

int BuildingUpgradeParams::GetBuildingBonusValue(vamra::BuildingBonusType type) const {
    const auto* bonus = FindRow(BuildingBonuses, &BuildingBonusItem::Type, type);
    return bonus ? bonus->Value : NO_BONUS;
}

const BuildingUpgradeParams* BuildingParams::GetLevel(int level) const {
    return FindRow(Upgrades, &UpgradeParams::Level, level);
}

const BuildingParams* BuildingsParameters::GetById(int id) const { return FindRow(Buildings, &BuildingParams::Id, id); }

const ComplexPartUpgrade* ComplexPartParams::GetLevel(int level) const {
    return FindRow(Upgrades, &UpgradeParams::Level, level);
}

const ComplexPartParams* ComplexPartsParams::GetPart(int id) const {
    return FindRow(UpgradesList, &ComplexPartParams::Id, id);
}

const ComplexPartsParams* ComplexesUpgradesParameters::GetByBuildingId(int buildingId) const {
    return FindRow(ComplexesUpgrades, &ComplexPartsParams::BuildingId, buildingId);
}

void BuildingParams::Fill(const std::vector<UpgradeParams>& costs) {
    if (!Upgrades.empty()) return;
    for (const UpgradeParams& cost : costs) {
        auto& row = Upgrades.emplace_back();
        static_cast<UpgradeParams&>(row) = cost;
        row.Price = RoundDownToFirstDigits(PriceCoef * static_cast<float>(cost.Price), 2);
        for (const BonusByLevel& bonus : Bonuses)
            row.BuildingBonuses.push_back({bonus.Type, Entry(bonus.Values, cost.Level)});
        if (cost.Level == 0) continue;
        if (std::ranges::count(Gifts, cost.Level)) row.Price = row.ConstructionTime = 0;
        const auto require = [&](const std::vector<IdLevelPair>& needs, std::vector<IdLevelPair>& necessary) {
            for (const IdLevelPair& need : needs)
                if (cost.Level + need.Level > 0) necessary.push_back({need.Id, cost.Level + need.Level});
        };
        require(Needs, row.NecessaryBuildings);
        require(PartsNeed, row.AllowedUpgrades.NecessaryBuildings);
        for (int part = 1; part <= Parts; ++part) row.AllowedUpgrades.Upgrades.push_back({part, cost.Level});
    }
}

void BuildingsParameters::AfterReading() {
    for (BuildingParams& building : Buildings) building.Fill(Costs);
}

void ComplexesUpgradesParameters::AfterReading() {
    for (auto& complex : ComplexesUpgrades)
        for (auto& part : complex.UpgradesList)
            if (part.Upgrades.empty())
                for (const UpgradeParams& cost : Costs)
                    part.Upgrades.push_back(
                        {cost, Entry(part.Capacity, cost.Level - 1), Entry(part.Growth, cost.Level - 1)});
}

}  // namespace tables
