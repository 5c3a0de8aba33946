/*
 * Holds the current transfer offers and turns a purchase into a new footballer. InitFromProfile
 * registers the listeners and loads the first offers; later ones replace the whole list through
 * the same Init. BuyPlayer only sends the offer's id, and the squad and the list change in
 * OnPlayerBought.
 */
#include "model/squad/TransferManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "protocol/Values.h"

namespace client {

TransferSlot::TransferSlot(const std::shared_ptr<vamra::TransferKicker>& offer)
    : Player(protocol::Part(offer, offer->mutable_kicker())), Price(offer->price()), PriceType(offer->price_type()) {
    // The offer's id takes the place of the footballer's own, so PlayerId serves both to buy him
    // and to find his slot afterwards.
    Kicker().set_id(offer->id());
}

void TransferManager::InitFromProfile(const std::shared_ptr<vamra::Transfer>& transfer) {
    ServerEventSystem& server = Game::ServerEventSystem();
    // A repeated call would otherwise register the same listeners twice.
    server.Remove(this);
    server.Add(ServerCmd::TransferChangeEvent, this, &TransferManager::Init, ServerEventPriority::High);
    server.Add(ServerCmd::PurchaseTransfer, this, &TransferManager::OnPlayerBought, ServerEventPriority::High);
    Init(transfer);
}

int64_t TransferManager::TimeLeft() const { return GetTimeToServerEndTime(_updateTime); }

void TransferManager::Init(const std::shared_ptr<vamra::Transfer>& transfer) {
    if (!transfer) return Log(LogLevel::Info, "Transfer ERROR: Empty data from server");
    _players.clear();
    _updateTime = transfer->update_time();
    // Offers whose time is already over leave the list empty, while missing data above keeps the
    // former ones.
    if (TimeLeft() <= 0) return;

    Log(LogLevel::Info, Format("Transfer Kicker Count: {0}", transfer->kickers_size()));
    for (const auto& offer : protocol::Parts(transfer, transfer->mutable_kickers())) {
        Log(LogLevel::Info, Format("Kicker: {0} {1} {2}", offer->kicker().last_name_ru(), offer->price(), offer->id()));
        _players.push_back(std::make_shared<TransferSlot>(offer));
    }
    std::ranges::stable_sort(_players, [](const auto& a, const auto& b) { return PlayersPositionCompare(*a, *b) < 0; });
}

bool TransferManager::BuyPlayer(const TransferSlot& slot) {
    return Game::ServerEventSystem().Request(ServerCmd::PurchaseTransfer, protocol::Int32(slot.PlayerId()));
}

void TransferManager::OnPlayerBought(const std::shared_ptr<vamra::PurchaseKicker>& purchase) {
    // Built from the purchase's own record, not from the slot, whose id is the offer's.
    Game::State().Team().AddNewPlayer(std::make_shared<Player>(protocol::Part(purchase, purchase->mutable_kicker())));
    std::erase_if(_players, [&](const auto& slot) { return slot->PlayerId() == purchase->id(); });
}

}  // namespace client
