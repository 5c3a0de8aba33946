#pragma once

#include "server/Commands.h"

namespace server {

// When the clock has gone back by hours since the club was saved, as after a session with a wrong one: whatever lies
// ahead moves back with it, so that nothing takes longer than it would have. False when the clock is as it was.
bool FollowClockBack(Request& request);

}  // namespace server
