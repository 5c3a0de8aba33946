#pragma once

#include "server/Commands.h"

namespace server {

// Tells the player of resources that he got without asking, under this headline: now, and at each log-in until he has
// read it. The changes have been made already.
void Notify(Request& request, const std::string& headerAlias, const vamra::ResourceUpdateList& changes);

}  // namespace server
