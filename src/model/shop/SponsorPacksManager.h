#pragma once

#include "base/Event.h"
#include "model/SponsorPacks.h"

#include <memory>
#include <vector>

namespace client {

// The packs won in league matches, as the server lists them. Every change brings new records; a pack is known by its
// slot.
class SponsorPacksManager : public Target {
public:
    using Packs = std::vector<std::shared_ptr<const vamra::SponsorPack>>;

    void InitFrom(const vamra::Profile& profile);

    const Packs& SponsorPacks() const { return _sponsorPacks; }
    Event<const Packs&> OnSponsorPacksUpdate;

    bool IsAnotherPackOpening(const vamra::SponsorPack& pack) const;
    bool IsAnyPackState(PackState state) const;

    // False when nothing was sent. Boosting collects as well.
    bool RequestPackOpen(const vamra::SponsorPack& pack);
    bool RequestPackBoost(const vamra::SponsorPack& pack);
    bool RequestPackCollect(const vamra::SponsorPack& pack);

    void OnMatchResult(const vamra::SponsorPacksUpdate* spUpdate);  // nullptr: the match told nothing of them.

private:
    template <class Records>
    void Keep(const Records& packs);
    template <class Answer>
    void UpdatePacksFromCollection(const Answer& answer);
    void DebugMessage(const vamra::DebugResourcesResponse& answer);

    Packs _sponsorPacks;
};

}  // namespace client
