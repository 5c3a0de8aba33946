#pragma once

#include "base/Date.h"

#include <optional>
#include <string_view>
#include <vector>

namespace tables {
struct NotificationParams;
struct NotificationsParams;
}  // namespace tables

namespace client {

// A reminder that may be planned: a row of the table "push" with its moments by the device's clock.
struct LocalNotification {
    const tables::NotificationParams* Params = nullptr;
    Moment FireDateTime = 0;
    std::optional<Moment> DeathDateTime = {};  // From then on it is no longer worth showing.
};

// A kind's rule looks at the player's state. Nothing: there is nothing to remind of.
using NotificationRule = std::optional<LocalNotification> (*)(Moment now);
NotificationRule FindNotificationRule(std::string_view notificationClass);  // nullptr for an unknown one.

void LogPush(const char* what, const LocalNotification& notification);     // "Planned push: ..."
bool IsInDeadZone(Moment time, const tables::NotificationsParams& rules);  // The night, by the device's clock.

// In the order of their times. Those of priority 1 keep theirs; the others keep a gap to the one before, stay out of
// the night, and are dropped when that makes them too late.
std::vector<LocalNotification> PlanNotifications(std::vector<LocalNotification> valid,
                                                 const tables::NotificationsParams& rules, Moment now);

}  // namespace client
