#include "match/MatchTimes.h"

#include "engine/core/Generator.h"
#include "engine/core/TimeRecord.h"
#include "match/TimeGeneration.h"

#include <span>
#include <stdexcept>

namespace client {

using engine::TimeNumber;

namespace {
bool EndedLevel(const MatchTimes::TimeRecordPtr& record, const char* complaint) {
    if (!record) throw std::invalid_argument(complaint);
    return record->Stats.Scores.Home == record->Stats.Scores.Guest;
}

float SecondsOf(std::span<const MatchTimes::TimeRecordPtr> times) {
    size_t frames = 0;
    for (const auto& time : times) frames += time ? time->Frames.size() : 0;
    return static_cast<float>(frames) / static_cast<float>(MatchEngine().KeyFramesByRealSecond());
}
}  // namespace

TimeNumber MatchTimes::NextTimeNumber() const {
    if (!CurrentTimeRecord() || _currentTimeNumber == TimeNumber::PENALTY_SHOOTOUT) return TimeNumber::FIRST_TIME;
    return static_cast<TimeNumber>(static_cast<int>(_currentTimeNumber) + 1);
}

bool MatchTimes::NeedGenerateTime(TimeNumber time) const {
    if (time == TimeNumber::EXTRA_TIME)
        return _matchType == engine::MatchType::PLAYOFF &&
               EndedLevel(RecordOf(TimeNumber::SECOND_TIME), "Need generate SECOND_TIME!!");
    if (time == TimeNumber::PENALTY_SHOOTOUT)
        return EndedLevel(RecordOf(TimeNumber::EXTRA_TIME), "Need generate EXTRA_TIME!!");
    return true;
}

bool MatchTimes::IsItLastTime() const {
    return _currentTimeNumber == TimeNumber::PENALTY_SHOOTOUT || !NeedGenerateTime(NextTimeNumber());
}

std::vector<MatchTimes::TimeRecordPtr> MatchTimes::TimeRecords() const {
    std::vector<TimeRecordPtr> records(_matchTimes.begin(), _matchTimes.end());
    std::erase(records, nullptr);
    return records;
}

const engine::Statistics* MatchTimes::GetPrevStatistic(TimeNumber time) const {
    if (time == TimeNumber::FIRST_TIME) return nullptr;
    const TimeRecordPtr& before = _matchTimes[static_cast<size_t>(time) - 1];
    return before ? &before->Stats : nullptr;
}

void MatchTimes::AddTime(TimeNumber time, TimeRecordPtr record) {
    _matchTimes[static_cast<size_t>(time)] = std::move(record);
    _currentTimeNumber = time;
}

void MatchTimes::ClearTimes() {
    _matchTimes = {};
    _currentTimeNumber = TimeNumber::FIRST_TIME;
}

float MatchTimes::SecondsBeforeCurrentTime() const {
    return SecondsOf(std::span(_matchTimes).first(static_cast<size_t>(_currentTimeNumber)));
}

float MatchTimes::SecondsOfAllTimes() const { return SecondsOf(_matchTimes); }

}  // namespace client
