#pragma once

#include "server/Commands.h"

#include <pvp.pb.h>

// The PvP league's ladder: rating, league and seasons.
namespace server {

void BeginSeason(Request& request);  // The one that today's calendar has.

// After a match of the league: moves the rating, and with it the club from league to league. The club has played in
// this season from now on.
void RateLeagueMatch(Request& request, int eloDelta, bool won, vamra::MatchFinish& finish);

}  // namespace server
