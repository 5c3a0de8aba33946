#pragma once

#include "server/Commands.h"

#include <span>

// Handing out what the tables promise. Nothing here is refused: a prize also joins a squad that is full.
namespace server {

// Opens the shop pack of this id: its footballers join the squad, its resources and its kit go to the club.
vamra::ShopPack OpenPack(Request& request, int packId);

// The same for any prize of the tables, with these resource rows in place of those for the club's league.
vamra::ShopPack OpenPrize(Request& request, const tables::PrizeParams& prize, const tables::PackReward& resources);

struct Rewards {
    vamra::ResourceUpdateList resources;  // Everything gained, that of the packs included; each resource once.
    google::protobuf::RepeatedPtrField<vamra::ShopPack> packs;
};

// Gives reward rows, resources and packs alike, and adds them to what was given so far.
void Give(Request& request, std::span<const tables::ResourcesParameter> rows, Rewards& given);
Rewards Give(Request& request, std::span<const tables::ResourcesParameter> rows);

// For a league win: a sponsor pack by the chances of the club's league, while a slot is free. nullptr when none is.
const vamra::SponsorPack* GrantSponsorPack(Request& request);
vamra::SponsorPacksUpdate SponsorPacksOf(Request& request);  // All that the club holds.

}  // namespace server
