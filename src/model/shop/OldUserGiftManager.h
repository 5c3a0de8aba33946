#pragma once

#include "base/Date.h"
#include "base/Event.h"
#include "protocol/Fwd.h"

namespace client {

// The gift for a player who has come back. GiftTimeEnd is raised when it is taken or its time is up.
class OldUserGiftManager : public Target {
public:
    OldUserGiftManager();
    void InitFromProfile(const vamra::DetailedProfile& detailed);

    bool IsOldUser() const { return _isOldUser; }
    int64_t TimeLeft() const;  // Seconds; not above 0 when no gift waits.

    bool GetOldUserGift();  // False when nothing was sent.

    // For the reward windows. The gift's footballers are in the squad by then.
    Event<const std::shared_ptr<vamra::AncientGift>&> OnGiftTaken;

private:
    void OnGiftUpdate(const vamra::AncientMember& member);
    void OnTimer();
    void OnGetOldUserGift(const std::shared_ptr<vamra::AncientGift>& gift);

    bool _isOldUser = false;
    Moment _endTime = 0;
};

}  // namespace client
