#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/base/BuildingsManager.h"
#include "model/notifications/LocalNotificationController.h"
#include "platform/reminders/Reminders.h"
#include "platform/scene/Application.h"
#include "rig/LocalGame.h"

#include <gmock/gmock.h>

namespace client {
namespace {

TEST(NotificationPlan, KeepsGapsAndTheNightAndDropsWhatComesTooLate) {
    struct Wanted {
        int priority;
        double hour, death = 0;
    };
    struct Plan {
        int now, gapHours;
        std::vector<Wanted> wanted;
        std::string planned;  // Each by its place in `wanted`.
    };
    const Plan plans[] = {
        {10, 1, {{2, 10.2}, {3, 10.3}, {2, 10.7}}, "0@11:00 2@12:00 1@13:00 "},
        {21, 2, {{2, 21.5}}, "0@09:00 "},
        {10, 1, {{1, 11.5}, {2, 10.5}, {2, 10.7}}, "1@11:00 0@11:30 2@12:30 "},
        {21, 2, {{1, 23}, {1, 23}}, "0@23:00 1@23:00 "},
        {10, 1, {{2, 10.5}, {3, 10.5, 12}, {4, 15.25}}, "0@11:00 2@15:15 "},
    };
    const auto at = [](double hour) { return FromLocal({2026, 6, 10, 0, static_cast<int>(hour * 60)}); };
    for (const Plan& plan : plans) {
        tables::NotificationsParams rules;
        rules.TimeOutStart.value = std::chrono::hours(22);
        rules.TimeOutFinish.value = std::chrono::hours(9);
        rules.TimeBetween.value = std::chrono::hours(plan.gapHours);
        rules.Notifications.resize(plan.wanted.size());
        std::vector<LocalNotification> valid;
        for (auto* row = rules.Notifications.data(); const Wanted& one : plan.wanted) {
            row->Priority = one.priority;
            valid.push_back({row++, at(one.hour), one.death > 0 ? std::optional(at(one.death)) : std::nullopt});
        }
        std::string planned;
        for (const LocalNotification& one : PlanNotifications(valid, rules, at(plan.now)))
            planned += Format("{0}@{1} ", one.Params - rules.Notifications.data(),
                              FormatDate(LocalDate(one.FireDateTime), "HH:mm"));
        EXPECT_EQ(planned, plan.planned);
    }
}

TEST(Notifications, ArePlannedOnceWhileThePlayerIsAwayUnlessHeSwitchedThemOff) {
    LocalGame game;
    game.Give(vamra::MONEY, 10'000);
    for (const auto& row : game.Tables().NotificationsParams.Notifications) {
        EXPECT_TRUE(FindNotificationRule(row.NotificationClass)) << row.NotificationClass;
        EXPECT_TRUE(Localization::Contains(row.AliasTitle) && Localization::Contains(row.AliasDescr)) << row.AliasTitle;
    }
    BuildingsManager& base = Game::State().BuildingsManager();
    const Building& building = *base.GetBuildingByID(Building::STADIUM_ID);
    base.RequestBuildingUpgrade(building);
    game.Settle();
    Application& application = Game::World().Shared<Application>();
    const std::vector<Reminder>& plan = Game::World().Shared<Reminders>().Plan();
    Game::LocalNotifications->RegisterLocalNotification();

    application.SetInBackground(true);
    ASSERT_GT(plan.size(), 5u);
    EXPECT_EQ(plan[0].title, Localization::Get("push_building_complete").String);
    EXPECT_NEAR(plan[0].time, building.BuildFinishTime(), 1000);
    EXPECT_EQ(plan.back().title, Localization::Get("push_not_played_in_current_season").String);
    const size_t planned = plan.size();
    application.OnQuit.Raise();
    EXPECT_EQ(plan.size(), planned);

    application.SetInBackground(false);
    Game::Settings().SetNotificationsOn(false);
    application.SetInBackground(true);
    EXPECT_TRUE(plan.empty());
    EXPECT_THAT(game.problems, testing::IsEmpty());
}

TEST(Notifications, OfAMarathonsLastHoursNeverComeAfterItsEnd) {
    for (const auto& [hour, comes] : {std::pair(8, true), std::pair(20, false)}) {
        LocalGame game({.start = FromUtc({2026, 3, 18, hour})});  // It ends at 05:00, in the night.
        game.Change([](server::Request& request) {
            vamra::MarathonData& marathon = *request.details.mutable_marathons_info()->mutable_marathons(0);
            marathon.set_score(160);
            marathon.set_last_claimed_reward_score(160);
            request.info.set_manager_level(10);
        });
        game.Restart();
        Game::LocalNotifications->RegisterLocalNotification();
        Game::World().Shared<Application>().SetInBackground(true);
        const std::string title = Localization::Get("push_marathon_have_four_reward_ending").String;
        EXPECT_EQ(std::ranges::count(Game::World().Shared<Reminders>().Plan(), title, &Reminder::title), comes) << hour;
    }
}

}  // namespace
}  // namespace client
