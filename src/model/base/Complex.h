#pragma once

#include "model/base/Building.h"

namespace client {

class Complex;

// A part of a complex, built level by level like a building.
class ComplexPart : public IBuildableItem {
public:
    ComplexPart(client::Complex& complex, const tables::ComplexPartParams& parameters,
                std::shared_ptr<vamra::ComplexUpgrade> record);

    const tables::ComplexPartParams& UpgradeParamList() const { return _upgradeParamList; }
    client::Complex& Complex() const { return _complex; }
    int Id() const override { return _upgradeParamList.Id; }
    int BuildingId() const;
    int Level() const override;
    int64_t BuildFinishTime() const;  // 0 when nobody builds.
    int64_t BuildTimeLeft() const override;
    std::span<const tables::IdLevelPair> NecessaryBuildingsToUpgrade() const override;
    std::string ToString() const override;

    const tables::ComplexPartUpgrade* GetCurrentLevelUpgrade() const { return _upgradeParamList.GetLevel(Level()); }
    const tables::ComplexPartUpgrade* GetNextLevelUpgrade() const;  // Makes sense for the complex's next part only.

    void UpdateFromResponse(const vamra::ComplexUpgradeResponse& response);
    void UpdateFromLevelUp(const vamra::ComplexUpgradeLevelChange& levelChange);

private:
    client::Complex& _complex;
    const tables::ComplexPartParams& _upgradeParamList;
    const std::shared_ptr<vamra::ComplexUpgrade> _internalUpgrade;
};

// A building of parts, which together produce and store one resource. The amount is the client's own count between two
// collections; what a collection brings, the server says.
class Complex : public Building {
public:
    // One that the table of complexes lacks has no parts and produces nothing.
    Complex(const tables::BuildingParams& parameters, std::shared_ptr<vamra::Building> record);
    Complex(const Complex&) = delete;

    const std::vector<std::unique_ptr<ComplexPart>>& ComplexParts() const { return _complexParts; }
    ComplexPart* GetPart(int id) const;
    std::string ToString() const override;

    // The parts of a level are built in the table's order, and all before the complex's next level.
    ComplexPart* GetNextComplexPart() const;
    int GetNextComplexPartLvl() const;  // -1 when all are built.
    int GetBuiltUpgradesOnCurrentLevel() const;

    vamra::ResourceType ResourceType() const;
    int TotalGrowth() const { return _totalGrowth; }  // Each hour.
    int TotalCapacity() const { return _totalCapacity; }
    float AvailableResource() const;
    void SetAvailableResource(float amount);
    int AvailableResourceInt() const;
    bool IsFull() const { return AvailableResourceInt() == _totalCapacity; }
    float FillRatio() const;
    float TimeUntilFull() const;  // Hours.
    bool ShowBubble() const { return _showBubble; }

    bool UpdateAccumulatedResources(float dt);  // Seconds. True only in the step that makes the bubble due.
    bool UpdateShowBubble();
    void UpdateGrowthAndCapacity();
    void FullFill() { SetAvailableResource(static_cast<float>(_totalCapacity)); }
    void OnCollectResources();
    void UpdateFromLevelUp(const vamra::BuildingLevelChange& buildingLevelChange) override;

private:
    std::span<const tables::IdLevelPair> AllowedParts() const;
    bool IsBuilt(const tables::IdLevelPair& allowed) const;
    const tables::IdLevelPair* NextAllowedPart() const;

    const tables::ComplexPartsParams* _complexPartsParams;
    std::vector<std::unique_ptr<ComplexPart>> _complexParts;
    int _totalGrowth = 0, _totalCapacity = 0;
    bool _showBubble = false;
};

}  // namespace client
