#include "model/GameState.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "base/Log.h"

namespace client {

void GameState::InitFromProfile(const std::shared_ptr<vamra::Profile>& profile) {
    Log(LogLevel::Info, "GameState: InitFromProfile");
    if (const int64_t now = profile->login_notifications().server_timestamp()) Game::Timer().SetServerTime(now);
    VipRanks.InitFromProfile(profile->detailed_profile().club_info());
}

}  // namespace client
