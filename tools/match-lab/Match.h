#pragma once

#include "Squads.h"
#include "engine/core/Autobalance.h"
#include "engine/core/Generator.h"

#include <filesystem>

namespace lab {

enum class Mode {
    LEAGUE,         // Two halves.
    CUP,            // Extra time and a shoot-out while the score is level.
    TUTORIAL_WIN,   // The home team has to win.
    TUTORIAL_DRAW,  // Neither may.
};

struct MatchPlan {
    TeamPlan home;
    TeamPlan guest;
    Mode mode = Mode::LEAGUE;
    bool withTriggers = false;  // Frames tell which triggers ran. The match stays the same.
    // A time's file that the game wrote for a tester: this match up to that time, and neither teams nor seed of here.
    std::filesystem::path order = {};
};

struct Match {
    const engine::Statistics& Stats() const { return times.back()->Stats; }

    engine::OutcomeProbabilities chances;  // As the game shows them before the kick-off.
    std::vector<std::shared_ptr<engine::TimeRecord>> times;
    // Of all versions that were generated, chosen or not.
    std::vector<double> milliseconds;  // Of this thread's processor time, so a busy machine matters little.
    int mostFrames = 0;
    int ceilingHits = 0;
    int scriptErrors = 0;
};

// As the game does it: an order and a seed for each time. Throws when no version of a time could be generated.
Match PlayMatch(const engine::Generator& generator, const MatchPlan& plan, int seed);

// SHA-256 of every place, state and event of the match.
std::string Digest(const Match& match);

}  // namespace lab
