/*
 * Checks in what order the reward windows appear, by closing one after another until none is left
 * and telling what each was opened with. All windows are made from the same bare object, so only
 * the name asked for and the arguments tell them apart. A test queues rewards from a record in
 * text format and then calls Series, which empties the queue and turns the log in _windows into
 * short strings.
 */
#include "ui/rewards/RewardQueue.h"

#include "platform/scene/Template.h"
#include "rig/LocalGame.h"
#include "tables/Names.h"
#include "tests/app/TestWindows.h"
#include "ui/cards/FootballerAnimBtn.h"
#include "ui/windows/WindowsQueue.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

namespace client {
namespace {

// A text that cannot be parsed fails the test but does not end it, so the caller goes on with
// whatever record is left.
template <class Record>
Record RecordFrom(const std::string& text) {
    Record record;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &record));
    return record;
}

// Every window is a bare popup here, which is closed as soon as it is noted.
class RewardQueue : public testing::Test {
protected:
    RewardQueue() {
        // The return type is spelled out because a lambda would otherwise return a copy of the
        // object instead of a reference into _bare.
        Game::WindowsManager().SetSource([this](const std::string&) -> const Object& { return _bare.Get("popup"); });
    }

    // Closing a window may bring up the next one, so the loop asks for the current window anew
    // each time. Entry i of the names belongs to entry i of the arguments: an update of 40
    // BOOSTERS becomes "40 Boosters", a footballer's button "ok" or "continue", and anything else
    // the window's name.
    std::vector<std::string> Series() {
        while (const auto window = Game::WindowsQueue().CurrentWindow) window->Close(true);
        std::vector<std::string> series;
        for (size_t i = 0; i < _windows.asked.size(); ++i) {
            const WindowArgs& args = _windows.arguments[i];
            if (const auto* update = args.Find<vamra::ResourceUpdate>(0))
                series.push_back(Format("{0} {1}", update->delta(), tables::NameOf(update->type())));
            else if (const auto* button = args.Find<FootballerAnimBtn>(1))
                series.push_back(*button == FootballerAnimBtn::OkButton ? "ok" : "continue");
            else
                series.push_back(ToText(_windows.asked[i]));
        }
        return series;
    }

private:
    // Declared first and therefore destroyed last, because the window source hands out references
    // into it.
    Templates _bare{[](const std::string&) { return "<object><BasePopupWindow/></object>"; }};
    LocalGame _game;
    TestWindows _windows;
};

// The resources are given as ticket, contract, boosters and come out the other way round. Money,
// which equals the 100 paid for the shirt, Elo and the negative XP get no window. Of the two
// footballers only the last has "ok".
TEST_F(RewardQueue, APackShowsResourcesInTheirOrderThenKitsThenFootballers) {
    ShowShopPackRewardsQueue(RecordFrom<vamra::ShopPack>(R"(
        resource_updates {
            resource_updates {type: TICKET delta: 1} resource_updates {type: RARE_CONTRACT delta: 2}
            resource_updates {type: BOOSTERS delta: 40} resource_updates {type: MONEY delta: 100}
            resource_updates {type: ELO delta: 9} resource_updates {type: XP delta: -5}
        }
        tshirt_compensations {type: 101 resources {resource_updates {type: MONEY delta: 100}}}
        kickers {id: 1} kickers {id: 2})"));
    EXPECT_THAT(Series(), testing::ElementsAre("PackOpenAnimationWindow", "40 Boosters", "2 RareContract", "1 Ticket",
                                               "UniformPackRewardWindow", "continue", "ok"));
}

// The 30 XP of the step are the 10 and 20 of its packs, so they are not shown again as a sum.
TEST_F(RewardQueue, AStepMadeOnlyOfPacksHasNoListAndNoLastFootballer) {
    ShowRewardsCollectionQueue(RecordFrom<vamra::ScoreStepRewards>(R"(
        resources {resource_updates {type: XP delta: 30}}
        packs {resource_updates {resource_updates {type: XP delta: 10}} kickers {id: 1}}
        packs {resource_updates {resource_updates {type: XP delta: 20}} kickers {id: 2}})"));
    EXPECT_THAT(Series(), testing::ElementsAre("PackOpenAnimationWindow", "10 Xp", "continue",
                                               "PackOpenAnimationWindow", "20 Xp", "continue"));
}

TEST_F(RewardQueue, AStackedPopupComesBackOnlyAfterTheWholeSeries) {
    Game::WindowsManager().OpenWindow(PrefabNames::SettingsWindow);
    ShowResourceRewardsQueue(RecordFrom<vamra::ResourceUpdateList>(
        "resource_updates {type: MONEY delta: 1} resource_updates {type: XP delta: 2}"));
    EXPECT_THAT(Series(), testing::ElementsAre("SettingsWindow", "1 Money", "2 Xp", "SettingsWindow"));
}

TEST_F(RewardQueue, AQueuedWindowThatWasDisplacedComesBack) {
    ShowResourceRewardsQueue(RecordFrom<vamra::ResourceUpdateList>("resource_updates {type: MONEY delta: 1}"));
    // The reward is already on show when the settings push it aside, so it is logged a second time
    // once they close.
    Game::WindowsManager().OpenWindow(PrefabNames::SettingsWindow)->Close(true);
    EXPECT_THAT(Series(), testing::ElementsAre("1 Money", "SettingsWindow", "1 Money"));
}

}  // namespace
}  // namespace client
