/*
 * Plays a club's buildings through on a client and a local server together and checks that both
 * come to the same levels, stores and prices. Requests go out through the BuildingsManager or
 * straight to the server with Ask, and Settle or Advance comes before the outcome is checked. Time
 * is moved by hand, so production and construction can be reckoned to the second. Events are
 * gathered for the shop alone, and the list is emptied between steps to show what a single step
 * raised.
 */
#include "app/EventManager.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "platform/storage/Preferences.h"
#include "rig/LocalGame.h"
#include "tables/Parameters.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace client {
namespace {

// Client and server with the game's own base, but for the shop, which fills within seconds.
class BuildingsTest : public testing::Test, public Target {
protected:
    static constexpr int STADIUM = 1, TRAINING = 2, SHOP = 3, PRO = 4;
    // Growth is per hour, so 3600 gives the shop one unit a second and its first part fills 100 in
    // 100 seconds. The second part adds two units a second and room for 900.
    static constexpr const char* COMPLEXES = R"({"ShowBubbleTresholds": 50,
        "Costs": [{"Level": 1, "Price": 200, "ConstructionTime": 10}, {"Level": 2, "Price": 700, "ConstructionTime": 300}],
        "ComplexesUpgrades": [
          {"BuildingId": 2, "Resource": "Xp", "UpgradesList": [{"Id": 1, "Growth": [4], "Capacity": [10]}, {"Id": 2}, {"Id": 3}]},
          {"BuildingId": 3, "Resource": "Money", "UpgradesList": [{"Id": 1, "Growth": [3600], "Capacity": [100]},
            {"Id": 2, "Growth": [7200], "Capacity": [900]}, {"Id": 3}]},
          {"BuildingId": 4, "Resource": "ProPoints", "UpgradesList": [{"Id": 1, "Growth": [60], "Capacity": [60]}, {"Id": 2}, {"Id": 3}]},
          {"BuildingId": 5, "Resource": "Medkit", "UpgradesList": [{"Id": 1, "Growth": [60], "Capacity": [8]}, {"Id": 2}]}]})";

    static BuildingsManager& Base() { return Game::State().BuildingsManager(); }
    // Meant for ids that have a complex, 2 to 5 in the table, as the pointer is dereferenced at
    // once.
    static Complex& ComplexOf(int id) { return *Base().GetComplexByID(id); }
    static int64_t Has(vamra::ResourceType type) { return Game::State().GetResourceCount(type); }

    // Starts the construction without waiting for its end; the test has to advance the time
    // itself.
    void Build(int id) {
        Base().RequestBuildingUpgrade(*Base().GetBuildingByID(id));
        game.Settle();
    }
    void BuildNextPart(int id) {
        Base().RequestComplexPartBuild(*ComplexOf(id).GetNextComplexPart());
        game.Settle();
    }
    void Listen(std::initializer_list<InGameEvent> which) {
        EventManager::AddEventListener(which, this, &BuildingsTest::OnEvent);
    }
    // Events listened to must carry a Complex*. Those of other complexes are dropped, since they
    // would mix with the shop's.
    void OnEvent(const CallEventArgs& event) {
        if (event.Get<Complex*>()->Id() == SHOP) events.push_back(event.Event);
    }

    LocalGame game{{.tables = {{"complexUpgrades", COMPLEXES}}}};
    std::vector<InGameEvent> events;
};

TEST_F(BuildingsTest, TheBubbleComesOnceAtItsThresholdAndGoesWithTheCollection) {
    constexpr auto BUBBLE = InGameEvent::ComplexShowBubbleStateChanged,
                   COUNT = InGameEvent::ComplexResourceCountChanged;
    game.Ask(ServerCmd::GetTypeBuildingResources, protocol::Number(vamra::MONEY));  // What a new club begins with.
    Listen({BUBBLE, COUNT});
    // The threshold is 50 percent of 100. After 49 seconds it isn't reached, and below it not even
    // the count raises an event; after 51 the bubble comes, with the first count.
    game.Advance(49);
    EXPECT_THAT(std::exchange(events, {}), IsEmpty());
    game.Advance(2);
    game.Advance(2);
    EXPECT_THAT(std::exchange(events, {}), ElementsAre(BUBBLE, COUNT, COUNT));
    // The store fills up during this step, which raises one last count; the two seconds after it
    // raise nothing.
    game.Advance(500);
    game.Advance(2);
    EXPECT_THAT(std::exchange(events, {}), ElementsAre(COUNT));
    EXPECT_TRUE(ComplexOf(SHOP).IsFull());

    const int64_t money = Has(vamra::MONEY);
    Base().RequestCollectBuildingResource(vamra::MONEY);
    game.Settle();
    EXPECT_EQ(Has(vamra::MONEY), money + 100);
    EXPECT_THAT(events, ElementsAre(BUBBLE));
    EXPECT_FALSE(ComplexOf(SHOP).ShowBubble());

    ComplexOf(TRAINING).SetAvailableResource(7.9f);
    // The fraction is dropped: (10 - 7) / 4 gives 0.75 hours, where 7.9 would give 0.525.
    EXPECT_EQ(ComplexOf(TRAINING).TimeUntilFull(), 0.75f);
    EXPECT_EQ(ComplexOf(PRO).AvailableResource(), 0) << "its part stands, the complex doesn't";
}

