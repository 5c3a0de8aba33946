#include "model/competitions/Top100Manager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"

#include <vamra.pb.h>

namespace client {

Top100Manager::Top100Manager() {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::PlayerLeaderboard, this, &Top100Manager::OnUpdateLeaderBoards, ServerEventPriority::High);
    server.Add(ServerCmd::PurchaseNickname, this, &Top100Manager::ResetTime);
    EventManager::AddEventListener(InGameEvent::TopProChange, this, &Top100Manager::ClientInterpolation);
}

void Top100Manager::UpdateLeaderBoards() {
    if (std::exchange(_isRequestInProgress, true)) return;
    if (!Game::ServerEventSystem().Request(ServerCmd::PlayerLeaderboard)) _isRequestInProgress = false;
}

void Top100Manager::OnUpdateLeaderBoards(const vamra::PlayerLeaderboards& boards) {
    _isRequestInProgress = false;
    _hasBoards = true;
    const int gained =
        (_lastMatchResult == PlayerMatchResult::Victory) - (_lastMatchResult == PlayerMatchResult::Defeat);
    _eloGlobal.Update(boards.global(), gained);
    _eloLocal.Update(boards.local(), gained);
    _best11Global.Update(boards.global());
    _best11Local.Update(boards.local());
}

const Top100Players& Top100Manager::GetTop100Players(Top100PlayerRatingType type, Top100RatingLocation location) const {
    const bool local = location == Top100RatingLocation::Local;
    if (type == Top100PlayerRatingType::Best11) return local ? _best11Local : _best11Global;
    return local ? _eloLocal : _eloGlobal;
}

void Top100Manager::OnLeagueMatchPlayed(PlayerMatchResult result) {
    _lastMatchResult = result;
    ClientInterpolation();
}

void Top100Manager::ClientInterpolation() {
    if (!_hasBoards) return;
    for (Top100Players* board : {&_eloGlobal, &_eloLocal, &_best11Global, &_best11Local}) board->ClientInterpolation();
}

void Top100Manager::ResetTime() {
    for (Top100Players* board : {&_eloGlobal, &_eloLocal, &_best11Global, &_best11Local}) board->SetTimeToNow();
}

}  // namespace client
