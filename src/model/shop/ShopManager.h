#pragma once

#include "base/Weak.h"
#include "model/BadgeCounts.h"
#include "protocol/Fwd.h"
#include "tables/PlayersProgress.h"

#include <memory>

namespace client {

// Asks for what the shop gives for boosters, for contracts or for nothing. Whether the club can afford it is the
// caller's question. Footballers are in the squad before any window hears the answer.
class ShopManager : public Target {
public:
    // The preference with the first footballer of a pack that came during the tutorial.
    static constexpr const char* PLAYER_ID_FROM_PACK_PREFS_KEY = "TutorialPlayerIdFromPack";

    ShopManager();

    // False when nothing was sent.
    bool PurchaseShopPack(int packId);
    bool GetFreeShopPack();  // The next one for achievements.
    bool PurchaseResourcePack(int packId);
    bool RequestContractedPlayer(vamra::ResourceType contractType);

    int GetAvailableContractedPlayers(const tables::RarePlayer& rarityParam) const;  // That the contracts pay for.
    BadgeCounts UpdateAvailableContractedPlayersCount() const;

private:
    void OnGetShopPack(const vamra::ShopPack& pack);
    void OnGetContractedPlayer(const std::shared_ptr<vamra::ContractedKicker>& answer);
};

}  // namespace client
