#pragma once

#include "model/competitions/Flows.h"
#include "model/competitions/TournamentSchedule.h"

namespace tables {
struct Country;
struct ShopPack;
struct WorldTourCountryItemParameters;
}  // namespace tables

namespace client {

// The world tour: a knock-out in one country after the other. A bracket that is over stays, with its country, until the
// next one is joined.
class WorldTournamentManager : public Target {
public:
    WorldTournamentManager();

    // None before the server's first word, and for a country that the tables don't know.
    const tables::WorldTourCountryItemParameters* CurrentTournamentParam() const { return _currentTournamentParam; }
    const tables::Country* CurrentCountryParam() const;
    const tables::ShopPack* GetShopPackRewardParams() const;  // What this country gives, if it gives a pack.
    bool WorldTourCompleted() const { return _worldTourCompleted; }

    int64_t CooldownTime() const;  // Seconds; while they are above 0, joining costs boosters.
    bool JoinTournament();
    bool IsInTournament() const { return _isInTournament; }

    void CreatePlayoffIfNeeded(int countryId);
    TournamentParticipantPair* GetPair(int id) const { return _tournamentSchedule.GetPair(id); }
    int PlayerLastStage() const { return _tournamentSchedule.PlayerLastStage(); }
    TournamentPlayerStatus CurrentPlayerStatus() const { return _tournamentSchedule.CurrentPlayerStatus(); }
    const ClientTournamentParticipant* PlayerOpponent() const { return _tournamentSchedule.PlayerOpponent(); }
    // In any attempt at this country.
    bool GetStageRewarded(int stage) const { return _maxStageReached && stage >= *_maxStageReached; }

    bool PlayWithOpponent();
    void OpenRewardPlayer();

private:
    void OnJoin(const std::shared_ptr<vamra::WorldTournament>& record);
    void OnJoinError(const SFSProtocolResponse& response) { ShowRefusal(response); }
    void OnTournamentChange(const std::shared_ptr<vamra::WorldTournament>& record);
    void Take(const std::shared_ptr<vamra::WorldTournament>& record);

    ClientTournamentSchedule _tournamentSchedule;
    MatchRequest _matchRequest;
    const tables::WorldTourCountryItemParameters* _currentTournamentParam = nullptr;
    int64_t _cooldownTime = 0;
    std::optional<int> _maxStageReached;
    bool _worldTourCompleted = false, _isInTournament = false;
};

}  // namespace client
