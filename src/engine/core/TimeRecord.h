#pragma once

#include "engine/core/Frame.h"
#include "engine/core/Statistics.h"

#include <memory>
#include <vector>

namespace engine {

struct GenerationParameters {
    engine::MatchType MatchType = engine::MatchType::REGULAR;
    engine::TimeNumber TimeNumber = engine::TimeNumber::FIRST_TIME;
    bool IsDebug = false;
    bool IsTutorial = false;
};

// One generated time of a match: its frames, its events, and the statistics of the match up to its end.
class TimeRecord {
public:
    static constexpr int MAX_COMPENSATED_MINUTES = 6;

    // stats: of the match before this time; none for a match that begins.
    TimeRecord(const GenerationParameters& parameters, const Statistics* stats);
    virtual ~TimeRecord() = default;

    engine::MatchType MatchType() const { return _matchType; }
    engine::TimeNumber TimeNumber() const { return _timeNumber; }
    bool IsTutorial() const { return _isTutorial; }
    int AddedMinutes() const { return _addedMinutes; }
    // The added minutes are fixed: whatever happens now happens in them.
    bool IsTimeCompensated() const { return _timeIsCompensated; }

    // Each slow-motion episode is worth one added minute.
    void incSlowmodeCount() { ++_slowmodeCount; }
    void addCompensateMinutes();

    void addPassToStats(TeamType team) { Stats.AllPasses.AddScoreTo(team); }
    void addShotToStats(TeamType team) { Stats.Shots.AddScoreTo(team); }

    // nullptr: no frame was kept yet.
    Frame* GetLastFrame() const { return Frames.empty() ? nullptr : Frames.back().get(); }

    std::vector<std::shared_ptr<Frame>> Frames;
    Statistics Stats;
    bool IsCutOff = false;                 // No script ended it before the most frames that a time may have.
    std::vector<GameEventPtr> GameEvents;  // Those of faded frames too, which no kept frame holds.
    // With how much stamina each footballer left the pitch.
    std::vector<std::pair<FootballerPtr, double>> RemovedFootballerStamina;
    // Everybody who stood on the pitch: frames name footballers by plain pointers.
    std::vector<FootballerPtr> Cast;

private:
    int _addedMinutes = 0;
    int _slowmodeCount = 0;
    bool _timeIsCompensated = false;
    bool _isTutorial;
    engine::MatchType _matchType;
    engine::TimeNumber _timeNumber;
};

// Both halves of extra time. Always of a play-off, whatever the match order says.
class ExtraTimeRecord : public TimeRecord {
public:
    explicit ExtraTimeRecord(const Statistics* stats)
        : TimeRecord({engine::MatchType::PLAYOFF, engine::TimeNumber::EXTRA_TIME}, stats) {}

    bool IsFirstExtraTime = true;
};

class PenaltyShootoutRecord : public TimeRecord {
public:
    explicit PenaltyShootoutRecord(const Statistics* stats)
        : TimeRecord({engine::MatchType::PLAYOFF, engine::TimeNumber::PENALTY_SHOOTOUT}, stats) {}

    void addSuccessAttempt(TeamType team);
    void addFailAttempt(TeamType team);

    std::vector<bool> homeTeamAttempts;  // In the order of the kicks; true for a goal.
    std::vector<bool> guestTeamAttempts;
    Scores scores;  // Only the goals of the shoot-out; Stats.Scores counts them too.
};

}  // namespace engine
