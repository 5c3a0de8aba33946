#include "model/notifications/LocalNotificationController.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/Settings.h"
#include "platform/reminders/Reminders.h"
#include "platform/scene/Application.h"
#include "tables/Parameters.h"

namespace client {

namespace {
const Registered<LocalNotificationController> registeredLocalNotificationController("LocalNotificationController");

std::vector<LocalNotification> ValidNotifications(const tables::NotificationsParams& table, Moment now) {
    std::vector<LocalNotification> valid;
    for (const tables::NotificationParams& row : table.Notifications) {
        if (row.NotificationClass == table.DebugClassName && !table.Debug) continue;
        const NotificationRule rule = FindNotificationRule(row.NotificationClass);
        if (!rule)
            Log(LogLevel::Warning,
                Format("Can't find class notification {0} ! Ignore this notification", row.NotificationClass));
        std::optional<LocalNotification> one = rule ? rule(now) : std::nullopt;
        if (!one) continue;
        one->Params = &row;
        one->FireDateTime += row.GetTimeOffset().count() * 1000;
        if (const int64_t life = row.GetTimeToLive().count())
            one->DeathDateTime = std::min(one->DeathDateTime.value_or(INT64_MAX), one->FireDateTime + life * 1000);
        if (one->FireDateTime > now) valid.push_back(*one);
    }
    return valid;
}

// For whoever tunes the table: what the plan could not keep out of the night, or apart.
void DebugDeadZone(const LocalNotification& one, const tables::NotificationsParams& table) {
    if (one.Params->Priority == 1 || !IsInDeadZone(one.FireDateTime, table)) return;
    Log(LogLevel::Error,
        Format("{0} in dead zone with priority {1}", one.Params->NotificationClass, one.Params->Priority));
}

void DebugBetween(const LocalNotification& first, const LocalNotification& second,
                  const tables::NotificationsParams& table) {
    const bool areFixed = first.Params->Priority == 1 && second.Params->Priority == 1;
    if (areFixed || second.FireDateTime - first.FireDateTime >= table.GetTimeBetween().count() * 1000) return;
    Log(LogLevel::Error, Format("{0} and  {1} time between not valid", first.Params->NotificationClass,
                                second.Params->NotificationClass));
}

}  // namespace

void LocalNotificationController::Awake() {
    Game::LocalNotifications = this;
    Application& application = GetWorld().Shared<Application>();
    application.OnBackground.Add(this, &LocalNotificationController::OnBackground);
    application.OnQuit.Add(this, &LocalNotificationController::ScheduleLocalNotifications);
}

void LocalNotificationController::RegisterLocalNotification() {
    if (!std::exchange(_registered, true)) ClearAllNotifications();
}

void LocalNotificationController::ClearAll() {
    ClearAllNotifications();
    _registered = false;
}

void LocalNotificationController::OnBackground(bool isInBackground) {
    isInBackground ? ScheduleLocalNotifications() : ClearAllNotifications();
}

void LocalNotificationController::ClearAllNotifications() {
    _scheduled = false;
    GetWorld().Shared<Reminders>().CancelAll();
}

void LocalNotificationController::ScheduleLocalNotifications() {
    if (!_registered || !Game::Settings().NotificationsOn() || std::exchange(_scheduled, true)) return;
    const tables::NotificationsParams& table = Game::Parameters().NotificationsParams;
    const Moment now = Now();
    const std::vector<LocalNotification> valid = ValidNotifications(table, now);
    for (const LocalNotification& one : valid)
        if (table.Debug) LogPush("Planned", one);
    const std::vector<LocalNotification> plan = PlanNotifications(valid, table, now);
    for (const LocalNotification& one : plan) ScheduleLocalNotification(one);
    for (size_t at = 0; table.Debug && at < plan.size(); ++at) {
        DebugDeadZone(plan[at], table);
        if (at > 0) DebugBetween(plan[at - 1], plan[at], table);
    }
}

void LocalNotificationController::ScheduleLocalNotification(const LocalNotification& one) {
    LogPush("Schedule", one);
    GetWorld().Shared<Reminders>().Schedule({one.FireDateTime, Localization::Get(one.Params->AliasTitle).String,
                                             Localization::Get(one.Params->AliasDescr).String});
}

}  // namespace client