TEST_F(BuildingsTest, APartProducesFromItsEndOnWhetherThePlayerIsThereOrNot) {
    for (const bool away : {false, true}) {
        // Takes away the part built in the first round, so that both rounds start alike. Asking
        // for the money then empties the store, and the restart comes after both, so the client
        // begins from that state.
        game.Change([](server::Request& request) {
            for (vamra::Building& building : *request.details.mutable_buildings())
                if (building.id() == SHOP && building.upgrades_size() > 1) building.mutable_upgrades()->RemoveLast();
        });
        game.Ask(ServerCmd::GetTypeBuildingResources, protocol::Number(vamra::MONEY));
        game.Restart();
        BuildNextPart(SHOP);
        EXPECT_EQ(Base().GetBuildingInProgress(), SHOP);
        if (away) game.LogOut();
        game.Advance(60);
        if (away) game.LogIn();
        EXPECT_EQ(Base().BuildingSlots(), 2);
        EXPECT_EQ(ComplexOf(SHOP).TotalCapacity(), 1000);
        // The old part goes on producing during the 10 seconds of work, which brings 10; the other
        // 50 seconds bring three units each, 160 in all.
        EXPECT_EQ(ComplexOf(SHOP).AvailableResourceInt(), 10 + 50 * 3) << away;
    }
    // The server keeps its own reckoning and must pay out the same amount as the client showed.
    EXPECT_EQ(
        game.Ask<vamra::ResourceUpdate>(ServerCmd::GetTypeBuildingResources, protocol::Number(vamra::MONEY))->delta(),
        160);
}

TEST_F(BuildingsTest, TheServerRefusesExactlyWhatTheChecksForetell) {
    const auto expectAgreement = [&] {
        for (int id = 1; id <= 7; ++id) {
            const Building& building = *Base().GetBuildingByID(id);
            if (building.BuildFinishTime() != 0) continue;
            // Checked before the request, because a granted request changes the money and slots
            // that the check looks at.
            const ShopProblems problems = Game::State().CheckUpgradeBuilding(building);
            const bool begun = game.Ask(ServerCmd::BuildBuilding, protocol::Int64(id)) != nullptr;
            EXPECT_EQ(begun, problems == ShopProblems::None) << building.ToString();
            game.Advance(1);  // A level may take no time.

            // Looked up after the building's turn, as a new level can bring another next part.
            const ComplexPart* part = Base().GetComplexByID(id) ? ComplexOf(id).GetNextComplexPart() : nullptr;
            if (!part) continue;
            const bool possible = Game::State().CheckUpgradeComplexPart(*part) == ShopProblems::None;
            vamra::ComplexUpgradeRequest asked;
            asked.set_building_id(id);
            asked.set_id(part->Id());
            game.Ask(ServerCmd::BuildComplex, asked);
            // The reply isn't read here; time left on the part shows that the work has begun.
            EXPECT_EQ(part->BuildTimeLeft() > 0, possible) << building.ToString();
        }
    };
    EXPECT_EQ(Game::State().CheckUpgradeBuilding(ComplexOf(SHOP)), ShopProblems::NotEnoughBuildingUpgrade);
    EXPECT_EQ(Base().GetRequiredBuilding(ComplexOf(SHOP).GetNextLevelUpgrade())->Id(), STADIUM);
    expectAgreement();
    EXPECT_EQ(Base().BuildingSlots(), 0);
    EXPECT_EQ(Game::State().CheckUpgradeComplexPart(*ComplexOf(SHOP).GetNextComplexPart()),
              ShopProblems::NotEnoughBuildingSlots);
    for (int round = 0; round < 25; ++round) {
        game.Advance(2 * LocalGame::DAY);
        // The gift grows from 0 to 57600, so that money is short in some rounds and plentiful in
        // others.
        game.Give(vamra::MONEY, round * round * 100);
        expectAgreement();
    }
    // Without this, a run in which both sides refused everything would pass as agreement.
    EXPECT_GT(Base().GetBuildingByID(Building::BASE_ID)->Level(), 0);
    // Cut to 32 bits this id would be 1, the stadium's, so the server has to compare the full
    // number.
    EXPECT_FALSE(game.Ask(ServerCmd::BuildBuilding, protocol::Int64((int64_t{1} << 32) + STADIUM)));
}

