#pragma once

#include "engine/core/GameEvents.h"
#include "engine/core/MatchOrder.h"

#include <future>
#include <memory>
#include <optional>

namespace engine {
class Generator;
class TimeRecord;
struct Statistics;
}  // namespace engine

namespace client {

// Read from the game's content at the first call; throws when its texts are wrong.
const engine::Generator& MatchEngine();

// One time of a match, computed beside the frame loop. The engine works on copies of the footballers, so that the game
// may change them meanwhile; the result is the one that it would have given for the originals, and names those.
class TimeGeneration {
public:
    enum class Wanted { Balanced, Draw, HomeWin, GuestWin };

    // `before`: the match so far; none in the first time. `scores`: a result that stands, whatever else is wanted.
    TimeGeneration(const engine::MatchOrder& order, engine::TimeNumber time, const engine::Statistics* before,
                   Wanted wanted, const std::optional<engine::Scores>& scores);
    ~TimeGeneration();  // Waits for the engine.

    bool IsDone() const;
    // Once. Leaves the footballers as tired as the time made them; throws what the engine threw.
    std::shared_ptr<engine::TimeRecord> Take();

private:
    class Doubles;
    std::unique_ptr<Doubles> _doubles;
    std::future<std::shared_ptr<engine::TimeRecord>> _result;
};

}  // namespace client
