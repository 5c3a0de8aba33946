#pragma once

#include "base/Weak.h"
#include "protocol/Fwd.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The bracket of a knock-out competition: champions league, PvP tournament or world tour. Stages count from the final,
// which is 0.
namespace client {

enum class TournamentPlayerStatus { InGame, Lose, Win };

// One side of a match.
struct ClientTournamentParticipant {
    std::shared_ptr<const vamra::TournamentParticipant> TeamInfo;  // None while the place is open.
    std::shared_ptr<const vamra::TeamScore> Score;                 // None before the server's first word.

    int TopTournament11() const;
    int64_t ProfileID() const;
    bool IsPlayer() const;
    std::string GetScoreString() const;  // "-", "2", or "2(4)" after a shoot-out.
};

// One match. It ends with the bracket's next reset: widgets keep it by a weak handle.
struct TournamentParticipantPair : Target {
    ClientTournamentParticipant Opponent1, Opponent2;
    vamra::MatchState MatchState{};
    TournamentParticipantPair *First = nullptr, *Second = nullptr;  // Their winners meet here; none in the first round.
    int64_t StartTime = 0;
    int PvpStage = 0;
    int Id = 0;  // The final is 0; all that leads to `First` comes before `Second`.

    bool IsPlayerPair() const { return Opponent1.IsPlayer() || Opponent2.IsPlayer(); }
    const ClientTournamentParticipant* GetPlayerOpponent() const;
    const ClientTournamentParticipant* GetWinnerParticipant() const;  // None while it is level.
};

// Built empty, then filled by each schedule of the server. What it has learned (who holds a place, how far the user
// came, that he won or lost) stays until Reset().
class ClientTournamentSchedule {
public:
    static constexpr int NO_STAGE = std::numeric_limits<int>::max();

    virtual ~ClientTournamentSchedule() = default;

    void CreatePlayoffIfNeeded(int stagesCount);
    // No schedule means no bracket. Matches that the bracket has no pair for are left out.
    virtual void UpdateTournamentSchedule(const std::shared_ptr<const vamra::TournamentSchedule>& schedule);
    void Reset();

    TournamentParticipantPair* GetPair(int id) const;
    std::vector<TournamentParticipantPair*> GetStagePairs(int stage) const;  // From top to bottom.
    vamra::MatchState GetStageStatus(int stage) const;

    int PlayerLastStage() const { return _playerLastStage; }  // NO_STAGE while he is not in the bracket.
    TournamentPlayerStatus CurrentPlayerStatus() const { return _status; }
    const TournamentParticipantPair* PlayerPair() const;
    const ClientTournamentParticipant* PlayerOpponent() const;  // May be a place that is still open.
    std::optional<int64_t> NextOpponentId() const;              // Known, and their match is not over.
    bool HasPlayerPassed(int stage) const;

private:
    TournamentParticipantPair* CreatePlayoff(int stagesCount, int stage);
    void ProcessPlayoff(TournamentParticipantPair& pair, const vamra::TournamentMatch& node,
                        const std::shared_ptr<const vamra::TournamentSchedule>& schedule);
    void FollowPlayer(const TournamentParticipantPair& pair);

    std::vector<std::unique_ptr<TournamentParticipantPair>> _pairs;  // By id.
    int _playerLastStage = NO_STAGE;
    TournamentPlayerStatus _status = TournamentPlayerStatus::InGame;
};

// In a PvP tournament the user's next match has a time.
class ClientPvPTournamentSchedule : public ClientTournamentSchedule {
public:
    void UpdateTournamentSchedule(const std::shared_ptr<const vamra::TournamentSchedule>& schedule) override;

    int64_t TimeToStartMatch = std::numeric_limits<int64_t>::min();  // Known together with the opponent.
    bool IsNewTime = false;                                          // The owner clears it.
};

// The bracket within a competition's record, as UpdateTournamentSchedule() takes it.
template <class Record>
std::shared_ptr<const vamra::TournamentSchedule> ScheduleOf(const std::shared_ptr<Record>& record) {
    if (!record->has_schedule()) return nullptr;
    return {record, &record->schedule()};
}

}  // namespace client
