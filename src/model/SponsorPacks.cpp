/*
 * Derives a sponsor pack's rarity and opening state from its record alone; the state can change as
 * the clock runs.
 */
#include "model/SponsorPacks.h"

#include "model/Formats.h"

namespace client {

// Undoes GetSponsorPackID: id 6 gives 6 - 4 = 2.
int GetRarity(const vamra::SponsorPack& pack) { return pack.pack_id() - GetSponsorPackID(0); }
int64_t GetOpenTimeLeft(const vamra::SponsorPack& pack) { return GetTimeToServerEndTime(pack.open_time()); }

bool IsOpeningInProgress(const vamra::SponsorPack& pack) { return pack.open_time() > 0; }

PackState GetPackState(const vamra::SponsorPack& pack) {
    if (!IsOpeningInProgress(pack)) return PackState::OpeningNotStarted;
    return GetOpenTimeLeft(pack) > 0 ? PackState::OpeningInProgress : PackState::OpeningComplete;
}

}  // namespace client
