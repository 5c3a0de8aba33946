#pragma once

#include "Oddities.h"

#include <map>
#include <string>

namespace lab {

// What is kept of a match when its frames are gone.
struct Figures {
    std::vector<std::pair<std::string, double>> values;  // The same names in the same order for every match.
    std::map<std::string, int> triggers;                 // How often each ran, if the frames tell.
    std::vector<double> milliseconds;
    int mostFrames = 0;
    int ceilingHits = 0;
    int scriptErrors = 0;
    std::string digest;
    std::vector<Oddity> oddities{};
};

Figures Measure(const Match& match);

// Means for a match of both sides together, shares from 0 to 1, and the totals of what must not happen.
std::string Summary(const std::vector<Figures>& matches, bool asJson);

// Where to look: a line for each of the first oddities of a kind. The matches have seeds from firstSeed on.
std::string OdditiesToWatch(const std::vector<Figures>& matches, int firstSeed);

}  // namespace lab
