#include "model/GameState.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "base/Log.h"
#include "model/KitManager.h"
#include "model/ManagerRanks.h"
#include "model/TopParametersController.h"
#include "model/Tutorial.h"
#include "model/VipRanks.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/competitions/Top100Manager.h"
#include "model/competitions/WorldTournamentManager.h"
#include "model/quests/DailyLoginManager.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/OldUserGiftManager.h"
#include "model/shop/PromoManager.h"
#include "model/shop/ReferralsManager.h"
#include "model/shop/ShopManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "protocol/Records.h"

namespace client {

// Listeners of equal priority hear an answer in the order in which their managers stand here.
struct GameState::Managers {
    client::TutorData tutorData;
    TransferManager transfer;
    QuestsManager quests;
    ManagerRanks managerRank;
    VipRanks vipRank;
    client::LeagueManager league;
    client::BuildingsManager buildings;
    client::SponsorPacksManager sponsorPacks;
    client::PromoManager promo;
    client::OldUserGiftManager oldUserGift;
    client::KitManager kits;
    client::MarathonsManager marathons;
    client::DailyLoginManager dailyLogin;
    client::ReferralsManager referrals;
    client::ChampionshipManager championship;
    client::ChampionsLeagueManager championsLeague;

    std::unique_ptr<PlayerTeam> team;
    std::unique_ptr<AutoSchemesCombination> schemes;
    std::unique_ptr<client::ShopManager> shop;
    std::unique_ptr<client::PvPTournamentManager> tournament;
    std::unique_ptr<client::WorldTournamentManager> worldTour;
    std::unique_ptr<client::TopParametersController> topParameters;
    std::unique_ptr<client::Top100Manager> top100;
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
    TutorData().UpdateDataFromProfile(*details);
    _managers->team = std::make_unique<PlayerTeam>(details);
    Transfer().InitFromProfile(
        protocol::Part(profile, details->has_transfer() ? details->mutable_transfer() : nullptr));
    Quests().InitFromProfile(protocol::Part(profile, details->mutable_quests()));
    VipRank().InitFromProfile(details->club_info());
    LeagueManager().InitFrom(*profile);
    BuildingsManager().InitFromProfile(details);
    SponsorPacksManager().InitFrom(*profile);
    PromoManager().InitFromProfile(profile->login_notifications().promo_notification());
    OldUserGiftManager().InitFromProfile(*details);
    KitManager().InitFromProfile(*details);
    MarathonsManager().InitFromProfile(protocol::Part(profile, details->mutable_marathons_info()));
    DailyLoginManager().InitFromProfile(details->quests());
    ReferralsManager().InitFromProfile(protocol::Part(profile, details->mutable_referral_indo()));
    ChampionshipManager().InitFromProfile(
        protocol::Part(profile, details->has_championship() ? &details->championship() : nullptr));
    ChampionsLeagueManager().InitFromProfile(details->has_championsleague() ? &details->championsleague() : nullptr);
    SetupPermissions(*details);

    _managers->schemes = std::make_unique<AutoSchemesCombination>();
    _managers->shop = std::make_unique<client::ShopManager>();
    _managers->tournament = std::make_unique<client::PvPTournamentManager>();
    _managers->worldTour = std::make_unique<client::WorldTournamentManager>();
    _managers->topParameters = std::make_unique<client::TopParametersController>();
    _managers->top100 = std::make_unique<client::Top100Manager>();
}

TransferManager& GameState::Transfer() { return _managers->transfer; }
ManagerRanks& GameState::ManagerRank() { return _managers->managerRank; }
VipRanks& GameState::VipRank() { return _managers->vipRank; }
client::BuildingsManager& GameState::BuildingsManager() { return _managers->buildings; }
TutorData& GameState::TutorData() { return _managers->tutorData; }
QuestsManager& GameState::Quests() { return _managers->quests; }
SponsorPacksManager& GameState::SponsorPacksManager() { return _managers->sponsorPacks; }
PromoManager& GameState::PromoManager() { return _managers->promo; }
OldUserGiftManager& GameState::OldUserGiftManager() { return _managers->oldUserGift; }
DailyLoginManager& GameState::DailyLoginManager() { return _managers->dailyLogin; }
ReferralsManager& GameState::ReferralsManager() { return _managers->referrals; }
KitManager& GameState::KitManager() { return _managers->kits; }
LeagueManager& GameState::LeagueManager() { return _managers->league; }
MarathonsManager& GameState::MarathonsManager() { return _managers->marathons; }
ChampionshipManager& GameState::ChampionshipManager() { return _managers->championship; }
ChampionsLeagueManager& GameState::ChampionsLeagueManager() { return _managers->championsLeague; }

PlayerTeam& GameState::Team() { return OfLogin(_managers->team); }
AutoSchemesCombination& GameState::SchemesCombination() { return OfLogin(_managers->schemes); }
ShopManager& GameState::ShopManager() { return OfLogin(_managers->shop); }
PvPTournamentManager& GameState::PvPTournamentManager() { return OfLogin(_managers->tournament); }
WorldTournamentManager& GameState::WorldTournamentManager() { return OfLogin(_managers->worldTour); }
Top100Manager& GameState::Top100Manager() { return OfLogin(_managers->top100); }
TopParametersController& GameState::TopParametersController() { return OfLogin(_managers->topParameters); }

}  // namespace client
