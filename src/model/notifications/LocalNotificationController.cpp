#include "model/notifications/LocalNotificationController.h"

#include "app/Game.h"
#include "model/Settings.h"
#include "platform/reminders/Reminders.h"
#include "platform/scene/Application.h"
#include "tables/Parameters.h"
#include "ui/text/Localization.h"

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
        if (const int64_t life = row.GetTimeToLive().count()) one->DeathDateTime = one->FireDateTime + life * 1000;
        if (one->FireDateTime > now) valid.push_back(*one);
    }
    return valid;
}

void LogPush(const char* what, const LocalNotification& one) {
    Log(LogLevel::Info, Format("{0} push: {1}, type LocalNotifications.{2}, priority {3}", what,
                               FormatDate(LocalDate(one.FireDateTime), "dd.MM.yy HH:mm"), one.Params->NotificationClass,
                               one.Params->Priority));
}

// For whoever tunes the table: what the plan could not keep apart.
void CheckPlan(const std::vector<LocalNotification>& plan, const tables::NotificationsParams& table) {
    for (const LocalNotification& one : plan)
        if (one.Params->Priority != 1 && IsInDeadZone(one.FireDateTime, table))
            Log(LogLevel::Error,
                Format("{0} in dead zone with priority {1}", one.Params->NotificationClass, one.Params->Priority));
    for (size_t at = 1; at < plan.size(); ++at) {
        const LocalNotification &first = plan[at - 1], &second = plan[at];
        if (second.FireDateTime - first.FireDateTime < table.GetTimeBetween().count() * 1000 &&
            (first.Params->Priority != 1 || second.Params->Priority != 1))
            Log(LogLevel::Error, first.Params->NotificationClass + " and  " + second.Params->NotificationClass +
                                     " time between not valid");
    }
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
    for (const LocalNotification& one : plan) {
        LogPush("Schedule", one);
        GetWorld().Shared<Reminders>().Schedule({one.FireDateTime, Localization::Get(one.Params->AliasTitle).String,
                                                 Localization::Get(one.Params->AliasDescr).String});
    }
    if (table.Debug) CheckPlan(plan, table);
}

}  // namespace client
