#pragma once

#include "server/Commands.h"

namespace server {

// Tells quests, and whoever else reads the deeds after each request, that the club did something. The client hears of
// the progress after the answer. Levels that the profile shows (of manager, league, squad and buildings) and spent
// boosters need no call.
inline void Count(Request& request, tables::Action action, int64_t times = 1) {
    if (times > 0) request.deeds.push_back({action, times});
}

// The same for a value that was reached, such as WorldTourCountries: the highest one counts.
void Reach(Request& request, tables::Action action, int64_t value);

}  // namespace server
