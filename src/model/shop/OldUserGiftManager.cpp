/*
 * Tracks how long a gift can be taken. The profile and the server's event both go through
 * OnGiftUpdate, which starts a timer while time is left. GiftTimeEnd is raised when that time runs
 * out and also when the gift is taken.
 */
#include "model/shop/OldUserGiftManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/KitManager.h"
#include "model/squad/PlayerTeam.h"

namespace client {

OldUserGiftManager::OldUserGiftManager() {
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::AncientMemberUpdateEvent, this, &OldUserGiftManager::OnGiftUpdate, HIGH);
    server.Add(ServerCmd::TakeAncientGift, this, &OldUserGiftManager::OnGetOldUserGift, HIGH);
}

void OldUserGiftManager::InitFromProfile(const vamra::DetailedProfile& detailed) {
    if (detailed.has_ancient_member()) OnGiftUpdate(detailed.ancient_member());
}

int64_t OldUserGiftManager::TimeLeft() const { return GetTimeToServerEndTime(_endTime); }

// The tick is removed before it is added, so a second update doesn't make it run twice. If an
// update brings an end already past, a running timer notices on its next tick and stops itself.
void OldUserGiftManager::OnGiftUpdate(const vamra::AncientMember& member) {
    _isOldUser = member.linked();
    _endTime = member.gift_valid_till_time();
    if (!_isOldUser || TimeLeft() <= 0) return;
    Game::Routiner().RemoveOnTimerTick(this);
    Game::Routiner().AddOnTimerTick(this, &OldUserGiftManager::OnTimer);
}

void OldUserGiftManager::OnTimer() {
    if (TimeLeft() > 0) return;
    Game::Routiner().RemoveOnTimerTick(this);
    EventManager::CallEvent(InGameEvent::GiftTimeEnd);
}

bool OldUserGiftManager::GetOldUserGift() { return Game::ServerEventSystem().Request(ServerCmd::TakeAncientGift); }

void OldUserGiftManager::OnGetOldUserGift(const std::shared_ptr<vamra::AncientGift>& gift) {
    // With the end at 0 no time is left, so the direct call of OnTimer below stops the tick and
    // raises GiftTimeEnd without waiting. Footballers and kits are added before that, so listeners
    // to either event find them in place.
    _endTime = 0;
    for (const vamra::ShopPack& pack : gift->shop_packs()) {
        Game::State().Team().AddFootballersOf(pack);
        Game::State().KitManager().AddKits(pack);
    }
    OnTimer();
    OnGiftTaken.Raise(gift);
}

}  // namespace client
