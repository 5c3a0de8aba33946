#pragma once

#include "engine/core/MatchOrder.h"
#include "engine/core/TimeRecord.h"

#include <memory>
#include <vector>

namespace engine {

class Configuration;

// Seen from the home team.
struct OutcomeProbabilities {
    double winProbability = 0;
    double drawProbability = 0;
    double loseProbability = 0;
};

// Makes results follow the strength of the two teams without fixing them: of five versions of a time it takes one
// whose result fits a drawn outcome.
namespace Autobalance {

// The powers are the orders' RealBestEleven.
OutcomeProbabilities getOutcomeProbabilities(int teamHomePower, int teamGuestPower, TimeNumber timeNumber);

// Throws when none of the five could be generated.
std::shared_ptr<TimeRecord> generate(const Configuration& config, MatchOrder& matchOrder, TimeNumber timeNumber,
                                     const Statistics* stats, bool isDebug);

// outcome: 0 to 1, drawn after all candidates. stats: of the match before this time.
std::shared_ptr<TimeRecord> getBestTimeRecord(const std::vector<std::shared_ptr<TimeRecord>>& timeRecords,
                                              const MatchOrder& matchOrder, double outcome, const Statistics& stats);

}  // namespace Autobalance
}  // namespace engine
