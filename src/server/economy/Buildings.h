#pragma once

#include "server/Commands.h"

namespace server {

void SetBuildingLevel(Request& request, int buildingId, int level);  // At once, and without news.
int BuildingLevel(const Request& request, int buildingId);           // 0 when it is not built.
bool IsBaseComplete(const Request& request);                         // Nothing is left to build.

// What the building that has this kind of bonus gives at its level; 0 when there is none.
int BuildingBonus(const Request& request, vamra::BuildingBonusType type);

// How much of a resource the club's complex holds at most, such as the medical centre's kits.
int Capacity(const Request& request, vamra::ResourceType type);

// Makes the stores of the producing complexes so full, from 0 to 1.
void FillStores(Request& request, float part);

}  // namespace server
