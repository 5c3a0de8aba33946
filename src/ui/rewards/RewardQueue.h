#pragma once

#include "app/assets/ResourceNames.h"

#include <champ.pb.h>
#include <vamra.pb.h>

// Turns the rewards of an answer into a series of windows on the windows queue. Call these after the game's state has
// taken the answer: a pack's footballers must be in the squad. What a pack holds is shown once, in the pack's series.
namespace client {

using ShopPacks = google::protobuf::RepeatedPtrField<vamra::ShopPack>;
using KitCompensations = google::protobuf::RepeatedPtrField<vamra::TshirtCompensation>;

// The cut, then resources, kits and footballers. `forceContinueBtn`: more follows the last footballer.
void ShowShopPackRewardsQueue(vamra::ShopPack shopPack, bool forceContinueBtn = false);
void ShowShopPackRewardsQueue(const ShopPacks& packs);

// A window for each resource that was gained, but for medkits, ratings and VIP points.
void ShowResourceRewardsQueue(const vamra::ResourceUpdateList& resourceUpdates);
void ShowResourceReward(const vamra::ResourceUpdateList& resourceUpdates, vamra::ResourceType resType,
                        ResourceNames openSound = ResourceNames::NoSound);

void ShowResourceAndPacksRewardsQueue(vamra::ResourceUpdateList resourceUpdates, const ShopPacks& packs);

// The resources side by side in one window, then the packs. The second opens ChampionshipRewardsWindow with the
// MatchType, the division and the vamra::ResourceUpdateList.
void ShowRewardsCollectionQueue(const vamra::ScoreStepRewards& rewards);
void ShowRewardsCollectionQueue(const vamra::ChampionsLeagueReward& rewards, const std::string& divisionNum);

// A gift: its packs are not cut open, and their resources count among the others.
void ShowResourceAndFootballerRewardsQueue(vamra::ResourceUpdateList resourceUpdates, const ShopPacks& packs);

}  // namespace client
