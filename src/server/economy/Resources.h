#pragma once

#include "server/Commands.h"

namespace server {

int64_t Amount(Request& request, vamra::ResourceType type);

// Gives, or takes when negative; refuses to take what isn't there. Manager experience raises the level.
vamra::ResourceUpdate Change(Request& request, vamra::ResourceType type, int64_t delta);

inline void Change(Request& request, vamra::ResourceType type, int64_t delta, vamra::ResourceUpdateList& changes) {
    *changes.add_resource_updates() = Change(request, type, delta);
}

// Takes the boosters that end a wait now.
vamra::ResourceUpdate PayToSkip(Request& request, int64_t end);

}  // namespace server
