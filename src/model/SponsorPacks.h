#pragma once

#include "protocol/Fwd.h"

#include <cstdint>

namespace client {

enum class PackState { OpeningComplete, OpeningInProgress, OpeningNotStarted };

// The sponsors' packs have the ids from 4 on, in the order of their rarity.
inline int GetSponsorPackID(int packRarity) { return packRarity + 4; }
int GetRarity(const vamra::SponsorPack& pack);

bool IsOpeningInProgress(const vamra::SponsorPack& pack);  // Also when its time is over.
PackState GetPackState(const vamra::SponsorPack& pack);
int64_t GetOpenTimeLeft(const vamra::SponsorPack& pack);  // Seconds.

}  // namespace client
