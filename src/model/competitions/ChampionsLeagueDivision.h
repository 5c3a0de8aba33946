#pragma once

#include "model/competitions/Division.h"
#include "model/competitions/TournamentSchedule.h"

namespace tables {
struct CLDivisionParams;
}

namespace client {

// The user's division of the champions league. Once he has qualified there is always a bracket, if only an empty one.
class ChampionsLeagueDivision : public IDivision {
public:
    void Update(const vamra::ChampionsLeagueInfo& info);
    void Update(const std::shared_ptr<const vamra::ChampionsLeague>& record);
    void Clear() { _tournamentSchedule.Reset(); }

    const tables::CLDivisionParams* Params() const;  // None for a division that the tables don't know.
    bool ChampionsLeagueUnlocked() const { return _unlocked; }
    int64_t CLFinishTime() const { return _finishTime; }
    bool IsRewardPending() const override;  // Also while he is out and waits for the others.

    TournamentPlayerStatus CurrentPlayerStatus() const { return _tournamentSchedule.CurrentPlayerStatus(); }
    int PlayerLastStage() const { return _tournamentSchedule.PlayerLastStage(); }
    bool IsInProcess() const { return CurrentPlayerStatus() == TournamentPlayerStatus::InGame; }
    bool GetStageRewarded(int stage) const { return _tournamentSchedule.HasPlayerPassed(stage); }
    TournamentParticipantPair* GetPair(int id) const { return _tournamentSchedule.GetPair(id); }

    const ClientTournamentParticipant* Opponent() const;  // None once their match is over.
    std::optional<int64_t> OpponentProfileId() const override { return _tournamentSchedule.NextOpponentId(); }

private:
    const tables::BaseDivisionsParams* BaseParams() const override;
    void CreatePlayoffIfUnlocked();

    ClientTournamentSchedule _tournamentSchedule;
    bool _unlocked = false;
    int64_t _finishTime = 0;
};

}  // namespace client
