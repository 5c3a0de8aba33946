#include "app/EventManager.h"
#include "model/GameState.h"
#include "model/VipRanks.h"
#include "tests/app/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace client {
namespace {

class ResourcesTest : public testing::Test, public Target {
protected:
    ResourcesTest() {
        test.SetTables({
            {"managerProgress", R"({"Levels": [{"Experience": 50}, {"Experience": 80}, {"Experience": 100},
                                               {"Experience": 200}, {"Experience": 300}, {"Experience": 0}]})"},
            {"vipranks", R"({"VipRanks": [{"Lvl": 1, "Threshold": 0}, {"Lvl": 2, "Threshold": 100},
                                          {"Lvl": 3, "Threshold": 300}]})"},
        });
        const auto profile = std::make_shared<vamra::Profile>();
        auto& club = *profile->mutable_detailed_profile()->mutable_club_info();
        club.set_manager_level(3);
        club.set_manager_xp(90);
        club.set_vip_points(90);
        club.set_vip_level(1);
        EXPECT_TRUE(Game::InitializeProfile(profile));
        for (const auto& [name, event] : Names(InGameEvent{}))
            EventManager::AddEventListener(event, this, &ResourcesTest::OnEvent);
    }
    void OnEvent(const CallEventArgs& args) { told.push_back(args.Event); }
    void Add(vamra::ResourceType type, int64_t delta) {
        vamra::ResourceUpdate update;
        update.set_type(type);
        update.set_delta(delta);
        Game::State().UpdateResource(update);
    }

    TestGame test;
    std::vector<InGameEvent> told;
};

TEST_F(ResourcesTest, ExperienceRaisesTheManager) {
    Add(vamra::MANAGER_XP, 250);
    EXPECT_EQ(Game::ClubInfo().manager_level(), 5);
    EXPECT_EQ(Game::ClubInfo().manager_xp(), 40);
    EXPECT_THAT(told, ElementsAre(InGameEvent::ManagerLevelChange, InGameEvent::ManagerXpCountChange));

    Add(vamra::MANAGER_XP, 300);  // Up to the last level, where the next experience is lost.
    EXPECT_EQ(Game::ClubInfo().manager_xp(), 40);
    Add(vamra::MANAGER_XP, 300);
    EXPECT_EQ(Game::ClubInfo().manager_level(), 6);
    EXPECT_EQ(Game::ClubInfo().manager_xp(), 0);
}

TEST_F(ResourcesTest, PointsRaiseTheVipLevel) {
    const VipRanks& vip = Game::State().VipRank();
    EXPECT_EQ(vip.Level(), 1);
    Add(vamra::VIP_POINTS, 60);
    EXPECT_EQ(vip.Level(), 2);
    EXPECT_FLOAT_EQ(vip.Progress(), 0.5f);
    EXPECT_THAT(told, ElementsAre(InGameEvent::VipLevelChange, InGameEvent::VipRankChange));
    Add(vamra::VIP_POINTS, 150);
    EXPECT_EQ(vip.Level(), 3);
    EXPECT_FLOAT_EQ(vip.Progress(), 1);
}

}  // namespace
}  // namespace client
