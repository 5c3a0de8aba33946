#pragma once

#include "protocol/Fwd.h"

#include <cstdint>

namespace client {

enum class PlayerMatchResult { Victory, Draw, Defeat };

// How a match ended for one of its two clubs.
PlayerMatchResult GetMatchResults(const vamra::MatchResult& result, int64_t profileId);

}  // namespace client
