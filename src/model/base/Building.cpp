/*
 * Answers questions about a building from its table row and the server's record of it. The record
 * holds level and finish time, and the level picks the upgrade row that the bonus, prefab and
 * requirement methods read. The two Update methods write server messages into the record, so later
 * queries see them without further steps.
 */
#include "model/base/Building.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"

namespace client {

using tables::BuildingUpgradeParams;

std::string BuildableText(const IBuildableItem& item, const std::string& nameKey) {
    return Format("{0} - {1}, BuildTime: {2}", Localization::Get(nameKey).String, item.Level(),
                  std::max<int64_t>(item.BuildTimeLeft(), 0));
}

// A missing record is replaced by a blank one, so the other methods need no null check; the id is
// then taken from the table.
Building::Building(const tables::BuildingParams& parameters, std::shared_ptr<vamra::Building> record)
    : _internalBuilding(record ? std::move(record) : std::make_shared<vamra::Building>()), _parameters(parameters) {
    _internalBuilding->set_id(parameters.Id);
}

int Building::Level() const { return _internalBuilding->level(); }
int64_t Building::BuildFinishTime() const { return _internalBuilding->build_finish_time(); }
int64_t Building::BuildTimeLeft() const { return GetTimeToServerEndTime(BuildFinishTime()); }
std::string Building::ToString() const { return BuildableText(*this, Name()); }

std::span<const tables::IdLevelPair> Building::NecessaryBuildingsToUpgrade() const {
    if (const BuildingUpgradeParams* next = GetNextLevelUpgrade()) return next->NecessaryBuildings;
    return {};
}

// At the top level there is no next row, GetRequiredBuilding gets nullptr, and this is true as
// well.
bool Building::CanBuild() const { return !Game::State().BuildingsManager().GetRequiredBuilding(GetNextLevelUpgrade()); }

// Takes the first match in table order. With bonuses 5, 5, 8 at levels 1 to 3, level 1 and value 5
// skip level 2 and give level 3.
const BuildingUpgradeParams* Building::NextOtherThan(vamra::BuildingBonusType bonusType, int level, int value) const {
    for (const BuildingUpgradeParams& upgrade : _parameters.Upgrades)
        if (upgrade.Level > level && upgrade.GetBuildingBonusValue(bonusType) != value) return &upgrade;
    return nullptr;
}

const BuildingUpgradeParams* Building::GetUpgradeForNextBonus(vamra::BuildingBonusType bonusType) const {
    // Without a row for the current level the search starts from NO_BONUS, and so finds the first
    // higher level that has a bonus.
    const BuildingUpgradeParams* current = CurrentUpgrade();
    return NextOtherThan(bonusType, Level(),
                         current ? current->GetBuildingBonusValue(bonusType) : BuildingUpgradeParams::NO_BONUS);
}

const BuildingUpgradeParams* Building::GetUpgradeForNextBonus(vamra::BuildingBonusType bonusType,
                                                              int startBonusValue) const {
    for (const BuildingUpgradeParams& start : _parameters.Upgrades)
        if (start.GetBuildingBonusValue(bonusType) == startBonusValue)
            return NextOtherThan(bonusType, start.Level, startBonusValue);
    return nullptr;
}

int Building::PrefabId() const { return CurrentUpgrade() ? CurrentUpgrade()->PrefabId : 0; }
std::string Building::Prefab(int level) const {
    const tables::BuildingUpgradeParams* row = GetLevelUpgrade(level);
    return Format("building_{0}_{1}_{2}", Id(), row ? row->PrefabId : 0, Name());
}

void Building::UpdateFromUpgradeResponse(const vamra::UpgradeBuildingResponse& buildingUpgrade) {
    _internalBuilding->set_build_finish_time(buildingUpgrade.build_finish_time());
}

void Building::UpdateFromLevelUp(const vamra::BuildingLevelChange& buildingLevelChange) {
    // 0 means that nobody builds, so BuildTimeLeft and BuildingsManager::IsInProgress no longer
    // work with the old end.
    _internalBuilding->set_build_finish_time(0);
    _internalBuilding->set_level(buildingLevelChange.level());
}

}  // namespace client
