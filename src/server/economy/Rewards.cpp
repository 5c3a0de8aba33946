/*
 * Rolls and hands out prizes. OpenPack finds a shop pack and passes it to OpenPrize, which gives
 * the resource rows, then the footballers, then the kit; Give does the same for plain reward rows
 * and opens the packs among them. Resources pass through GiveResource to Change, and AddUp merges
 * the results into a list with one entry per resource. Rolls use the request's dice in a fixed
 * order.
 */
#include "server/economy/Rewards.h"

#include "server/economy/Resources.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tables/Rows.h"

namespace server {

namespace {
vamra::Position PositionOf(Dice& dice, const tables::PrizePlayerPositionsParam& positions, size_t index) {
    // A fixed order wins over weights and starts again at its end: with two positions, the third
    // footballer gets the first one. Without either, the position stays undefined.
    if (!positions.Order.empty()) return positions.Order[index % positions.Order.size()];
    const auto* row = ByWeight(dice, positions.WithWeights);
    return row ? row->Position : vamra::UNDEFINED_POSITION;
}

void AddFootballers(Request& request, const tables::PrizeParams& prize, vamra::ShopPack& pack) {
    if (prize.SetTemplates.empty()) return;
    for (size_t i = 0; std::cmp_less(i, prize.KickersCount); ++i) {
        // The template sets repeat in the same way when there are more footballers than sets. A
        // set that yields no template skips its footballer, so the pack may hold fewer than
        // KickersCount.
        const auto* kind = ByWeight(request.dice, prize.SetTemplates[i % prize.SetTemplates.size()].PlayersTemplates);
        if (!kind) continue;
        const vamra::Position position = PositionOf(request.dice, prize.Positions, i);
        *pack.add_kickers() = AddToSquad(request, MakeFootballer(request, kind->Id, position));
    }
}

float ChanceOf(const Request& request, const tables::PrizeParams& prize, const tables::ResourcesParameter& row) {
    // A chance given for this very resource goes first; otherwise a contract takes the chance of
    // its rarity. A row that has neither gets 0.
    if (const auto* chance = tables::FindRow(prize.ResourcesChance, &tables::RewardRow::Type, row.Type))
        return chance->Chance;
    const auto* rarity = request.tables.PlayersProgress.GetPlayerRarityByContractType(row.ResourceType());
    return rarity ? tables::Entry(prize.ContractsChance, rarity->Id) : 0;
}

// A list names each resource once: the client shows one prize for it, and no second.
void AddUp(vamra::ResourceUpdateList& changes, const vamra::ResourceUpdate& gain) {
    auto& updates = *changes.mutable_resource_updates();
    const auto same = std::ranges::find(updates, gain.type(), &vamra::ResourceUpdate::type);
    vamra::ResourceUpdate& sum = same == updates.end() ? *updates.Add() : *same;
    sum.set_type(gain.type());
    // Deltas add up while the actual amount is replaced, so gains must come in the order they were
    // given: 100 and then 50 give a delta of 150 and the amount after the second.
    sum.set_delta(sum.delta() + gain.delta());
    sum.set_actual_amount(gain.actual_amount());
}

void AddUp(vamra::ResourceUpdateList& changes, const vamra::ResourceUpdateList& gains) {
    for (const vamra::ResourceUpdate& gain : gains.resource_updates()) AddUp(changes, gain);
}

void GiveResource(Request& request, const tables::ResourcesParameter& row, vamra::ResourceUpdateList& changes) {
    // A row with a range is rolled, both ends passed to the dice; one without it gives the amount
    // for the club's league.
    const tables::Range range = row.ResourceRange();
    const int64_t amount = range.IsEmpty()
                               ? request.tables.LeaguesParameters.GetAmount(row, request.League())
                               : request.dice.Between(static_cast<int>(range.Min), static_cast<int>(range.Max));
    if (amount > 0 && row.IsResourceType()) AddUp(changes, Change(request, row.ResourceType(), amount));
}

void AddKit(Request& request, int kit, vamra::ShopPack& pack) {
    // A kit that the club already has is not added again but paid for in resources.
    if (!std::ranges::count(request.details.extra_tshirts(), kit)) {
        request.details.add_extra_tshirts(kit);
        pack.add_tshirts(kit);
        return;
    }
    vamra::TshirtCompensation& compensation = *pack.add_tshirt_compensations();
    compensation.set_type(kit);
    *compensation.mutable_resources() = Give(request, request.tables.ServerRules.KitCompensation).resources;
    // The compensation stands in its own entry and also in the pack's totals; it has been given
    // once, and a reader must not add the two.
    AddUp(*pack.mutable_resource_updates(), compensation.resources());
}
}  // namespace

vamra::ShopPack OpenPrize(Request& request, const tables::PrizeParams& prize, const tables::PackReward& resources) {
    vamra::ShopPack pack;
    vamra::ResourceUpdateList& changes = *pack.mutable_resource_updates();
    for (const tables::ResourcesParameter& row : resources.guaranteed) GiveResource(request, row, changes);
    for (const tables::ResourcesParameter& row : resources.possible)
        if (request.dice.Chance(ChanceOf(request, prize, row))) GiveResource(request, row, changes);
    AddFootballers(request, prize, pack);
    if (prize.AdditionalKit != 0) AddKit(request, prize.AdditionalKit, pack);
    return pack;
}

vamra::ShopPack OpenPack(Request& request, int packId) {
    const tables::ShopPack* row = request.tables.PacksParameters.GetShopPack(packId);
    // Not a refusal: ids come from the tables or were checked by the caller, so an unknown one is
    // an error on the server's side.
    if (!row) throw std::runtime_error("no pack " + std::to_string(packId));
    vamra::ShopPack pack = OpenPrize(request, row->Prize, row->GetReward(request.League(), 0));
    pack.set_id(packId);
    return pack;
}

void Give(Request& request, std::span<const tables::ResourcesParameter> rows, Rewards& given) {
    for (const tables::ResourcesParameter& row : rows) {
        if (row.Type != tables::PACK_REWARD) {
            GiveResource(request, row, given.resources);
            continue;
        }
        // In a pack row Amount is the id of the pack, not a number of packs. Its resources join
        // the totals, while the pack itself is kept for the client to show.
        const vamra::ShopPack& pack = *given.packs.Add() = OpenPack(request, static_cast<int>(row.Amount));
        AddUp(given.resources, pack.resource_updates());
    }
}

Rewards Give(Request& request, std::span<const tables::ResourcesParameter> rows) {
    Rewards given;
    Give(request, rows, given);
    return given;
}

}  // namespace server
