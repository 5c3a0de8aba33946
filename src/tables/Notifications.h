/*
 * Holds the settings for notifications: one general part with the quiet period and the spacing,
 * and a list of rows with texts, priority and times of the single ones. Describe ties each field
 * to its key in the table. The getters unwrap the TimeSpan fields, so that callers work with plain
 * seconds.
 */
#pragma once

#include "base/Describe.h"
#include "tables/Times.h"

#include <vector>

namespace tables {

struct NotificationParams {
    std::string AliasTitle, AliasDescr;
    int Priority = 0;  // 1: at its own time, whatever else there is.
    std::string Profile, NotificationClass;
    TimeSpan TimeToLive, TimeOffset;

    std::chrono::seconds GetTimeToLive() const { return TimeToLive.value; }
    std::chrono::seconds GetTimeOffset() const { return TimeOffset.value; }

    // The quoted names are the keys under which the fields are described, so renaming one means
    // changing the tables too.
    void Describe(auto& d) {
        d("AliasTitle", AliasTitle)("AliasDescr", AliasDescr)("Priority", Priority)("Profile", Profile);
        d("NotificationClass", NotificationClass)("TimeToLive", TimeToLive)("TimeOffset", TimeOffset);
    }
};

struct NotificationsParams {
    bool Debug = false;
    std::string DebugClassName;
    TimeSpan TimeOutStart, TimeOutFinish;  // The daily quiet period.
    TimeSpan TimeBetween;
    std::vector<NotificationParams> Notifications;

    std::chrono::seconds GetTimeOutStart() const { return TimeOutStart.value; }
    std::chrono::seconds GetTimeOutFinish() const { return TimeOutFinish.value; }
    std::chrono::seconds GetTimeBetween() const { return TimeBetween.value; }
    // Expects a time of day, not a point in time. How the two bounds count is left to TimeInZone.
    bool TimeInDeadZone(std::chrono::seconds timeOfDay) const {
        return TimeInZone(timeOfDay, TimeOutStart, TimeOutFinish);
    }

    void Describe(auto& d) {
        d("Debug", Debug)("DebugClassName", DebugClassName)("TimeOutStart", TimeOutStart);
        d("TimeOutFinish", TimeOutFinish)("TimeBetween", TimeBetween)("Notifications", Notifications);
    }
};

}  // namespace tables
