#pragma once

#include "protocol/Fwd.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace tables {
struct BaseDivisionsParams;
}

namespace client {

class Formation;

// The user's place in a season of the championship or of the champions league: its phase, its deadline, his lineup.
// Before the server's first word it is division 0, open for nothing.
class IDivision {
public:
    virtual ~IDivision() = default;

    int DivisionId() const { return _divisionId; }
    int DivisionNumber() const;                // 1 is the highest; 0 for a division that the tables don't know.
    std::string DivisionNumberString() const;  // Empty for such a division.

    vamra::DivisionState State() const { return _state; }
    int64_t Time() const { return _time; }  // When this phase ends.
    int64_t GetEndTime() const;             // Seconds until then; above 0 while it is ahead.
    int64_t MatchId() const { return _matchId; }

    bool IsInDivision() const;
    bool IsStarted() const;
    bool IsPlaying() const;
    virtual bool IsRewardPending() const;
    bool IsPrepareForMatchTime() const;  // The server has set up his next match.
    bool IsMatchPrepareState() const;    // Between two matches: the lineup can be changed.
    bool IsMatchStartingState() const;   // The match can be started.
    bool IsMatchFinishState() const;     // It has begun without him and can be watched.

    virtual std::optional<int64_t> OpponentProfileId() const = 0;  // Of his next match, once it is known.
    std::string OpponentProfileIdString() const;                   // "-1" for none.

    std::shared_ptr<client::Formation> Formation;  // None until he has made one.

protected:
    virtual const tables::BaseDivisionsParams* BaseParams() const = 0;

    // The records of both competitions name these alike.
    template <class Record>
    void TakePhase(const Record& record) {
        _divisionId = record.division_id();
        _state = record.state();
        _time = record.state_update_time();
        _matchId = record.match_id();
        if (record.has_self_formation()) TakeFormation(record.self_formation());
    }

private:
    void TakeFormation(const vamra::Formation& record);

    int _divisionId = 0;
    vamra::DivisionState _state{};
    int64_t _time = 0, _matchId = 0;
};

}  // namespace client
