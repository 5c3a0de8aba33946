#pragma once

#include "server/Commands.h"

#include <tournament.pb.h>

namespace server {

vamra::WorldTournament TourSchedule(Request& request, const Empty&);
void WinCountry(Request& request);  // For testers: without its matches and prizes. The next one is drawn.

}  // namespace server
