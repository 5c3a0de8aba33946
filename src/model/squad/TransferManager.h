#pragma once

#include "base/Weak.h"
#include "model/squad/PlayerList.h"

namespace client {

// A footballer on offer. His id is that of the offer until he is bought.
class TransferSlot : public Player {
public:
    explicit TransferSlot(const std::shared_ptr<vamra::TransferKicker>& offer);

    const int64_t Price;
    const vamra::ResourceType PriceType;
};

// The transfer market: the offers that hold until the server brings others, and their purchase.
class TransferManager : public Target {
public:
    void InitFromProfile(const std::shared_ptr<vamra::Transfer>& transfer);

    const std::vector<std::shared_ptr<TransferSlot>>& Players() const { return _players; }  // By position.
    PlayerList ToPlayerList() const { return {_players.begin(), _players.end()}; }
    int64_t UpdateTime() const { return _updateTime; }
    int64_t TimeLeft() const;

    bool BuyPlayer(const TransferSlot& slot);  // False: nothing was sent.

private:
    void Init(const std::shared_ptr<vamra::Transfer>& transfer);
    void OnPlayerBought(const std::shared_ptr<vamra::PurchaseKicker>& purchase);

    int64_t _updateTime = 0;
    std::vector<std::shared_ptr<TransferSlot>> _players;
};

}  // namespace client
