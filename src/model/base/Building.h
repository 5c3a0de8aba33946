#pragma once

#include "protocol/Fwd.h"
#include "tables/Buildings.h"

#include <memory>
#include <span>

namespace client {

// Anything that can be under construction.
class IBuildableItem {
public:
    virtual ~IBuildableItem() = default;

    virtual int Id() const = 0;
    virtual int Level() const = 0;              // 0: not built yet.
    virtual int64_t BuildTimeLeft() const = 0;  // Seconds; above 0 exactly while a construction runs.
    virtual std::span<const tables::IdLevelPair> NecessaryBuildingsToUpgrade() const = 0;
    virtual std::string ToString() const = 0;
};

// One building of the club base: its row of the table and the server's record of it. It never changes its level by
// itself, also when its time is up: the end of a construction comes from the server.
class Building : public IBuildableItem {
public:
    // As the table has them.
    static constexpr int STADIUM_ID = 1, TRAINING_ID = 2, SHOPPING_ID = 3, PRO_ID = 4, MED_CENTRE_ID = 5, BASE_ID = 6,
                         OFFICE_ID = 7;

    // Without a record it is not built.
    Building(const tables::BuildingParams& parameters, std::shared_ptr<vamra::Building> record);

    const tables::BuildingParams& Parameters() const { return _parameters; }
    int Id() const override { return _parameters.Id; }
    const std::string& Name() const { return _parameters.Name; }  // A key of the translations.
    int Level() const override;
    int64_t BuildFinishTime() const;  // 0 when nobody builds.
    int64_t BuildTimeLeft() const override;
    std::string ToString() const override;

    // nullptr where the table has no such level.
    const tables::BuildingUpgradeParams* GetLevelUpgrade(int level) const { return _parameters.GetLevel(level); }
    const tables::BuildingUpgradeParams* CurrentUpgrade() const { return GetLevelUpgrade(Level()); }
    const tables::BuildingUpgradeParams* GetNextLevelUpgrade() const { return GetLevelUpgrade(Level() + 1); }

    std::span<const tables::IdLevelPair> NecessaryBuildingsToUpgrade() const override;  // None at the top level.
    bool CanBuild() const;                                                              // All of these stand.

    // The next level at which this bonus differs from what it is now, or from where it first has this value.
    const tables::BuildingUpgradeParams* GetUpgradeForNextBonus(vamra::BuildingBonusType bonusType) const;
    const tables::BuildingUpgradeParams* GetUpgradeForNextBonus(vamra::BuildingBonusType bonusType,
                                                                int startBonusValue) const;

    // The stage of its model, and that model's name: now, or at some level.
    int PrefabId() const;
    std::string Prefab() const { return Prefab(Level()); }
    std::string Prefab(int level) const;

    void UpdateFromUpgradeResponse(const vamra::UpgradeBuildingResponse& buildingUpgrade);
    virtual void UpdateFromLevelUp(const vamra::BuildingLevelChange& buildingLevelChange);

protected:
    const std::shared_ptr<vamra::Building> _internalBuilding;

private:
    const tables::BuildingUpgradeParams* NextOtherThan(vamra::BuildingBonusType bonusType, int level, int value) const;

    const tables::BuildingParams& _parameters;
};

// "Stadium - 3, BuildTime: 20", for the developer console.
std::string BuildableText(const IBuildableItem& item, const std::string& nameKey);

}  // namespace client
