/*
 * Sends the shop's requests and brings the footballers from the answers into the squad. A request
 * returns only whether it was sent; what was bought arrives later in the handlers that the
 * constructor registers. The resource pack has no handler here. The rest works out from the
 * resources at hand how many contracted players can be claimed, for the badge.
 */
#include "model/shop/ShopManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/storage/Preferences.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

namespace client {

ShopManager::ShopManager() {
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // Both commands are answered with a shop pack, so one handler serves the bought and the free
    // one.
    server.Add({ServerCmd::PurchaseShopPack, ServerCmd::GetFreeShopPack}, this, &ShopManager::OnGetShopPack, HIGH);
    server.Add(ServerCmd::GetContractedKicker, this, &ShopManager::OnGetContractedPlayer, HIGH);
}

bool ShopManager::PurchaseShopPack(int packId) {
    return Game::ServerEventSystem().Request(ServerCmd::PurchaseShopPack, protocol::Int32(packId));
}

bool ShopManager::GetFreeShopPack() {
    const int index = Game::State().Quests().ShopPackRewardIndex();
    return Game::ServerEventSystem().Request(ServerCmd::GetFreeShopPack, protocol::Int32(index));
}

bool ShopManager::PurchaseResourcePack(int packId) {
    return Game::ServerEventSystem().Request(ServerCmd::BuyResourcePack, protocol::Int32(packId));
}

bool ShopManager::RequestContractedPlayer(vamra::ResourceType contractType) {
    return Game::ServerEventSystem().Request(ServerCmd::GetContractedKicker, protocol::Number(contractType));
}

void ShopManager::OnGetShopPack(const vamra::ShopPack& pack) {
    Game::State().Team().AddFootballersOf(pack);
    // Only the first footballer is remembered, and a later pack in the tutorial overwrites him.
    // The size check keeps kickers(0) within range.
    if (!IsTutorialComplete() && pack.kickers_size() > 0)
        Game::Preferences().SetInt(PLAYER_ID_FROM_PACK_PREFS_KEY, pack.kickers(0).id());
}

void ShopManager::OnGetContractedPlayer(const std::shared_ptr<vamra::ContractedKicker>& answer) {
    const auto player = std::make_shared<Player>(protocol::Part(answer, answer->mutable_kicker()));
    Game::State().Team().AddNewPlayer(player);
    Log(LogLevel::Info, Format("Received contracted player {0} {1} with number {2}", player->FirstName(),
                               player->LastName(), player->Number()));
}

int ShopManager::GetAvailableContractedPlayers(const tables::RarePlayer& rarityParam) const {
    const int cap = Game::Parameters().PacksParameters.GetContractCap(rarityParam.ResourceType());
    // Rounded down: 25 contracts at a cap of 10 pay for 2 players. A cap of 0 or less gives 0 and
    // avoids a division by zero.
    return cap > 0 ? static_cast<int>(Game::State().GetResourceCount(rarityParam.ResourceType()) / cap) : 0;
}

BadgeCounts ShopManager::UpdateAvailableContractedPlayersCount() const {
    int count = 0;
    // Each rarity is counted against its own resource and the results are added up: 2 of one and 1
    // of another make a badge of 3. The mark is shown only above 0.
    for (const tables::RarePlayer& rarity : Game::Parameters().PlayersProgress.Progress.RarePlayers)
        count += GetAvailableContractedPlayers(rarity);
    return {count, 0, count > 0 ? "!" : ""};
}

}  // namespace client
