#pragma once

#include "protocol/Fwd.h"

#include <cstdint>

namespace client {

enum class PackState { OpeningComplete, OpeningInProgress, OpeningNotStarted };

PackState GetPackState(const vamra::SponsorPack& pack);
int64_t GetOpenTimeLeft(const vamra::SponsorPack& pack);  // Seconds.

}  // namespace client
