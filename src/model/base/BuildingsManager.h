#pragma once

#include "base/Date.h"
#include "base/Weak.h"
#include "model/base/Complex.h"

namespace client {

// The club base: one building for each row of the table, what they require of each other, the requests that build and
// collect, and the complexes' production. Buildings last until the next login: windows keep their ids.
// The events ComplexShowBubbleStateChanged and ComplexResourceCountChanged carry a Complex*.
class BuildingsManager : public Target {
public:
    void InitFromProfile(const std::shared_ptr<vamra::DetailedProfile>& detailed);

    const std::vector<std::unique_ptr<Building>>& Buildings() const { return _buildings; }
    int BuildingSlots() const { return _buildingSlots; }  // How many more constructions may begin.

    // Each gives nullptr when there is none such.
    Building* GetBuildingByID(int id) const;
    Complex* GetComplexByID(int id) const;
    ComplexPart* GetComplexPartByID(int buildingId, int id) const;
    Building* GetBuildingByBonus(vamra::BuildingBonusType bonusType) const;

    int GetBuildingCurrentBonusValue(vamra::BuildingBonusType bonusType) const;  // 0 where nothing gives it yet.

    // The first building that is too low for this level, or for the parts of a complex; nullptr when all stand.
    Building* GetRequiredBuilding(const tables::BuildingUpgradeParams* upgParams) const;
    Building* GetRequiredBuildingForUpgrades(const tables::BuildingUpgradeParams* upgParams) const;
    Building* GetRequiredBuildingForUpgrades(const Building& building) const;
    Building* GetRequiredBuildingForUpgrades(const ComplexPart& complexPart) const;
    int GetCompletedRestrictionsCount(std::span<const tables::IdLevelPair> necessaryBuildings) const;
    bool IsMet(const tables::IdLevelPair& needed) const;

    static bool IsInProgress(const Building& building);  // Itself or a part of it, until the server tells of the end.
    int GetBuildingInProgress() const;                   // The id of the first in the table's order; -1 for none.
    bool BuildFinishMark() const;                        // A construction has ended that the player has not looked at.

    // Kept on this device from the start of a construction until the player has seen it finished.
    static bool HasFinishMark(int buildingId);
    static void SetFinishMark(int buildingId, bool mark);

    // False when nothing was sent.
    bool RequestBuildingUpgrade(const Building& building);
    bool RequestBuildingUpgradeBoost(const Building& building);
    bool RequestComplexPartBuild(const ComplexPart& complexPart);
    bool RequestComplexPartBoost(const ComplexPart& complexPart);
    bool RequestCollectBuildingResource(vamra::ResourceType resourceType);

private:
    void AddNewBuilding(const tables::BuildingParams& row, std::shared_ptr<vamra::Building> record);
    Building* FirstUnmet(std::span<const tables::IdLevelPair> needed) const;
    Building* Named(int id) const;
    ComplexPart* Named(int buildingId, int id) const;

    void OnBuildingUpgrade(const vamra::UpgradeBuildingResponse& answer);
    void OnBuildingLevelChange(const vamra::BuildingLevelChange& change);
    void OnComplexPartBuild(const vamra::ComplexUpgradeResponse& answer);
    void OnComplexPartLevelChange(const vamra::ComplexUpgradeLevelChange& change);
    void OnCollectBuildingResource(const vamra::ResourceUpdate& update);
    void UpdatePerSec();
    Moment RateKnownUntil() const;

    std::vector<std::unique_ptr<Building>> _buildings;
    std::vector<Complex*> _generatingComplexes;
    int _buildingSlots = 0;
    Moment _producedUntil = 0;
};

}  // namespace client
