#pragma once

#include "base/Weak.h"
#include "protocol/Fwd.h"

#include <memory>
#include <vector>

namespace client {

// What the server did for the account unasked. Each notification waits until the tutorial is over and the main screen
// is idle; then its window is queued, with the shared record as its argument, and that window reports it as read.
class FeedNotificationManager : public Target {
public:
    using Notification = std::shared_ptr<vamra::FeedNotification>;

    explicit FeedNotificationManager(std::vector<Notification> feed);
    void ShowIfNeeds();

private:
    void AddFeedNotification(const Notification& notification);

    std::vector<Notification> _pending;
};

}  // namespace client
