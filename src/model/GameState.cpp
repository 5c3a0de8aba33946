#include "model/GameState.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "base/Log.h"
#include "match/AutoSchemesCombination.h"
#include "match/PlayerTeam.h"
#include "match/TransferManager.h"
#include "model/KitManager.h"
#include "model/ManagerRanks.h"
#include "model/TopParametersController.h"
#include "model/VipRanks.h"
#include "model/base/BuildingsManager.h"
#include "protocol/Records.h"

namespace client {

// Listeners of equal priority hear an answer in the order in which their managers stand here.
struct GameState::Managers {
    TransferManager transfer;
    ManagerRanks managerRank;
    VipRanks vipRank;
    client::BuildingsManager buildings;
    client::KitManager kits;

    std::unique_ptr<PlayerTeam> team;
    std::unique_ptr<AutoSchemesCombination> schemes;
    std::unique_ptr<client::TopParametersController> topParameters;
};

namespace {
template <class T>
T& OfLogin(const std::unique_ptr<T>& manager) {
    if (!manager) throw std::runtime_error("there is no " + TypeName(typeid(T)) + " before the login");
    return *manager;
}
}  // namespace

GameState::GameState() : _managers(std::make_unique<Managers>()) {}
GameState::~GameState() = default;

void GameState::InitFromProfile(const std::shared_ptr<vamra::Profile>& profile) {
    Log(LogLevel::Info, "GameState: InitFromProfile");
    if (const int64_t now = profile->login_notifications().server_timestamp()) Game::Timer().SetServerTime(now);
    const auto details = protocol::Part(profile, profile->mutable_detailed_profile());
    _matchStatus = {};
    _managers->team = std::make_unique<PlayerTeam>(details);
    Transfer().InitFromProfile(
        protocol::Part(profile, details->has_transfer() ? details->mutable_transfer() : nullptr));
    VipRank().InitFromProfile(details->club_info());
    BuildingsManager().InitFromProfile(details);
    KitManager().InitFromProfile(*details);
    SetupPermissions(*details);

    _managers->schemes = std::make_unique<AutoSchemesCombination>();
    _managers->topParameters = std::make_unique<client::TopParametersController>();
}

TransferManager& GameState::Transfer() { return _managers->transfer; }
ManagerRanks& GameState::ManagerRank() { return _managers->managerRank; }
VipRanks& GameState::VipRank() { return _managers->vipRank; }
client::BuildingsManager& GameState::BuildingsManager() { return _managers->buildings; }
KitManager& GameState::KitManager() { return _managers->kits; }

PlayerTeam& GameState::Team() { return OfLogin(_managers->team); }
AutoSchemesCombination& GameState::SchemesCombination() { return OfLogin(_managers->schemes); }
TopParametersController& GameState::TopParametersController() { return OfLogin(_managers->topParameters); }

}  // namespace client
