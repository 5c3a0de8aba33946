#pragma once

#include "engine/core/MatchOrder.h"
#include "engine/core/TimeRecord.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

class Configuration;

// The engine's door. Built once from its texts, it generates one time of a match for each call.
// Several threads may generate at once, each with a match order and footballers of its own.
//
// stats: of the match after the time before; none for the first time.
// Every call refreshes the footballers' stamina before the time and leaves them with what they have after it.
// One that throws, for a faulty order or because no version of the time came to its end, has changed nothing.
class Generator {
public:
    // Name and text of each script. Throws with the place of the fault when a text is wrong.
    Generator(const std::string& configText, const std::string& triggersText,
              const std::vector<std::pair<std::string, std::string>>& multsTexts);
    ~Generator();

    // As strong as the teams are; a team that is far stronger always wins.
    std::shared_ptr<TimeRecord> generateAutobalancedTime(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                         const Statistics* stats, bool isDebug = false) const;
    std::shared_ptr<TimeRecord> generateTutorialTimeWithWinner(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                               bool teamHomeWin, const Statistics* stats,
                                                               bool isDebug = false) const;
    std::shared_ptr<TimeRecord> generateTutorialTimeWithDraw(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                             const Statistics* stats, bool isDebug = false) const;

    // One that was played by another version of the engine, and whose score stands. Nobody is sent off or carried off
    // in it if that can be had, since the next lineup knows nothing of it.
    std::shared_ptr<TimeRecord> generateTimeWithScores(MatchOrder& matchOrder, TimeNumber timeNumber,
                                                       const Scores& scores, const Statistics* stats) const;

    // A copy that shares nothing with the client's footballers, so that a match can be stored and played again.
    static MatchOrder getSerializableMatchOrder(const MatchOrder& matchOrder);

    // For the viewer

    int KeyFramesByRealSecond() const;  // Frames to play in one second.
    // A flight with three points for each frame.
    std::vector<Coords3d> getBallTrajectory(const Coords3d& startCoords, const Coords3d& endCoords,
                                            int iterations) const;
    static Coords3d getBallSpinBySpeed(const Coords3d& speed);

    const Configuration& Config() const { return *_config; }

private:
    // By how many goals a result misses what is wanted.
    using GoalsMissing = std::function<int(const TimeRecord&)>;

    std::shared_ptr<TimeRecord> generateTimeWithWinner(MatchOrder& matchOrder, const GenerationParameters& parameters,
                                                       bool teamHomeWin, const Statistics* stats) const;
    std::shared_ptr<TimeRecord> generateWantedTime(MatchOrder& matchOrder, const GenerationParameters& parameters,
                                                   const Statistics* stats, const GoalsMissing& goalsMissing,
                                                   int attempts = 30) const;

    std::unique_ptr<const Configuration> _config;
};

}  // namespace engine
