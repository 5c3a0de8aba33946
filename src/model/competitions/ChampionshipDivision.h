#pragma once

#include "base/Date.h"
#include "model/competitions/Division.h"

#include <vector>

namespace tables {
struct DivisionsParams;
}

namespace client {

// A line of the table. Place and points are the server's; the counters follow from the schedule.
class ChampionshipParticipant {
public:
    void Update(std::shared_ptr<const vamra::DivisionMember> member);  // The counters begin anew.
    void AddScore(const vamra::ScheduledMatch& match);

    int64_t ProfileId() const;
    int Place() const;
    int CountryId() const;
    const vamra::Tshirt& PlayerTShirt() const;
    const std::string& Name() const;
    int Best11() const;
    int Score() const;  // Points.
    bool IsPlayer() const;

    int TotalMatch = 0, VictoryMatch = 0, DrawMatch = 0, LoseMatch = 0, GoalScored = 0, GoalMissed = 0;

private:
    std::shared_ptr<const vamra::DivisionMember> _divisionMember;
};

struct DailyGameTeamScore {
    int64_t ProfileId = 0;
    int Score = -1;                                        // Goals; -1 before the match.
    std::shared_ptr<ChampionshipParticipant> Participant;  // None for a club that is not in the table.
};

struct DailyGameMatchResult {
    DailyGameTeamScore Team1, Team2;

    void UpdateScores(const vamra::MatchResult& result);
    bool IsPlayer() const;
    bool IsMatchPlayed() const { return Team1.Score >= 0 && Team2.Score >= 0; }
};

// One matchday.
struct ChampionshipDailyGame {
    std::vector<DailyGameMatchResult> Games;
    int TourNumber = 0;  // From 0.
    Moment Date = 0;

    const DailyGameMatchResult* GetPlayerDailyGameMatchResult() const;
};

// The user's division of the championship: the table and the matchdays. Both only grow until Clear().
class ChampionshipDivision : public IDivision {
public:
    void Update(const std::shared_ptr<const vamra::Championship>& record);
    void SortParticipantsByPlace();
    void Clear();

    const tables::DivisionsParams* Params() const;  // None for a division that the tables don't know.
    const std::vector<std::shared_ptr<ChampionshipParticipant>>& Participants() const { return _participants; }
    const std::vector<ChampionshipDailyGame>& DailyGames() const { return _dailyGames; }
    std::shared_ptr<ChampionshipParticipant> FindParticipant(int64_t profileId) const;

    int DailyGameIndex() const;  // The tour of the user's next match; -1 when he has none.
    const ChampionshipParticipant* Opponent() const;
    std::optional<int64_t> OpponentProfileId() const override;
    bool IsChampionshipProcess() const { return Opponent(); }

private:
    const tables::BaseDivisionsParams* BaseParams() const override;
    void UpdateGame(const vamra::ScheduledMatch& match);
    const ChampionshipDailyGame* NextTour() const;

    std::vector<std::shared_ptr<ChampionshipParticipant>> _participants;
    std::vector<ChampionshipDailyGame> _dailyGames;
};

}  // namespace client
