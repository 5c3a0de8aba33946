#pragma once

#include "model/competitions/Flows.h"
#include "model/competitions/TournamentSchedule.h"

#include <optional>

namespace tables {
struct HappyTimeData;
struct PvPTournamentParameter;
struct PvPTournamentTiersParameter;
}  // namespace tables

namespace client {

int TierWon(int eventId);  // The best that the user has won in it; 0 for none.

// The one PvP tournament that the user is in. It opens the lineup in time for each of his matches.
class PvPTournamentManager : public Target {
public:
    PvPTournamentManager();

    int GetTierForEvent(int eventId) const;  // The one after the best that he has won in it, or the highest again.
    // Both do nothing while he is still in the running.
    void PrepareTournament(int tournamentEventId, int tournamentId, int tournamentTierNumber);
    bool JoinPreparedTournament() { return JoinTournament(_tournamentEventId); }
    bool JoinTournament(int tournamentEventId);  // False, as for PlayWithOpponent: nothing was sent.
    void Restore(const std::shared_ptr<vamra::PvPTournament>& record);  // After the login.
    void LeaveTournament();                                             // Not while he is still in the running.

    bool IsInTournament() const { return _isInTournament; }  // Until he leaves it, also when it is over for him.
    bool IsInTheRunning() const;
    bool IsTournamentStarted() const { return _currentTournamentSchedule != nullptr; }
    bool IsParticipantsReady() const;
    bool IsCupReceivedOnStart() const { return _isCupReceivedOnStart; }
    int TournamentId() const { return _tournamentId; }  // -1 for none.
    int TournamentTierNumber() const { return _tierNumber; }
    const tables::PvPTournamentParameter* CurrentTournamentParam() const;
    const tables::PvPTournamentTiersParameter* CurrentTournamentTierParam() const;
    int64_t GetTournamentStartTime() const;  // Seconds until the draw.
    float PrizeMultiplier() const;           // Of its stages: once it was happy time, it stays so.

    void CreatePlayoffIfNeeded(int tournamentId, int tournamentTierNumber);
    TournamentParticipantPair* GetPair(int id) const { return _tournamentSchedule.GetPair(id); }
    int PlayerLastStage() const { return _tournamentSchedule.PlayerLastStage(); }
    TournamentPlayerStatus CurrentPlayerStatus() const { return _tournamentSchedule.CurrentPlayerStatus(); }
    const ClientTournamentParticipant* PlayerOpponent() const { return _tournamentSchedule.PlayerOpponent(); }
    bool GetStageRewarded(int stage) const { return _tournamentSchedule.HasPlayerPassed(stage); }

    int64_t TimeLeftToOpenBuilder() const;  // Seconds.
    bool PlayWithOpponent();
    void StopTimer();  // Until his next match has its time.
    void OnPvpTournamentWin(const vamra::WonTournament& won);
    void OpenRewardPlayer();  // Shows, once, the last match's pack and the wins that came while he was elsewhere.

    // The daily hours in which stages pay more. Times are seconds from now.
    static bool IsCurrentHappyTimeInterval(const tables::HappyTimeData& data);
    static bool IsHappyTime();
    static float HappyTimeMultiplier();       // For who joins now.
    static int64_t GetCurrentHappyTimeEnd();  // 0 outside of them.
    static std::optional<int64_t> GetNextHappyTimeStart();

private:
    void Reset();
    void Enter(const std::shared_ptr<vamra::PvPTournament>& record);
    void CreatePlayoff();
    void UpdateTournamentSchedule(const std::shared_ptr<vamra::PvPTournament>& record);

    void OnJoin(const std::shared_ptr<vamra::TournamentJoinResponse>& answer);
    void OnJoinError(const SFSProtocolResponse& response) { ShowRefusal(response); }
    void OnStart(const std::shared_ptr<vamra::PvPTournament>& record);
    void OnChange(const std::shared_ptr<vamra::PvPTournament>& record);
    void OnAutoTechWin(const std::shared_ptr<vamra::MatchFinish>& finish);
    void OnTimerTick();

    std::shared_ptr<vamra::PvPTournament> _currentTournamentSchedule;
    ClientPvPTournamentSchedule _tournamentSchedule;
    std::vector<std::shared_ptr<vamra::MatchFinish>> _autoTechWins;  // Not shown yet.
    MatchRequest _matchRequest;
    int _tournamentEventId = -1, _tournamentId = -1, _tierNumber = 0;
    int64_t _tournamentStartTime = 0;
    bool _isInTournament = false, _isCupReceivedOnStart = false, _joinedInHappyTime = false;
};

}  // namespace client
