/*
 * Keeps the club's buildings, sends build, boost and collect requests, and counts what the
 * complexes produce between server messages. A request changes nothing here; the handlers
 * registered in InitFromProfile apply what the server sends. Production runs on one clock,
 * _producedUntil, which UpdatePerSec moves forward on the timer and around level changes and
 * collections. Since the server ends a construction, that clock halts at the planned end until the
 * level change arrives.
 */
#include "model/base/BuildingsManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "platform/storage/Preferences.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

namespace client {

namespace {
using tables::BuildingUpgradeParams;

std::string FinishMarkKey(int buildingId) { return "BUILDING_PANEL_" + ToText(buildingId); }

vamra::ComplexUpgradeRequest GetComplexPartRequest(const ComplexPart& part) {
    vamra::ComplexUpgradeRequest request;
    request.set_id(part.Id());
    request.set_building_id(part.BuildingId());
    return request;
}
}  // namespace

void BuildingsManager::InitFromProfile(const std::shared_ptr<vamra::DetailedProfile>& detailed) {
    // These raw pointers refer to objects that _buildings owns, so both lists are emptied
    // together.
    _generatingComplexes.clear();
    _buildings.clear();
    _buildingSlots = detailed->free_building_slots();
    // Production is counted from now on; the time before this call is not added here.
    _producedUntil = GetTovikTimeMs();
    auto& records = *detailed->mutable_buildings();
    for (const tables::BuildingParams& row : Game::Parameters().BuildingsParameters.Buildings) {
        const auto known = std::ranges::find(records, row.Id, &vamra::Building::id);
        AddNewBuilding(row, known == records.end() ? nullptr : protocol::Part(detailed, &*known));
    }

    using Self = BuildingsManager;
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // Handlers from an earlier login go first, so a repeated call does not register them twice;
    // the timer below is treated likewise.
    server.Remove(this);
    server.Add(ServerCmd::BuildBuilding, this, &Self::OnBuildingUpgrade, HIGH);
    server.Add(ServerCmd::BuildComplex, this, &Self::OnComplexPartBuild, HIGH);
    server.Add(ServerCmd::BuildingLevelChangeEvent, this, &Self::OnBuildingLevelChange, HIGH);
    server.Add(ServerCmd::ComplexLevelChangeEvent, this, &Self::OnComplexPartLevelChange, HIGH);
    server.Add(ServerCmd::GetTypeBuildingResources, this, &Self::OnCollectBuildingResource, HIGH);
    Game::Routiner().RemoveOnTimerTick(this);
    Game::Routiner().AddOnTimerTick(this, &Self::UpdatePerSec);
}

void BuildingsManager::AddNewBuilding(const tables::BuildingParams& row, std::shared_ptr<vamra::Building> record) {
    if (row.Type == tables::BuildingType::Building) {
        _buildings.push_back(std::make_unique<Building>(row, std::move(record)));
    } else if (row.Type == tables::BuildingType::Complex) {
        auto complex = std::make_unique<Complex>(row, std::move(record));
        // The medical centre may be a complex too, but stays out of production, so UpdatePerSec
        // and RateKnownUntil pass it over. The raw pointer outlives the move below, which hands
        // over ownership and leaves the object in place.
        if (row.Id != Building::MED_CENTRE_ID) _generatingComplexes.push_back(complex.get());
        _buildings.push_back(std::move(complex));
    }
}

Building* BuildingsManager::GetBuildingByID(int id) const {
    const auto building = std::ranges::find(_buildings, id, &Building::Id);
    return building == _buildings.end() ? nullptr : building->get();
}

Complex* BuildingsManager::GetComplexByID(int id) const { return dynamic_cast<Complex*>(GetBuildingByID(id)); }

ComplexPart* BuildingsManager::GetComplexPartByID(int buildingId, int id) const {
    const Complex* complex = GetComplexByID(buildingId);
    return complex ? complex->GetPart(id) : nullptr;
}

// The second row is that of level 1, the first at which a building gives anything.
Building* BuildingsManager::GetBuildingByBonus(vamra::BuildingBonusType bonusType) const {
    for (const auto& building : _buildings) {
        const auto& levels = building->Parameters().Upgrades;
        if (levels.size() > 1 && levels[1].GetBuildingBonusValue(bonusType) != BuildingUpgradeParams::NO_BONUS)
            return building.get();
    }
    return nullptr;
}

int BuildingsManager::GetBuildingCurrentBonusValue(vamra::BuildingBonusType bonusType) const {
    const Building* building = GetBuildingByBonus(bonusType);
    const BuildingUpgradeParams* level = building ? building->CurrentUpgrade() : nullptr;
    const int value = level ? level->GetBuildingBonusValue(bonusType) : 0;
    // No building, no row and no bonus all give 0, so callers never see NO_BONUS.
    return value == BuildingUpgradeParams::NO_BONUS ? 0 : value;
}

// An id without a building counts as met. FirstUnmet relies on this: an unmet pair has a building
// to return, so its nullptr can mean that nothing is missing.
bool BuildingsManager::IsMet(const tables::IdLevelPair& needed) const {
    const Building* building = GetBuildingByID(needed.Id);
    return !building || building->Level() >= needed.Level;
}

Building* BuildingsManager::FirstUnmet(std::span<const tables::IdLevelPair> needed) const {
    for (const tables::IdLevelPair& pair : needed)
        if (!IsMet(pair)) return GetBuildingByID(pair.Id);
    return nullptr;
}

Building* BuildingsManager::GetRequiredBuilding(const BuildingUpgradeParams* upgParams) const {
    return upgParams ? FirstUnmet(upgParams->NecessaryBuildings) : nullptr;
}

// Unlike GetRequiredBuilding this reads the list under AllowedUpgrades. For a building or a part
// of a complex it gets the row of the current level, not the next.
Building* BuildingsManager::GetRequiredBuildingForUpgrades(const BuildingUpgradeParams* upgParams) const {
    return upgParams ? FirstUnmet(upgParams->AllowedUpgrades.NecessaryBuildings) : nullptr;
}

Building* BuildingsManager::GetRequiredBuildingForUpgrades(const Building& building) const {
    return GetRequiredBuildingForUpgrades(building.CurrentUpgrade());
}

Building* BuildingsManager::GetRequiredBuildingForUpgrades(const ComplexPart& complexPart) const {
    return GetRequiredBuildingForUpgrades(complexPart.Complex());
}

int BuildingsManager::GetCompletedRestrictionsCount(std::span<const tables::IdLevelPair> necessaryBuildings) const {
    return static_cast<int>(
        std::ranges::count_if(necessaryBuildings, [this](const auto& pair) { return IsMet(pair); }));
}

// A building counts also in the second after its end, while the server's word is on its way.
int BuildingsManager::GetBuildingInProgress() const {
    for (const auto& building : _buildings) {
        if (building->BuildTimeLeft() >= 0) return building->Id();
        const auto* complex = dynamic_cast<const Complex*>(building.get());
        const ComplexPart* part = complex ? complex->GetNextComplexPart() : nullptr;
        if (part && part->BuildTimeLeft() > 0) return building->Id();
    }
    return -1;
}

bool BuildingsManager::BuildFinishMark() const {
    // A mark stays hidden while a construction is recorded in its building, and shows once the
    // finish time is cleared.
    return std::ranges::any_of(
        _buildings, [](const auto& building) { return !IsInProgress(*building) && HasFinishMark(building->Id()); });
}

bool BuildingsManager::IsInProgress(const Building& building) {
    const auto* complex = dynamic_cast<const Complex*>(&building);
    const ComplexPart* part = complex ? complex->GetNextComplexPart() : nullptr;
    // Asks for the finish time, not the time left, so a construction whose time is up still counts
    // until that field is cleared.
    return building.BuildFinishTime() != 0 || (part && part->BuildFinishTime() != 0);
}

bool BuildingsManager::HasFinishMark(int buildingId) {
    return Game::Preferences().GetInt(FinishMarkKey(buildingId)) >= 1;
}
void BuildingsManager::SetFinishMark(int buildingId, bool mark) {
    Game::Preferences().SetInt(FinishMarkKey(buildingId), mark);
}

// Leaves the building as it is; OnBuildingUpgrade sets the finish time when the answer comes.
bool BuildingsManager::RequestBuildingUpgrade(const Building& building) {
    return Game::ServerEventSystem().Request(ServerCmd::BuildBuilding, protocol::Int64(building.Id()));
}

bool BuildingsManager::RequestBuildingUpgradeBoost(const Building& building) {
    return Game::ServerEventSystem().Request(ServerCmd::BoostBuilding, protocol::Int32(building.Id()));
}

bool BuildingsManager::RequestComplexPartBuild(const ComplexPart& complexPart) {
    return Game::ServerEventSystem().Request(ServerCmd::BuildComplex, GetComplexPartRequest(complexPart));
}

bool BuildingsManager::RequestComplexPartBoost(const ComplexPart& complexPart) {
    return Game::ServerEventSystem().Request(ServerCmd::BoostComplex, GetComplexPartRequest(complexPart));
}

// Names a resource, not a building; the answer carries the type by which OnCollectBuildingResource
// finds the complex.
bool BuildingsManager::RequestCollectBuildingResource(vamra::ResourceType resourceType) {
    return Game::ServerEventSystem().Request(ServerCmd::GetTypeBuildingResources, protocol::Number(resourceType));
}

// For ids that come from the server: an unknown one is logged, and the handler returns before it
// changes anything, the free slots included.
Building* BuildingsManager::Named(int id) const {
    Building* building = GetBuildingByID(id);
    if (!building) Log(LogLevel::Error, Format("OnBuildingUpgrade error - unknown building id {0}", id));
    return building;
}

ComplexPart* BuildingsManager::Named(int buildingId, int id) const {
    ComplexPart* part = GetComplexPartByID(buildingId, id);
    if (!part) Log(LogLevel::Error, Format("OnComplexPartUpgrade error - unknown complexUpgrade id {0}", id));
    return part;
}

void BuildingsManager::OnBuildingUpgrade(const vamra::UpgradeBuildingResponse& answer) {
    Building* building = Named(answer.id());
    if (!building) return;
    _buildingSlots = answer.free_building_slots();
    building->UpdateFromUpgradeResponse(answer);
}

void BuildingsManager::OnBuildingLevelChange(const vamra::BuildingLevelChange& change) {
    Building* building = Named(change.id());
    if (!building) return;
    UpdatePerSec();  // At the old rate up to the end, at the new one from there.
    // Say a complex was due at 10 000 ms, the event comes at 12 000 and no other end is pending.
    // The call above stops at 10 000; this sets the finish time to 0, so the call below adds the
    // last 2 seconds at the new level.
    building->UpdateFromLevelUp(change);
    UpdatePerSec();
    _buildingSlots = change.free_building_slots();
}

void BuildingsManager::OnComplexPartBuild(const vamra::ComplexUpgradeResponse& answer) {
    ComplexPart* part = Named(answer.building_id(), answer.id());
    if (!part) return;
    _buildingSlots = answer.free_building_slots();
    part->UpdateFromResponse(answer);
}

void BuildingsManager::OnComplexPartLevelChange(const vamra::ComplexUpgradeLevelChange& change) {
    ComplexPart* part = Named(change.building_id(), change.id());
    if (!part) return;
    // Same order as in OnBuildingLevelChange: the time up to the planned end must be counted
    // before the part changes.
    UpdatePerSec();
    part->UpdateFromLevelUp(change);
    UpdatePerSec();
    if (part->Complex().ShowBubble())
        EventManager::CallEvent(InGameEvent::ComplexResourceCountChanged, &part->Complex());
    _buildingSlots = change.free_building_slots();
}

void BuildingsManager::OnCollectBuildingResource(const vamra::ResourceUpdate& update) {
    const auto complex = std::ranges::find(_generatingComplexes, update.type(), &Complex::ResourceType);
    if (complex == _generatingComplexes.end()) return;
    // Brings the amount up to the moment of collection; otherwise the time since the last count
    // would be added after it.
    UpdatePerSec();
    (*complex)->OnCollectResources();
    EventManager::CallEvent(InGameEvent::ComplexShowBubbleStateChanged, *complex);
}

// Now, or the end of a construction that the server has yet to confirm: from there on the rate is another.
Moment BuildingsManager::RateKnownUntil() const {
    Moment time = GetTovikTimeMs();
    // 0 means no construction and leaves the time alone. With now at 50 000 and ends of 0, 47 000
    // and 60 000 the result is 47 000. One overdue end thus holds back all generating complexes,
    // as they share _producedUntil.
    const auto stopAt = [&](Moment end) { time = end != 0 ? std::min(time, end) : time; };
    for (const Complex* complex : _generatingComplexes) {
        stopAt(complex->BuildFinishTime());
        for (const auto& part : complex->ComplexParts()) stopAt(part->BuildFinishTime());
    }
    return time;
}

// By the server's clock: ticks come later than a second, and not at all while the device sleeps.
void BuildingsManager::UpdatePerSec() {
    const Moment time = RateKnownUntil();
    // The time can lie at or before the last count: two calls in one millisecond, or an end that
    // had passed before the login. Going on would give a zero or negative span.
    if (time <= _producedUntil) return;
    // Subtracted before the cast, since a float cannot hold millisecond timestamps exactly: 2 500
    // ms become 2.5.
    const float seconds = static_cast<float>(time - _producedUntil) / 1000;
    // Set before the events go out, so a handler that leads back here does not count the same span
    // twice.
    _producedUntil = time;
    for (Complex* complex : _generatingComplexes) {
        const int before = complex->AvailableResourceInt();
        if (complex->UpdateAccumulatedResources(seconds))
            EventManager::CallEvent(InGameEvent::ComplexShowBubbleStateChanged, complex);
        // Compares whole amounts, so a tick that leaves the whole number as it was raises no
        // event.
        if (complex->ShowBubble() && complex->AvailableResourceInt() != before)
            EventManager::CallEvent(InGameEvent::ComplexResourceCountChanged, complex);
    }
}

}  // namespace client
