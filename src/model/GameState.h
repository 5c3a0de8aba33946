#pragma once

#include "base/Event.h"
#include "model/MatchType.h"
#include "model/ShopProblems.h"
#include "protocol/Fwd.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace tables {
struct ClubView;
struct ShopPack;
}  // namespace tables

namespace client {

class AutoSchemesCombination;
class Building;
class BuildingsManager;
class ChampionshipManager;
class ChampionsLeagueManager;
class ComplexPart;
class DailyLoginManager;
class IMatchFlow;
class ITeamBuilder;
class KitManager;
class LeagueManager;
struct ManagerRanks;
class MarathonsManager;
class OldUserGiftManager;
class Player;
class PlayerTeam;
class PromoManager;
class PvPTournamentManager;
class QuestsManager;
class ReferralsManager;
class ShopManager;
class SponsorPacksManager;
class Top100Manager;
class TopParametersController;
class TransferManager;
class TransferSlot;
class TutorData;
class VipRanks;
class WorldTournamentManager;

// The player's side of the game: one manager for each feature. What he owns lies in the records that the server sent at
// login; the server tells each change. This header only names types: include the header of what you call.
class GameState {
public:
    GameState();
    ~GameState();

    void InitFromProfile(const std::shared_ptr<vamra::Profile>& profile);

    // Always there, empty before the login.
    client::TutorData& TutorData();
    TransferManager& Transfer();
    QuestsManager& Quests();
    ManagerRanks& ManagerRank();
    VipRanks& VipRank();
    client::LeagueManager& LeagueManager();
    client::BuildingsManager& BuildingsManager();
    client::SponsorPacksManager& SponsorPacksManager();
    client::PromoManager& PromoManager();
    client::OldUserGiftManager& OldUserGiftManager();
    client::KitManager& KitManager();
    client::MarathonsManager& MarathonsManager();
    client::DailyLoginManager& DailyLoginManager();
    client::ReferralsManager& ReferralsManager();
    client::ChampionshipManager& ChampionshipManager();
    client::ChampionsLeagueManager& ChampionsLeagueManager();

    // Made anew by each login; they throw before the first.
    PlayerTeam& Team();
    AutoSchemesCombination& SchemesCombination();
    client::ShopManager& ShopManager();
    client::PvPTournamentManager& PvPTournamentManager();
    client::WorldTournamentManager& WorldTournamentManager();
    client::TopParametersController& TopParametersController();
    client::Top100Manager& Top100Manager();

    client::MatchStatus& MatchStatus() { return _matchStatus; }
    Weak<IMatchFlow> MatchFlow;          // From the login on.
    Weak<ITeamBuilder> TeamBuilder;      // While it is open.
    std::optional<int> LevelBeforeRise;  // Until the main scene has shown the new one: it may come during a match.
    Event<const vamra::ShopPack&> OnShopPackWon;  // In a tournament or on the world tour: for the windows that open it.

    // Takes the resources that an answer or news of the server brings, and tells the windows.
    void OnServerOkResponse(const protocol::Record& answer);
    void UpdateResource(const vamra::ResourceUpdate& update);
    int64_t GetResourceCount(vamra::ResourceType type) const;

    // What stands in the way of a request. They change nothing and show nothing.
    ShopProblems CheckBuyPlayer(const TransferSlot& slot);
    ShopProblems CheckTrainPlayer(const Player& player);
    ShopProblems CheckMasterClassPlayer(const Player& player, vamra::MasterClassType type);  // Only its price.
    ShopProblems CheckBuyShopPack(const tables::ShopPack& pack);
    ShopProblems CheckRequestContractedPlayer(vamra::ResourceType contractType);
    ShopProblems CheckUpgradeBuilding(const Building& building);
    ShopProblems CheckUpgradeComplexPart(const ComplexPart& part);
    static int64_t GetBoostCost(float seconds);  // Boosters that end any wait now.
    tables::ClubView ClubView();                 // For the tables' questions about master classes.

    bool AdminOn() const { return _adminOn; }
    bool CheatsOn() const { return _cheatsOn; }  // The developer console may be used.

private:
    void SetupPermissions(const vamra::DetailedProfile& details);
    ShopProblems CheckSpaceForPlayer();
    void AddManagerExperience(int64_t experience);

    bool _adminOn = false, _cheatsOn = false;
    client::MatchStatus _matchStatus;
    struct Managers;
    std::unique_ptr<Managers> _managers;
};

}  // namespace client
