#include "model/GameState.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "base/Log.h"
#include "model/VipRanks.h"
#include "model/base/BuildingsManager.h"
#include "protocol/Records.h"

namespace client {

// Listeners of equal priority hear an answer in the order in which their managers stand here.
struct GameState::Managers {
    VipRanks vipRank;
    client::BuildingsManager buildings;
};

GameState::GameState() : _managers(std::make_unique<Managers>()) {}
GameState::~GameState() = default;

void GameState::InitFromProfile(const std::shared_ptr<vamra::Profile>& profile) {
    Log(LogLevel::Info, "GameState: InitFromProfile");
    if (const int64_t now = profile->login_notifications().server_timestamp()) Game::Timer().SetServerTime(now);
    VipRank().InitFromProfile(profile->detailed_profile().club_info());
    BuildingsManager().InitFromProfile(protocol::Part(profile, profile->mutable_detailed_profile()));
}

VipRanks& GameState::VipRank() { return _managers->vipRank; }
client::BuildingsManager& GameState::BuildingsManager() { return _managers->buildings; }

}  // namespace client
