/*
 * Looks up packs by id and works out contract caps and achievement steps. Join must run before
 * GetContractCap, which reads the progress table through the pointer that Join stores; that table
 * must therefore outlive this one and stay in place.
 */
#include "tables/Packs.h"

#include "tables/PlayersProgress.h"
#include "tables/Rows.h"

namespace tables {

const ShopPack* PacksParameters::GetShopPack(int id) const { return FindRow(ShopPacks, &ShopPack::Id, id); }

const SponsorPack* PacksParameters::GetSponsorPack(int id) const { return FindRow(SponsorPacks, &SponsorPack::Id, id); }

int PacksParameters::GetContractCap(vamra::ResourceType contract) const {
    const RarePlayer* rarity = _progress->GetPlayerRarityByContractType(contract);
    // The undefined type is ruled out separately, so that even a rarity row found for it gives 0.
    return rarity && contract != vamra::UNDEFINED_RESOURCE_TYPE ? Entry(CapContracts, rarity->Id) : 0;
}

AchievementPackInfo PacksParameters::GetCurrentAchievPackInfo(int index) const { return Entry(AchievPackQueue, index); }

int PacksParameters::GetCurrentAchievPackMaxCount(int index) const {
    // Clamped before the subtraction, or both entries would be the last one and differ by 0. With
    // counts 5, 12, 20, index 0 gives 5, index 1 gives 7, and index 9 becomes 2 and gives 8.
    index = std::min(index, static_cast<int>(AchievPackQueue.size()) - 1);
    return Entry(AchievPackQueue, index).Count - (index > 0 ? Entry(AchievPackQueue, index - 1).Count : 0);
}

void PacksParameters::Join(const PlayersGenerationParameters& generation, const PlayersProgress& progress) {
    _progress = &progress;
    for (Pack& pack : ShopPacks) pack.Join(generation, progress);
    for (Pack& pack : SponsorPacks) pack.Join(generation, progress);
    ManagerPack.Join(generation, progress);
}

}  // namespace tables
