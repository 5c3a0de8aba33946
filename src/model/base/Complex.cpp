/*
 * Keeps the levels of a complex and its parts, and counts the resource they produce. The totals
 * for growth and capacity are summed from the table rows of the parts' current levels. They are
 * therefore counted again when the complex is made and after each level-up. Between collections a
 * time step adds growth to the amount in the building's record, stops it at the capacity and
 * decides whether the bubble is due. Which part comes next is read from the row of the complex's
 * current level, and the parts ask the complex for it.
 */
#include "model/base/Complex.h"

#include "app/Game.h"
#include "base/Log.h"
#include "model/Formats.h"
#include "protocol/Records.h"
#include "tables/Parameters.h"

#include <cmath>

namespace client {

// A part without a record gets an empty one of its own, so the other methods can read it without a
// test for null. That one is not added to the building's record.
ComplexPart::ComplexPart(client::Complex& complex, const tables::ComplexPartParams& parameters,
                         std::shared_ptr<vamra::ComplexUpgrade> record)
    : _complex(complex), _upgradeParamList(parameters),
      _internalUpgrade(record ? std::move(record) : std::make_shared<vamra::ComplexUpgrade>()) {}

int ComplexPart::BuildingId() const { return _complex.Id(); }
int ComplexPart::Level() const { return _internalUpgrade->level(); }
int64_t ComplexPart::BuildFinishTime() const { return _internalUpgrade->build_finish_time(); }
int64_t ComplexPart::BuildTimeLeft() const { return GetTimeToServerEndTime(BuildFinishTime()); }
std::string ComplexPart::ToString() const { return BuildableText(*this, _upgradeParamList.Name); }

// The condition belongs to the level of the complex, so all its parts share the same list.
std::span<const tables::IdLevelPair> ComplexPart::NecessaryBuildingsToUpgrade() const {
    if (const auto* level = _complex.CurrentUpgrade()) return level->AllowedUpgrades.NecessaryBuildings;
    return {};
}

const tables::ComplexPartUpgrade* ComplexPart::GetNextLevelUpgrade() const {
    const int level = _complex.GetNextComplexPartLvl();
    return level < 1 ? nullptr : _upgradeParamList.GetLevel(level);
}

void ComplexPart::UpdateFromResponse(const vamra::ComplexUpgradeResponse& response) {
    _internalUpgrade->set_build_finish_time(response.build_finish_time());
}

// The new level must be in the record before the totals are counted, because they are looked up by
// Level().
void ComplexPart::UpdateFromLevelUp(const vamra::ComplexUpgradeLevelChange& levelChange) {
    _internalUpgrade->set_build_finish_time(0);
    _internalUpgrade->set_level(levelChange.level());
    _complex.UpdateGrowthAndCapacity();
}

Complex::Complex(const tables::BuildingParams& parameters, std::shared_ptr<vamra::Building> record)
    : Building(parameters, std::move(record)),
      _complexPartsParams(Game::Parameters().ComplexesUpgradesParameters.GetByBuildingId(parameters.Id)) {
    // Leaving here keeps both totals at 0, so time steps produce nothing.
    if (!_complexPartsParams) {
        Log(LogLevel::Error, Format("No parts are known of complex {0}", Id()));
        return;
    }
    auto& records = *_internalBuilding->mutable_upgrades();
    // The table decides which parts exist and in what order. A record whose id has no row is
    // passed over.
    for (const tables::ComplexPartParams& row : _complexPartsParams->UpgradesList) {
        const auto known = std::ranges::find(records, row.Id, &vamra::ComplexUpgrade::id);
        _complexParts.push_back(std::make_unique<ComplexPart>(
            *this, row, known == records.end() ? nullptr : protocol::Part(_internalBuilding, &*known)));
    }
    UpdateGrowthAndCapacity();
}

ComplexPart* Complex::GetPart(int id) const {
    const auto part = std::ranges::find(_complexParts, id, &ComplexPart::Id);
    return part == _complexParts.end() ? nullptr : part->get();
}

std::string Complex::ToString() const {
    std::string text = Format("{0} \n", Building::ToString());
    for (const auto& part : _complexParts) text += Format("       {0} \n", part->ToString());
    return text;
}

std::span<const tables::IdLevelPair> Complex::AllowedParts() const {
    if (const auto* level = CurrentUpgrade()) return level->AllowedUpgrades.Upgrades;
    return {};
}

// A part that doesn't exist holds nothing up.
bool Complex::IsBuilt(const tables::IdLevelPair& allowed) const {
    const ComplexPart* part = GetPart(allowed.Id);
    // A higher level counts as built too: a part at 3 satisfies a row that asks for 2.
    return !part || part->Level() >= allowed.Level;
}

// The first row still unmet. If parts 7 and 8 are both allowed to level 2, and 7 stands at 2 but 8
// at 1, this is the row of 8.
const tables::IdLevelPair* Complex::NextAllowedPart() const {
    for (const tables::IdLevelPair& allowed : AllowedParts())
        if (!IsBuilt(allowed)) return &allowed;
    return nullptr;
}

ComplexPart* Complex::GetNextComplexPart() const {
    const tables::IdLevelPair* next = NextAllowedPart();
    // GetPart finds the part here, since IsBuilt passes over rows whose part doesn't exist.
    return next ? GetPart(next->Id) : nullptr;
}

int Complex::GetNextComplexPartLvl() const {
    const tables::IdLevelPair* next = NextAllowedPart();
    return next ? next->Level : -1;
}

// Rows without a part count as built, so the count reaches the length of the list exactly when
// NextAllowedPart gives nullptr.
int Complex::GetBuiltUpgradesOnCurrentLevel() const {
    return static_cast<int>(std::ranges::count_if(AllowedParts(), [this](const auto& part) { return IsBuilt(part); }));
}

vamra::ResourceType Complex::ResourceType() const {
    return _complexPartsParams ? _complexPartsParams->Resource : vamra::UNDEFINED_RESOURCE_TYPE;
}

float Complex::AvailableResource() const { return _internalBuilding->available_resource(); }
void Complex::SetAvailableResource(float amount) { _internalBuilding->set_available_resource(amount); }

int Complex::AvailableResourceInt() const {
    const float amount = AvailableResource();
    // The fraction is cut off, so 12.9 gives 12. The limit of 2e9 lies below the largest int, as
    // converting a float beyond that range is undefined.
    return amount > 0 ? static_cast<int>(std::min(amount, 2e9f)) : 0;
}

float Complex::FillRatio() const {
    return _totalCapacity < 1 ? 0 : static_cast<float>(AvailableResourceInt()) / static_cast<float>(_totalCapacity);
}

float Complex::TimeUntilFull() const {
    // 0 also stands for a complex that produces nothing, not only for a full one. Otherwise a
    // capacity of 300 with 100 stored and a growth of 50 gives 4 hours.
    if (_totalCapacity < 1 || _totalGrowth == 0) return 0;
    return static_cast<float>(_totalCapacity - AvailableResourceInt()) / static_cast<float>(_totalGrowth);
}

bool Complex::UpdateAccumulatedResources(float dt) {
    // Growth is per hour and dt in seconds: 120 an hour over 30 seconds adds 1. The record keeps
    // the fraction, so steps that add less than a whole unit still sum up.
    const float amount = AvailableResource() + static_cast<float>(_totalGrowth) * dt / 3600;
    SetAvailableResource(std::min(amount, static_cast<float>(_totalCapacity)));
    // While the bubble shows it is not judged again here; only a direct call of UpdateShowBubble
    // can take it down.
    return !_showBubble && UpdateShowBubble();
}

bool Complex::UpdateShowBubble() {
    const float threshold = Game::Parameters().ComplexesUpgradesParameters.ShowBubbleTresholdsPartial();
    // Without the test of growth a complex of capacity 0 would pass, as 0 <= 0. With a threshold
    // of 0.5 and a capacity of 200 the bubble is due from 100.
    _showBubble = _totalGrowth >= 1 &&
                  threshold * static_cast<float>(_totalCapacity) <= static_cast<float>(AvailableResourceInt());
    return _showBubble;
}

void Complex::UpdateGrowthAndCapacity() {
    _totalGrowth = _totalCapacity = 0;
    // At level 0 the totals stay 0, whatever levels the parts have.
    if (Level() == 0) return;
    for (const auto& part : _complexParts)
        if (const tables::ComplexPartUpgrade* level = part->GetCurrentLevelUpgrade()) {
            _totalGrowth += level->GrowthBonus;
            _totalCapacity += level->CapacityBonus;
        }
}

void Complex::OnCollectResources() {
    SetAvailableResource(0);
    // Needed because the time step leaves a showing bubble alone.
    UpdateShowBubble();
}

void Complex::UpdateFromLevelUp(const vamra::BuildingLevelChange& buildingLevelChange) {
    Building::UpdateFromLevelUp(buildingLevelChange);
    // Comes after the base class has taken the change, since the totals depend on Level().
    UpdateGrowthAndCapacity();
}

}  // namespace client
