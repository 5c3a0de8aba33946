/*
 * Keeps the tally of a time's added minutes and of its shoot-out kicks, where a goal enters both
 * the scores and the kicking team's attempts.
 */
#include "engine/core/TimeRecord.h"

#include <algorithm>

namespace engine {

TimeRecord::TimeRecord(const GenerationParameters& parameters, const Statistics* stats)
    : Stats(stats ? *stats : Statistics()), _isTutorial(parameters.IsTutorial), _matchType(parameters.MatchType),
      _timeNumber(parameters.TimeNumber) {
    Frames.reserve(700);
}

void TimeRecord::addCompensateMinutes() {
    _timeIsCompensated = true;
    // Nine episodes give 6 minutes; two give 2. Episodes counted later need another call.
    _addedMinutes = std::min(_slowmodeCount, MAX_COMPENSATED_MINUTES);
}

void PenaltyShootoutRecord::addSuccessAttempt(TeamType team) {
    scores.AddScoreTo(team);
    (team == TeamType::HOME ? homeTeamAttempts : guestTeamAttempts).push_back(true);
}

void PenaltyShootoutRecord::addFailAttempt(TeamType team) {
    (team == TeamType::HOME ? homeTeamAttempts : guestTeamAttempts).push_back(false);
}

}  // namespace engine
