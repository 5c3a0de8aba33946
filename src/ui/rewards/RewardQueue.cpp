#include "ui/rewards/RewardQueue.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/MatchType.h"
#include "model/shop/OldUserGiftManager.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerAnimBtn.h"
#include "ui/windows/WindowsQueue.h"

namespace client {
namespace {

template <class... Args>
void Enqueue(PrefabNames window, Args&&... args) {
    Game::WindowsQueue().AddWindow(window, true, std::forward<Args>(args)...);
}

void RemoveResourcesFromRewards(vamra::ResourceUpdateList& rewards, const vamra::ResourceUpdateList& resources) {
    for (const vamra::ResourceUpdate& elsewhere : resources.resource_updates())
        for (vamra::ResourceUpdate& reward : *rewards.mutable_resource_updates())
            if (reward.type() == elsewhere.type() && reward.delta() > 0) {
                reward.set_delta(reward.delta() - elsewhere.delta());
                break;
            }
}

void RemoveUniformCompensationFromRewards(vamra::ResourceUpdateList& rewards, const KitCompensations& compensations) {
    for (const auto& compensation : compensations) RemoveResourcesFromRewards(rewards, compensation.resources());
}

void RemovePackResourcesFromRewards(vamra::ResourceUpdateList& rewards, const ShopPacks& packs) {
    for (const vamra::ShopPack& pack : packs) RemoveResourcesFromRewards(rewards, pack.resource_updates());
}

void ShowUniformOrCompensation(const vamra::ShopPack& pack) {
    for (const int kit : pack.tshirts()) Enqueue(PrefabNames::UniformPackRewardWindow, kit);
    for (const auto& compensation : pack.tshirt_compensations())
        Enqueue(PrefabNames::UniformPackRewardWindow, compensation);
}

void AddKickerReward(const vamra::Kicker& kicker, bool oneInList, bool lastInList) {
    const PlayerPtr player = Game::State().Team().OwnList().GetById(kicker.id());
    if (!player)
        return Log(LogLevel::Error, Format("a pack names footballer {0}, who is not in the squad", kicker.id()));
    if (oneInList) return Enqueue(PrefabNames::FootballerAnimationWindow, player);
    Enqueue(PrefabNames::FootballerAnimationWindow, player,
            lastInList ? FootballerAnimBtn::OkButton : FootballerAnimBtn::ContinueButton);
}

template <class... Heading>
void ShowCollection(vamra::ResourceUpdateList resources, const ShopPacks& packs, PrefabNames list, Heading... heading) {
    RemovePackResourcesFromRewards(resources, packs);
    if (std::ranges::any_of(resources.resource_updates(), [](const auto& update) { return update.delta() > 0; }))
        Enqueue(list, heading..., std::move(resources));
    ShowShopPackRewardsQueue(packs);
}

// In the main scene: shows what the game's managers receive without a window that asked for it.
class WonRewards : public Component {
public:
    void Awake() override {
        Game::State().OnShopPackWon.Do(this, [](const vamra::ShopPack& pack) { ShowShopPackRewardsQueue(pack); });
        Game::State().OldUserGiftManager().OnGiftTaken.Do(this, [](const std::shared_ptr<vamra::AncientGift>& gift) {
            ShowResourceAndFootballerRewardsQueue(gift->resource_updates(), gift->shop_packs());
        });
    }
};
const Registered<WonRewards> registeredWonRewards("WonRewards");

}  // namespace

void ShowShopPackRewardsQueue(vamra::ShopPack shopPack, bool forceContinueBtn) {
    Enqueue(PrefabNames::PackOpenAnimationWindow, shopPack);
    RemoveUniformCompensationFromRewards(*shopPack.mutable_resource_updates(), shopPack.tshirt_compensations());
    ShowResourceRewardsQueue(shopPack.resource_updates());
    ShowUniformOrCompensation(shopPack);
    const int count = shopPack.kickers_size();
    for (int i = 0; i < count; ++i)
        AddKickerReward(shopPack.kickers(i), count == 1 && !forceContinueBtn, i == count - 1 && !forceContinueBtn);
}

void ShowShopPackRewardsQueue(const ShopPacks& packs) {
    for (const vamra::ShopPack& pack : packs) ShowShopPackRewardsQueue(pack, true);
}

void ShowResourceRewardsQueue(const vamra::ResourceUpdateList& resourceUpdates) {
    ShowResourceReward(resourceUpdates, vamra::MONEY, ResourceNames::BoosterpackOpenSound);
    for (const auto type : {vamra::XP, vamra::PRO_POINTS, vamra::BOOSTERS}) ShowResourceReward(resourceUpdates, type);
    for (const tables::RarePlayer& rarity : Game::Parameters().PlayersProgress.Progress.RarePlayers)
        if (rarity.ResourceType() != vamra::UNDEFINED_RESOURCE_TYPE)
            ShowResourceReward(resourceUpdates, rarity.ResourceType());
    for (const auto type : {vamra::MANAGER_XP, vamra::TICKET}) ShowResourceReward(resourceUpdates, type);
}

void ShowResourceReward(const vamra::ResourceUpdateList& resourceUpdates, vamra::ResourceType resType,
                        ResourceNames openSound) {
    const auto& updates = resourceUpdates.resource_updates();
    const auto update = std::ranges::find(updates, resType, &vamra::ResourceUpdate::type);
    if (update != updates.end() && update->delta() > 0)
        Enqueue(PrefabNames::ResourcePackRewardWindow, *update, openSound);
}

void ShowResourceAndPacksRewardsQueue(vamra::ResourceUpdateList resourceUpdates, const ShopPacks& packs) {
    RemovePackResourcesFromRewards(resourceUpdates, packs);
    ShowResourceRewardsQueue(resourceUpdates);
    ShowShopPackRewardsQueue(packs);
}

void ShowRewardsCollectionQueue(const vamra::ScoreStepRewards& rewards) {
    ShowCollection(rewards.resources(), rewards.packs(), PrefabNames::ResourceListRewardsWindow);
}

void ShowRewardsCollectionQueue(const vamra::ChampionsLeagueReward& rewards, const std::string& divisionNum) {
    ShowCollection(rewards.resource_updates(), rewards.packs(), PrefabNames::ChampionshipRewardsWindow,
                   MatchType::PvEChampionsLeague, divisionNum);
}

void ShowResourceAndFootballerRewardsQueue(vamra::ResourceUpdateList resourceUpdates, const ShopPacks& packs) {
    for (const vamra::ShopPack& pack : packs)
        RemoveUniformCompensationFromRewards(resourceUpdates, pack.tshirt_compensations());
    ShowResourceRewardsQueue(resourceUpdates);
    const bool oneInList = packs.size() == 1 && packs[0].kickers_size() == 1;
    for (int p = 0; p < packs.size(); ++p) {
        ShowUniformOrCompensation(packs[p]);
        for (int k = 0; k < packs[p].kickers_size(); ++k)
            AddKickerReward(packs[p].kickers(k), oneInList, p == packs.size() - 1 && k == packs[p].kickers_size() - 1);
    }
}

}  // namespace client
