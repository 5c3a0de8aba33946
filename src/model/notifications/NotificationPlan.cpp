/*
 * Turns a list of notifications into a plan ordered by time. Those with priority 1 keep their own
 * time; the rest are placed one by one at a moving cursor, which starts one gap after now, steps
 * on by a gap after a placement and leaves the dead zone at its end. One whose death time has come
 * by its slot is dropped.
 */
#include "base/Log.h"
#include "base/Text.h"
#include "model/notifications/LocalNotification.h"
#include "tables/Parameters.h"

namespace client {

namespace {
constexpr int MOST_CYCLES = 10'000;

std::chrono::seconds TimeOfDay(const Date& date) {
    return std::chrono::seconds(date.hour * 3600 + date.minute * 60 + date.second);
}

// Moves a time inside the zone to the zone's end. If the zone ran from 22:00 to 08:00, 23:30 is
// later in the day than 08:00 and goes to the next day, while 02:00 stays on its own. The end is
// passed as bare seconds, 08:00 as 28800, so FromLocal has to carry them over, and likewise a day
// past the end of the month.
bool DeferredIfInDeadZone(Moment& time, const tables::NotificationsParams& rules) {
    if (!IsInDeadZone(time, rules)) return false;
    const Date date = LocalDate(time);
    const auto finish = rules.GetTimeOutFinish();
    time = FromLocal(
        {date.year, date.month, date.day + (TimeOfDay(date) > finish), 0, 0, static_cast<int>(finish.count())});
    return true;
}

bool IsFixed(const LocalNotification& notification) { return notification.Params->Priority == 1; }
}  // namespace

void LogPush(const char* what, const LocalNotification& one) {
    Log(LogLevel::Info, Format("{0} push: {1}, type LocalNotifications.{2}, priority {3}", what,
                               FormatDate(LocalDate(one.FireDateTime), "dd.MM.yy HH:mm"), one.Params->NotificationClass,
                               one.Params->Priority));
}

bool IsInDeadZone(Moment time, const tables::NotificationsParams& rules) {
    return rules.TimeInDeadZone(TimeOfDay(LocalDate(time)));
}

std::vector<LocalNotification> PlanNotifications(std::vector<LocalNotification> valid,
                                                 const tables::NotificationsParams& rules, Moment now) {
    // The fixed ones stand first from here on, and among those that are due the first is the one to take.
    std::ranges::stable_sort(valid, {}, [](const LocalNotification& one) {
        return std::tuple(!IsFixed(one), one.Params->Priority, one.FireDateTime);
    });
    std::vector<LocalNotification> plan(valid.begin(), std::ranges::find_if_not(valid, IsFixed));
    const Moment gap = rules.GetTimeBetween().count() * 1000;
    Moment cursor = now + gap;
    const auto isDue = [&cursor](const LocalNotification& one) { return one.FireDateTime <= cursor; };

    for (int cycle = 0; !valid.empty() && !IsFixed(valid.back()); ++cycle) {
        if (cycle == MOST_CYCLES) {
            Log(LogLevel::Error,
                "ScheduleLocalNotifications too many cycles " + FormatDate(LocalDate(cursor), "dd.MM.yy HH:mm"));
            for (const LocalNotification& one : valid)
                if (!IsFixed(one)) LogPush("Can't plan", one);
            break;
        }
        // A fixed one is in the plan already and here only pushes the cursor. With a gap of 30
        // minutes, one at 12:00 moves a cursor of 12:10 to 12:30 but leaves a cursor of 12:40
        // alone.
        if (IsFixed(valid.front()) && isDue(valid.front())) {
            cursor = std::max(cursor, valid.front().FireDateTime + gap);
            valid.erase(valid.begin());
            continue;
        }
        // The pass starts anew because a fixed one may have come due at the later cursor.
        if (DeferredIfInDeadZone(cursor, rules)) continue;
        const auto due = std::ranges::find_if(valid, isDue);
        // With nothing due, the earliest time left lies after the cursor, so this jump moves it
        // forward.
        if (due == valid.end()) {
            cursor = std::ranges::min(valid, {}, &LocalNotification::FireDateTime).FireDateTime;
            continue;
        }
        // The slot counts here, not the wished time. A dropped one leaves the cursor where it is,
        // free for the next.
        if (due->DeathDateTime && *due->DeathDateTime <= cursor) {
            Log(LogLevel::Info,
                "Delete push LocalNotifications." + due->Params->NotificationClass + " coz TTL exceeded");
        } else {
            plan.emplace_back(*due).FireDateTime = cursor;
            cursor += gap;
        }
        valid.erase(due);
    }
    std::ranges::stable_sort(plan, {}, &LocalNotification::FireDateTime);
    return plan;
}

}  // namespace client
