/*
 * Tells which trainings a player can take, what they cost and how long they last. `Join` has to
 * run first, as it supplies the player limits, the youngest age and the resource for each rarity.
 * `CanBuyStartMC` then combines the rest: the building's bonus decides availability, and the price
 * is compared with what the club owns. Perk and talent training take their price and time from the
 * row nearest to the player's level, rarity training from the row of his exact rarity.
 */
#include "tables/MasterClass.h"

#include "tables/PlayersGeneration.h"
#include "tables/Rounding.h"
#include "tables/Rows.h"

#include <team.pb.h>
#include <cmath>

namespace tables {

namespace {
int SumOfPerkLevels(const vamra::Kicker& player) {
    int sum = 0;
    for (const auto& perk : player.perks())
        if (perk.type() != vamra::NONE_PERK) sum += perk.level();
    return sum;
}
}  // namespace

// A fixed time applies to everyone, and its price of 1 leaves the cost to the caller's
// multipliers. Otherwise the nearest row counts: with rows for 2 and 5, a key of 4 takes 5.
// Without usable rows the result is empty.
MCTimeStruct TrainingParam::GetTrainTime(int key) const {
    if (Time != 0) return {Time, 1};
    const tables::Training* nearest = nullptr;
    // A row is keyed by talent or by perk levels; a talent of -1 means that it goes by perks.
    const auto keyOf = [](const tables::Training& row) { return row.Talent != -1 ? row.Talent : row.Perks; };
    for (const auto& row : Training) {
        if (row.Time == -1 || keyOf(row) == -1) continue;
        // A strict comparison, so of two rows equally near the earlier one stays.
        if (!nearest || std::abs(keyOf(row) - key) < std::abs(keyOf(*nearest) - key)) nearest = &row;
    }
    return nearest ? MCTimeStruct{nearest->Time, static_cast<float>(nearest->Price)} : MCTimeStruct{};
}

const TrainingParam* MasterClassParameters::GetTrainingParams(vamra::MasterClassType type) const {
    switch (type) {
        case vamra::PERK_TRAINING:
            return &Trainings.PerkTraining;
        case vamra::POSITION_TRAINING:
            return &Trainings.PositionTraining;
        case vamra::TALENT_TRAINING:
            return &Trainings.TalentTraining;
        case vamra::RARITY_TRAINING:
            return &Trainings.RarityTraining;
        default:
            return nullptr;
    }
}

// The player's own limits are checked before the building, so that nobody is told to build for a
// training that can't help him. A bonus of 0 closes the four trainings handled here.
McAvailabilityStatus MasterClassParameters::GetMcAvailabilityStatus(vamra::MasterClassType type,
                                                                    const vamra::Kicker& player,
                                                                    int buildingBonus) const {
    using enum McAvailabilityStatus;
    const auto ifBuilt = [](bool open) { return open ? Available : BlockedByBuilding; };
    switch (type) {
        case vamra::PERK_TRAINING: {
            const auto& perks = player.perks();
            // One perk below the top level is enough to keep training open, even when he can't get
            // another perk.
            const bool canGrow = std::any_of(perks.begin(), perks.end(), [&](const vamra::Perk& perk) {
                return perk.level() < _progress->Limits.MaxPerkLevel;
            });
            if (!canGrow && perks.size() == _progress->Limits.MaxPerks) return TotalMax;
            if (!canGrow && perks.size() >= _progress->GetMaxPerks(player.rarity())) return MaxForRarity;
            return ifBuilt(buildingBonus != 0);
        }
        case vamra::POSITION_TRAINING:
            if (player.position() == vamra::GK) return Unavailable;
            if (player.combination() != vamra::UNDEFINED_POSITION) return TotalMax;
            return ifBuilt(buildingBonus != 0);
        case vamra::TALENT_TRAINING:
            // The price table sets the top talent: without a row for the next level there is
            // nothing to train for.
            if (!FindRow(BaseTalentPrices, &TalentPrice::Lvl, player.talent() + 1)) return TotalMax;
            // The bonus is also the highest talent to train up to. With a bonus of 5, talent 4 may
            // train and talent 5 is blocked by the building; rarity works the same way.
            return ifBuilt(buildingBonus != 0 && player.talent() < buildingBonus);
        case vamra::RARITY_TRAINING:
            if (player.rarity() >= _progress->Limits.BestRarity) return MasteredRarity;
            if (!GetRarityParams(player.rarity())) return Unavailable;
            return ifBuilt(buildingBonus != 0 && player.rarity() < buildingBonus);
        default:
            return Available;
    }
}

const Training* MasterClassParameters::GetRarityParams(int rarityId) const {
    return FindRow(Trainings.RarityTraining.Training, &Training::Rarity, rarityId);
}

int64_t MasterClassParameters::GetTrainPrice(vamra::MasterClassType type, const vamra::Kicker& player) const {
    const TrainingParam* block = GetTrainingParams(type);
    if (!block) return 0;
    // The coefficients start at the youngest age: if that is 16, a player of 18 uses entry 2.
    const float age = Entry(AgeCoeff, player.age() - _youngestAge);
    float price = 0;
    switch (type) {
        case vamra::PERK_TRAINING:
            // Perk levels pick the base price and talent raises it. A base of 100 and a multiplier
            // of 1.5 make 225 for talent 3, and just 100 for talent 1.
            price = block->GetTrainTime(SumOfPerkLevels(player)).Price *
                    std::pow(block->PriceMultiplierUpgrade, static_cast<float>(player.talent() - 1));
            break;
        case vamra::POSITION_TRAINING:
            if (const auto* row = FindRow(BaseTalentPrices, &TalentPrice::Lvl, player.talent()))
                price = static_cast<float>(row->Price);
            break;
        case vamra::TALENT_TRAINING:
            // The roles are swapped here: talent picks the base price and the perk levels are the
            // exponent.
            price = block->GetTrainTime(player.talent()).Price *
                    std::pow(block->PriceMultiplierUpgrade, static_cast<float>(SumOfPerkLevels(player)));
            break;
        default: {  // Rarity: contracts, less what selling him would bring.
            const Training* row = GetRarityParams(player.rarity());
            if (!row) return 0;
            const Contracts* sale = _progress->GetPlayerRarityForTransferById(player.rarity());
            // Needing 50 contracts, with a sale worth 20 and a coefficient of 0.5, leaves 40; an
            // age coefficient of 1.25 makes that 50. This result skips the rarity multiplier and
            // the rounding to first digits below.
            const float contracts = static_cast<float>(row->NeedContractCount) -
                                    block->PriceCoeff * static_cast<float>(sale ? sale->Amount : 0);
            return static_cast<int64_t>(std::floor(contracts * age));
        }
    }
    return RoundDownToFirstDigits(
        std::floor(price * Entry(RarityMultiplier, player.rarity()) * block->PriceCoeff * age), 3);
}

int64_t MasterClassParameters::GetTrainTime(vamra::MasterClassType type, const vamra::Kicker& player) const {
    const TrainingParam* block = GetTrainingParams(type);
    if (!block) return 0;
    // Rarity rows are matched exactly, not by the nearest talent or perks. A negative time in the
    // row, which marks it as unset, becomes 0.
    if (type == vamra::RARITY_TRAINING && block->Time == 0) {
        const Training* row = GetRarityParams(player.rarity());
        return row ? std::max<int64_t>(row->Time, 0) : 0;
    }
    // Position training goes by talent too, unless the block has a fixed time.
    return block->GetTrainTime(type == vamra::PERK_TRAINING ? SumOfPerkLevels(player) : player.talent()).Time;
}

// When the training isn't available, `priceResource` stays undefined. When only the means are
// lacking, it is already set, so the caller can tell what the club is short of.
bool MasterClassParameters::CanBuyStartMC(vamra::MasterClassType type, const vamra::Kicker& player,
                                          const ClubView& club, vamra::ResourceType& priceResource) const {
    priceResource = vamra::UNDEFINED_RESOURCE_TYPE;
    const int bonus = club.GetBuildingBonus(GetBuildingBonusTypeForMC(type));
    if (GetMcAvailabilityStatus(type, player, bonus) != McAvailabilityStatus::Available) return false;
    // An available rarity training has its row, so its own contract resource is used; the other
    // trainings cost `PRO_POINTS`.
    const Training* rarity = type == vamra::RARITY_TRAINING ? GetRarityParams(player.rarity()) : nullptr;
    priceResource = rarity ? rarity->ContractResourceType : vamra::PRO_POINTS;
    return club.GetResourceCount(priceResource) >= GetTrainPrice(type, player);
}

int MasterClassParameters::GetAvailableMCsForPlayer(const vamra::Kicker& player, const ClubView& club) const {
    int count = 0;
    for (const auto type :
         {vamra::POSITION_TRAINING, vamra::TALENT_TRAINING, vamra::PERK_TRAINING, vamra::RARITY_TRAINING}) {
        vamra::ResourceType resource;
        // Each training is compared with the club's full balance, so the count doesn't mean that
        // all of them can be paid for together.
        count += CanBuyStartMC(type, player, club, resource);
    }
    return count;
}

// Only the address of `progress` is kept, so it must stay in place for as long as this object is
// used. Rows whose rarity isn't found keep the resource they had.
void MasterClassParameters::Join(const PlayersProgress& progress, const GenerationOptions& generation) {
    _progress = &progress;
    _youngestAge = generation.YoungestAge();
    for (Training& row : Trainings.RarityTraining.Training)
        if (const RarePlayer* rarity = progress.GetPlayerRarityById(row.ContractRarity))
            row.ContractResourceType = rarity->ResourceType();
}

vamra::BuildingBonusType GetBuildingBonusTypeForMC(vamra::MasterClassType type) {
    switch (type) {
        case vamra::PERK_TRAINING:
            return vamra::CHOICE_PERK_COUNT;
        case vamra::POSITION_TRAINING:
            return vamra::COMBINATION_STEP;
        case vamra::RARITY_TRAINING:
            return vamra::MAX_RARITY;
        default:
            return vamra::MAX_TALENT;
    }
}

}  // namespace tables
