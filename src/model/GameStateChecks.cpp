/*
 * Sets what the player's permissions allow and finds what stands in the way of buying, training or
 * upgrading. The checks compare GetResourceCount with a price from the tables or from the object
 * itself, and those that look for several obstacles join them with |, so that one answer can carry
 * them all. They reach the squad through Team(), so those that count players or training fees need
 * a login first.
 */
#include "app/Game.h"
#include "app/services/TovikLogger.h"
#include "model/GameState.h"
#include "model/Permissions.h"
#include "model/base/BuildingsManager.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "tables/Parameters.h"

namespace client {

using enum ShopProblems;

// The rights build on each other: ASSIGN_ROLES brings the cheats, and the cheats bring the console
// log. Everything is assigned anew, so a profile with fewer rights loses those of the one before.
// The event comes last, so that a listener who asks CheatsOn gets the new value.
void GameState::SetupPermissions(const vamra::DetailedProfile& details) {
    _adminOn = details.permissions() & vamra::ASSIGN_ROLES;
    _cheatsOn = _adminOn || (details.permissions() & vamra::CHEATING);
    TovikLogger::LogToConsoleEnabled = _cheatsOn || (details.permissions() & vamra::VIEW_LOGS);
    OnCheatsAllowed.Raise(_cheatsOn);
}

int64_t GameState::GetBoostCost(float seconds) { return Game::Parameters().GlobalParams.GetBoostCost(seconds); }

ShopProblems GameState::CheckSpaceForPlayer() {
    // The limit itself is already too many: with a limit of 30, a team of 29 has room and one of
    // 30 has none.
    const int limit = Game::Parameters().PlayersGenerationParams.Options.PlayersTransferLimit;
    return ProblemIf(Team().PlayersCount() >= limit, NotEnoughSpaceForPlayer);
}

ShopProblems GameState::CheckBuyPlayer(const TransferSlot& slot) {
    // Only MONEY and BOOSTERS have a problem of their own here; a price in another resource is
    // never reported as too high.
    const bool tooDear = GetResourceCount(slot.PriceType) < slot.Price;
    return ProblemIf(tooDear && slot.PriceType == vamra::MONEY, NotEnoughResourcesMoney) |
           ProblemIf(tooDear && slot.PriceType == vamra::BOOSTERS, NotEnoughResourcesBoosters) | CheckSpaceForPlayer();
}

ShopProblems GameState::CheckTrainPlayer(const Player& player) {
    // TrainingFeesDue comes on top of the cost: with 120 XP, a cost of 100 and 30 due, the XP
    // don't suffice.
    return ProblemIf(GetResourceCount(vamra::XP) < player.GetTrainCost() + Team().TrainingFeesDue(),
                     NotEnoughResourcesXp) |
           ProblemIf(player.IsMaxLevelCurrent(), MaxLevelAlreadyReached);
}

ShopProblems GameState::CheckMasterClassPlayer(const Player& player, vamra::MasterClassType type) {
    vamra::ResourceType price;
    // CanBuyStartMC has to set the price whenever it answers false, because the variable starts
    // without a value and is read next.
    if (Game::Parameters().MasterClassParameters.CanBuyStartMC(type, player.Kicker(), ClubView(), price)) return None;
    if (price == vamra::UNDEFINED_RESOURCE_TYPE) return None;
    return price == vamra::PRO_POINTS ? NotEnoughResourcesProPoints : NotEnoughContracts;
}

tables::ClubView GameState::ClubView() {
    // Both functions hold this object and ask it at each call, so the view shows current amounts
    // but must not outlive the GameState.
    return {[this](vamra::ResourceType type) { return GetResourceCount(type); },
            [this](vamra::BuildingBonusType type) { return BuildingsManager().GetBuildingCurrentBonusValue(type); }};
}

ShopProblems GameState::CheckBuyShopPack(const tables::ShopPack& pack) {
    // Room in the team matters only for a pack whose prize has SetTemplates; a full team can still
    // buy the others.
    return ProblemIf(GetResourceCount(vamra::BOOSTERS) < pack.BoosterPrice, NotEnoughResourcesBoosters) |
           (pack.Prize.SetTemplates.empty() ? None : CheckSpaceForPlayer());
}

ShopProblems GameState::CheckRequestContractedPlayer(vamra::ResourceType contractType) {
    const int needed = Game::Parameters().PacksParameters.GetContractCap(contractType);
    return ProblemIf(GetResourceCount(contractType) < needed, NotEnoughContracts) | CheckSpaceForPlayer();
}

ShopProblems GameState::CheckUpgradeBuilding(const Building& building) {
    const tables::BuildingUpgradeParams* next = building.GetNextLevelUpgrade();
    // Without a next level there is no price to compare, so this must come before next is used.
    if (!next) return UpgradeNotFound;
    const auto* complex = dynamic_cast<const Complex*>(&building);
    // A complex must also have no next part left to build. For other buildings the cast gives null
    // and CanBuild alone decides.
    return ProblemIf(!building.CanBuild() || (complex && complex->GetNextComplexPart()), NotEnoughBuildingUpgrade) |
           ProblemIf(BuildingsManager().BuildingSlots() == 0, NotEnoughBuildingSlots) |
           ProblemIf(GetResourceCount(vamra::MONEY) < next->Price, NotEnoughResourcesMoney);
}

ShopProblems GameState::CheckUpgradeComplexPart(const ComplexPart& part) {
    // Found before the search for the next level, so that a missing building is reported together
    // with UpgradeNotFound.
    const ShopProblems others =
        ProblemIf(BuildingsManager().GetRequiredBuildingForUpgrades(part) != nullptr, NotEnoughBuildingUpgrade);
    const tables::ComplexPartUpgrade* next = part.GetNextLevelUpgrade();
    if (!next) return others | UpgradeNotFound;
    return others | ProblemIf(GetResourceCount(vamra::MONEY) < next->Price, NotEnoughResourcesMoney) |
           ProblemIf(BuildingsManager().BuildingSlots() == 0, NotEnoughBuildingSlots);
}

}  // namespace client
