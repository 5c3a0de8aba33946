#include "tables/Buildings.h"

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

}  // namespace tables
