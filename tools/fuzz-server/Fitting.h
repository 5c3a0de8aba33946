#pragma once

#include "server/Commands.h"

// Many requests are granted only when several things in them agree with the club's state, which chance alone would
// hardly manage. This makes those agree; all else in the request stays as chance made it.
namespace fuzz {

size_t Roll(size_t sides);

struct Situation {
    const server::Request& state;
    vamra::MatchType wantedMatch;
    std::string friendsCode;
};

void Fit(const std::string& command, server::Record& question, const Situation& situation);

}  // namespace fuzz
