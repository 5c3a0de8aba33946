/*
 * Runs a settings object against the preferences of a test game. Values are written through one
 * object and read back through a second one built on the same preferences, so nothing passes
 * between them in memory. Malformed lists and the 3D view, which also depends on game tables, are
 * covered as well.
 */
#include "model/Settings.h"

#include "model/QualityManager.h"
#include "tests/app/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Pair;

namespace client {

TEST(Settings, AreThereAfterARestart) {
    TestGame test;
    Settings& settings = Game::Settings();
    EXPECT_TRUE(settings.SoundOn() && settings.GoogleAuthNeeded() && !settings.ShownReferrals());
    EXPECT_EQ(settings.ShownBadgeQuestID(), -1);

    settings.SetSoundOn(false);
    settings.SetDailyQuestsUpdateTime(1'700'000'000'000);
    // The sets are edited through a reference, so each needs its own Save call; the plain setters
    // above need none.
    settings.ShownQuests() = {12, 7, 30};
    settings.SaveShownQuests();
    settings.ShownCups() = {{3, 2}, {5, 1}};
    settings.SaveShownCups();

    Settings again(test.preferences);
    EXPECT_FALSE(again.SoundOn());
    EXPECT_EQ(again.DailyQuestsUpdateTime(), 1'700'000'000'000);
    // Stored as 12, 7, 30 and read back in ascending order.
    EXPECT_THAT(again.ShownQuests(), ElementsAre(7, 12, 30));
    EXPECT_THAT(again.ShownCups(), ElementsAre(Pair(3, 2), Pair(5, 1)));

    again.Reset();
    EXPECT_TRUE(again.SoundOn());
    EXPECT_THAT(again.ShownQuests(), ElementsAre());
}

TEST(Settings, SurviveBrokenText) {
    TestGame test;
    test.preferences.SetText("ShownQuests", "4,,x,5");
    // Only whole entries count: "3" lacks its second number and "|" lacks both, so 1|2 and 4|5
    // remain.
    test.preferences.SetText("ShownCups", "1|2,3,|,4|5");
    Settings settings(test.preferences);
    EXPECT_THAT(settings.ShownQuests(), ElementsAre(4, 5));
    EXPECT_THAT(settings.ShownCups(), ElementsAre(Pair(1, 2), Pair(4, 5)));
}

TEST(Settings, ShowMatchesIn3DWhereTheGameOffersIt) {
    TestGame test;
    const std::string presets = R"({"Quality": {"high": {"Show3DMatch": true}}})";
    test.SetTables({{"globalParameters", R"({"Enable3DMatch": true})"}, {"quality_presets", presets}});
    Settings& settings = Game::Settings();
    EXPECT_FALSE(settings.MatchView3D());
    Game::QualityManager().ApplyPreset("high");
    EXPECT_TRUE(settings.MatchView3D());
    settings.SetMatchView3D(false);
    EXPECT_FALSE(settings.MatchView3D());
    settings.SetMatchView3D(true);
    EXPECT_TRUE(settings.MatchView3D());
    // The player's last choice is still true here, but the table's switch overrules it.
    test.SetTables({{"globalParameters", R"({"Enable3DMatch": false})"}, {"quality_presets", presets}});
    EXPECT_FALSE(settings.MatchView3D());
}

}  // namespace client
