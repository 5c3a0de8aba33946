#pragma once

#include "engine/core/MatchOrder.h"

#include <array>
#include <memory>
#include <vector>

namespace engine {
class TimeRecord;
struct Statistics;
}  // namespace engine

namespace client {

// The times of a match as far as they are generated, and whether another one follows.
class MatchTimes {
public:
    using TimeRecordPtr = std::shared_ptr<const engine::TimeRecord>;

    engine::MatchType TypeMatch() const { return _matchType; }
    engine::TimeNumber CurrentTimeNumber() const { return _currentTimeNumber; }
    engine::TimeNumber NextTimeNumber() const;
    bool NeedGenerateTime(engine::TimeNumber time) const;  // Throws when the time that decides it is missing.
    bool IsItLastTime() const;

    const TimeRecordPtr& RecordOf(engine::TimeNumber time) const { return _matchTimes[static_cast<size_t>(time)]; }
    const TimeRecordPtr& CurrentTimeRecord() const { return RecordOf(_currentTimeNumber); }
    std::vector<TimeRecordPtr> TimeRecords() const;
    const engine::Statistics* GetPrevStatistic(engine::TimeNumber time) const;

protected:
    void AddTime(engine::TimeNumber time, TimeRecordPtr record);  // It becomes the current one.
    void ClearTimes();
    float SecondsBeforeCurrentTime() const;  // Of playback, both.
    float SecondsOfAllTimes() const;

    engine::MatchType _matchType = engine::MatchType::REGULAR;
    engine::TimeNumber _currentTimeNumber = engine::TimeNumber::FIRST_TIME;

private:
    std::array<TimeRecordPtr, 4> _matchTimes;
};

}  // namespace client
