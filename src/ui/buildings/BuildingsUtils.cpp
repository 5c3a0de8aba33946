#include "ui/buildings/BuildingsUtils.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "ui/windows/WindowsManager.h"

namespace client::BuildingsUtils {

namespace {
BuildingsManager& Buildings() { return Game::State().BuildingsManager(); }

void ShowCause(ShopProblems problems, int64_t price, std::function<void()> tryAgain) {
    if (HasFlag(problems, ShopProblems::NotEnoughBuildingUpgrade))
        WindowsManager::OpenPopup("not_enough_building_upgrades");
    else if (HasFlag(problems, ShopProblems::NotEnoughBuildingSlots))
        NotEnoughBuildingSlot();
    else
        Game::WindowsManager().OpenWindow(PrefabNames::ExchangeCurrency, vamra::MONEY,
                                          price - Game::State().GetResourceCount(vamra::MONEY), std::move(tryAgain));
}

bool CanPayForBoost(const IBuildableItem& item) {
    const int64_t cost = GameState::GetBoostCost(static_cast<float>(item.BuildTimeLeft()));
    if (Game::State().GetResourceCount(vamra::BOOSTERS) >= cost) return true;
    Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
    return false;
}

bool Refuse(const std::string& error) {
    Log(LogLevel::Error, error);
    return false;
}
}  // namespace

bool TryUpgradeBuilding(Building& building) {
    const ShopProblems problems = Game::State().CheckUpgradeBuilding(building);
    if (problems == ShopProblems::None) return Buildings().RequestBuildingUpgrade(building);
    if (HasFlag(problems, ShopProblems::UpgradeNotFound)) return false;
    if (HasFlag(problems, ShopProblems::NotEnoughBuildingUpgrade) && ShouldShowDependenciesWindow(building))
        Game::WindowsManager().OpenWindow(PrefabNames::BuildDependenciesWindow, building.Id());
    else
        ShowCause(problems, building.GetNextLevelUpgrade()->Price, [id = building.Id()] { TryUpgradeBuilding(id); });
    return false;
}

bool TryUpgradeBuilding(int id) {
    Building* building = Buildings().GetBuildingByID(id);
    if (!building) return Refuse(Format("TryUpgradeBuilding ERROR - no building with id {0} found", id));
    return TryUpgradeBuilding(*building);
}

bool TryBuildComplexPart(ComplexPart& upgrade) {
    const ShopProblems problems = Game::State().CheckUpgradeComplexPart(upgrade);
    if (problems == ShopProblems::None) return Buildings().RequestComplexPartBuild(upgrade);
    if (HasFlag(problems, ShopProblems::UpgradeNotFound)) return false;
    ShowCause(problems, upgrade.GetNextLevelUpgrade()->Price,
              [buildingId = upgrade.BuildingId(), id = upgrade.Id()] { TryBuildComplexPart(buildingId, id); });
    return false;
}

bool TryBuildComplexPart(int buildingId, int id) {
    const Complex* complex = Buildings().GetComplexByID(buildingId);
    if (!complex) return Refuse(Format("TryUpgradeComplexPart ERROR - no complex with id {0} found", buildingId));
    ComplexPart* part = complex->GetPart(id);
    if (part) return TryBuildComplexPart(*part);
    return Refuse(Format("TryUpgradeComplexPart ERROR - no complex {0} upgrade with id {1} found", buildingId, id));
}

bool TryBoostBuildingUpgrade(const Building& building) {
    return CanPayForBoost(building) && Buildings().RequestBuildingUpgradeBoost(building);
}

bool TryComplexPartBoost(const ComplexPart& upgrade) {
    return CanPayForBoost(upgrade) && Buildings().RequestComplexPartBoost(upgrade);
}

void NotEnoughBuildingSlot() {
    for (const auto& building : Buildings().Buildings()) {
        if (NextBuildable(*building).BuildTimeLeft() < 1) continue;
        Game::WindowsManager().OpenWindow(PrefabNames::SkipPopup, building.get());
        return;
    }
}

bool ShouldShowDependenciesWindow(const IBuildableItem& buildable) {
    return buildable.NecessaryBuildingsToUpgrade().size() == 2;
}

IBuildableItem& NextBuildable(Building& building) {
    const auto* complex = dynamic_cast<Complex*>(&building);
    if (ComplexPart* part = complex ? complex->GetNextComplexPart() : nullptr) return *part;
    return building;
}

const tables::UpgradeParams* NextUpgrade(Building& building) {
    if (const auto* part = dynamic_cast<ComplexPart*>(&NextBuildable(building))) return part->GetNextLevelUpgrade();
    return building.GetNextLevelUpgrade();
}

}  // namespace client::BuildingsUtils
