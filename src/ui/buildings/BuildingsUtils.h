#pragma once

#include "model/base/Complex.h"

// What happens when the player asks to build, or to finish at once. Either the request is sent, and the result is true;
// or he is led to what stands in the way: other buildings, the construction that takes the last slot, missing money or
// boosters. Whoever wants the answer listens to the server's commands.
namespace client::BuildingsUtils {

bool TryUpgradeBuilding(Building& building);
bool TryUpgradeBuilding(int id);
bool TryBuildComplexPart(ComplexPart& upgrade);
bool TryBuildComplexPart(int buildingId, int id);

bool TryBoostBuildingUpgrade(const Building& building);
bool TryComplexPartBoost(const ComplexPart& upgrade);

void NotEnoughBuildingSlot();  // Offers to finish the first construction that runs.
bool ShouldShowDependenciesWindow(const IBuildableItem& buildable);

// What is built next there, or being built: a complex's next part, else the building's next level.
IBuildableItem& NextBuildable(Building& building);
const tables::UpgradeParams* NextUpgrade(Building& building);  // Its price and time; nullptr when all is built.

}  // namespace client::BuildingsUtils
