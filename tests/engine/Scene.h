#pragma once

#include "engine/config/Configuration.h"
#include "engine/config/EngineTexts.h"
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/units/Goalkeeper.h"

#include <map>

namespace engine {

using Scripts = std::map<std::string, std::string>;

// The delivered configuration with scripts of a test's own, whose commands may be separated by "|". Each script has a
// trigger of its name at the top, unless `triggers` has one.
EngineTexts textsWith(const Scripts& scripts, const std::string& triggers = "");

// Two 4-4-2 of equal strength with the same men for every seed. The home team has the ball in the first time.
MatchOrder makeMatchOrder(int seed = 1);

// Commands that give somebody a role and put him at "x, y"; and that do so for a Kicker with the ball.
std::string put(const std::string& role, const std::string& who, const std::string& place);
std::string kicker(const std::string& place, const std::string& who = "NextOtherAttackForward");

// One short time, and the pitch as its last frame left it.
class Scene {
public:
    // The time ends with any of these scripts.
    explicit Scene(Scripts others = {}, std::string triggers = "")
        : _others(std::move(others)), _triggers(std::move(triggers)) {}

    MatchOrder order = makeMatchOrder();
    TimeNumber time = TimeNumber::FIRST_TIME;
    bool cornerSideUp = true;

    // Both throw what the scripts do wrong.
    Scene& playFrom(const std::string& startScript);
    // The picture is on, play is suspended, and everybody stands in a corner behind the attackers. The time ends with
    // the script.
    Scene& play(const std::string& script);

    CurrentStateOnField& pitch() const { return _generator->CurrentState(); }
    const TimeRecord& record() const { return _generator->TimeRecord(); }
    const Statistics& stats() const { return record().Stats; }
    int frames() const { return int(record().Frames.size()); }
    std::string triggersRun() const;  // After the first, with spaces between them.
    std::vector<const GameEvent*> events(GameEventType type) const;

private:
    Scripts _others;
    std::string _triggers;
    std::unique_ptr<Configuration> _config;
    std::unique_ptr<TimeGenerator> _generator;
};

}  // namespace engine
