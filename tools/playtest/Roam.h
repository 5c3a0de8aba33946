#pragma once

#include "playtest/Stage.h"

namespace client::playtest {

struct RoamReport {
    int presses = 0, matchesFinished = 0;
    std::vector<std::string> windowsSeen, windowsNeverSeen, problems;

    void Describe(Description& d);
};

// A player who never tires: he presses, drags and types at random, and prefers what he has not tried. Each new problem
// goes to the standard error output with the steps that led to it. He gives up where nothing leads on.
RoamReport Roam(Stage& stage, int seed, int presses);

}  // namespace client::playtest