TEST_F(BuildingsTest, BoostersFinishAConstructionForNoMoreThanWasShownAndOnlyOnce) {
    Build(STADIUM);
    Game::Preferences().SetInt("BUILDING_PANEL_1", 1);
    EXPECT_FALSE(Base().BuildFinishMark());
    game.Advance(30);
    const Building& stadium = *Base().GetBuildingByID(STADIUM);
    EXPECT_EQ(stadium.BuildTimeLeft(), 571);
    // The price expected is that of 570 seconds, one second less than the client shows.
    const int64_t left = Has(vamra::BOOSTERS) - GameState::GetBoostCost(570);
    // The second request finds the construction finished and must change neither the level nor the
    // boosters.
    for (int i = 0; i < 2; ++i) {
        Base().RequestBuildingUpgradeBoost(stadium);
        game.Settle();
        EXPECT_EQ(stadium.Level(), 2);
        EXPECT_EQ(Has(vamra::BOOSTERS), left);
    }
    EXPECT_TRUE(Base().BuildFinishMark());
    BuildNextPart(SHOP);
    // A part under construction is still the next part, so the same call finds it. Its 10 seconds
    // cost one booster.
    Base().RequestComplexPartBoost(*ComplexOf(SHOP).GetNextComplexPart());
    game.Settle();
    EXPECT_EQ(ComplexOf(SHOP).GetBuiltUpgradesOnCurrentLevel(), 2);
    EXPECT_EQ(Has(vamra::BOOSTERS), left - 1);
    EXPECT_EQ(stadium.Prefab(), "building_1_2_stadium");
}

TEST_F(BuildingsTest, BonusesFollowTheLevel) {
    const Building& base = *Base().GetBuildingByBonus(vamra::MAX_RARITY);
    EXPECT_EQ(base.GetUpgradeForNextBonus(vamra::MAX_RARITY)->Level, 3);
    // The second argument moves the search on: 1 leads past level 3 to level 5, and with 4 nothing
    // is left, which null tells.
    EXPECT_EQ(base.GetUpgradeForNextBonus(vamra::MAX_RARITY, 1)->Level, 5);
    EXPECT_EQ(base.GetUpgradeForNextBonus(vamra::MAX_RARITY, 4), nullptr);
    EXPECT_EQ(Base().GetBuildingCurrentBonusValue(vamra::MAX_TALENT), 0);
    Build(Building::BASE_ID);
    game.Advance(10);
    EXPECT_EQ(Base().GetBuildingCurrentBonusValue(vamra::MAX_TALENT), 3);
}

// The kits stop at 6 without the centre and at 8, its capacity, with it. They come at a slower
// pace than its growth: 40 minutes bring one, while 60 an hour would give 8 in eight minutes. The
// centre keeps no store to collect.
TEST_F(BuildingsTest, TheMedicalCentreRefillsTheClubsKitsUpToWhatItHolds) {
    game.Advance(LocalGame::DAY);
    EXPECT_EQ(Has(vamra::MEDKIT), 6);
    Build(Building::MED_CENTRE_ID);
    game.Advance(40 * LocalGame::MINUTE);
    EXPECT_EQ(Has(vamra::MEDKIT), 7);
    game.Advance(LocalGame::DAY);
    EXPECT_EQ(Has(vamra::MEDKIT), 8);
    EXPECT_EQ(ComplexOf(Building::MED_CENTRE_ID).AvailableResource(), 0);
}

TEST_F(BuildingsTest, UnknownIdsAreLoggedAndASecondProfileDoublesNothing) {
    const auto change = std::make_shared<vamra::ComplexUpgradeLevelChange>();
    change->set_building_id(STADIUM);
    change->set_id(1);
    // Raised on the client directly, without a request to the server. The table has no complex for
    // the stadium, so the event is logged and the number of free slots stays at 2.
    Game::ServerEventSystem().Raise(ServerCmd::ComplexLevelChangeEvent, change);
    EXPECT_THAT(game.problems, Contains("[Error] OnComplexPartUpgrade error - unknown complexUpgrade id 1"));
    EXPECT_EQ(Base().BuildingSlots(), 2);

    // The client has a profile already, so this one must not append its buildings to those it
    // holds.
    game.Ask(ServerCmd::GetProfile);
    EXPECT_EQ(Base().Buildings().size(), Game::Parameters().BuildingsParameters.Buildings.size());
}

}  // namespace
}  // namespace client
