/*
 * Runs the client's game state without a connection: server commands are raised by hand, and a
 * listener writes down what reaches it. One test goes through two log-ins, to see that a finished
 * match is passed on in a fixed order and that the first log-in leaves nothing to the second. The
 * other brings a profile of a new group, which is refused once and then accepted.
 */
#include "app/EventManager.h"
#include "app/GlobalTimer.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "tests/app/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace client {
namespace {

std::shared_ptr<vamra::Profile> ProfileOf(int64_t money) {
    auto profile = std::make_shared<vamra::Profile>();
    profile->mutable_detailed_profile()->mutable_club_info()->set_money(money);
    // In milliseconds: after 2.5 seconds of running, the timer is expected at 1'700'000'002 whole
    // seconds.
    profile->mutable_login_notifications()->set_server_timestamp(1'700'000'000'000);
    return profile;
}

// Hears all that there is to hear.
struct Listener : Target {
    explicit Listener(std::vector<std::string>& told) : told(told) {
        Game::Routiner().AddOnTimerTick(this, &Listener::OnTick);
        EventManager::AddEventListener(InGameEvent::MoneyCountChange, this, &Listener::OnMoney);
        EventManager::AddEventListener(InGameEvent::ContractsCountChange, this, &Listener::OnContracts);
        auto& server = Game::ServerEventSystem();
        server.Add(ServerCmd::FinishPvpMatch, this, &Listener::OnWindow);
        // Added after OnWindow but with high priority, so "manager" before "window" proves that
        // priority counts for more than the order of adding.
        server.Add(ServerCmd::FinishPvpMatch, this, &Listener::OnManager, ServerEventPriority::High);
    }
    void OnTick() { told.push_back("tick"); }
    void OnMoney() { told.push_back("money " + std::to_string(Game::ClubInfo().money())); }
    void OnContracts(const CallEventArgs& args) {
        told.push_back(vamra::ResourceType_Name(args.Get<vamra::ResourceType>()));
    }
    void OnManager(const std::shared_ptr<vamra::MatchFinish>& finish) {
        told.push_back("manager " + std::to_string(finish->tournament_stage()));
    }
    void OnWindow() { told.push_back("window"); }

    std::vector<std::string>& told;
};

}  // namespace

TEST(Game, RunsAndEndsWithoutAWindow) {
    TestGame test;
    test.SetTables({});
    std::vector<std::string> told;
    // Weak, so that the test itself does not keep the old profile alive; it must have expired when
    // the next round begins.
    std::weak_ptr<vamra::Profile> lastProfile;
    for (int login = 1; login <= 2; ++login) {
        EXPECT_FALSE(Game::Inited());
        EXPECT_TRUE(lastProfile.expired());
        const Listener listener(told);
        ASSERT_TRUE(Game::InitializeProfile(ProfileOf(100)));
        lastProfile = Game::Profile();

        const auto finish = std::make_shared<vamra::MatchFinish>();
        finish->set_tournament_stage(3);
        auto& money = *finish->mutable_resource_updates()->add_resource_updates();
        money.set_type(vamra::MONEY);
        money.set_actual_amount(250);
        auto& contract = *finish->mutable_shop_pack_reward()->mutable_resource_updates()->add_resource_updates();
        contract.set_type(vamra::RARE_CONTRACT);
        contract.set_actual_amount(1);

        Game::ServerEventSystem().Raise(ServerCmd::FinishPvpMatch, finish);
        test.Run(2.5);
        EXPECT_EQ(Game::Timer().UnixTimeS(), 1'700'000'002);
        // Resources are booked before any listener of the command is called, and 2.5 seconds hold
        // two ticks. The exchange empties the record, so the check below sees only what comes
        // after OnReinit.
        EXPECT_THAT(std::exchange(told, {}),
                    ElementsAre("RARE_CONTRACT", "money 250", "manager 3", "window", "tick", "tick"));

        Game::OnReinit();
        Game::ServerEventSystem().Raise(ServerCmd::FinishPvpMatch, finish);
        test.Run(2);
        EXPECT_THAT(told, ElementsAre());
    }
}

TEST(Game, StartsAnewForAnotherGroup) {
    TestGame test;
    test.SetTables({});
    const auto profile = ProfileOf(100);
    profile->mutable_detailed_profile()->set_ab_group("b");
    // The first call only saves the group "b" and leaves no profile. The second finds the group
    // already saved and goes through.
    EXPECT_FALSE(Game::InitializeProfile(profile));
    EXPECT_EQ(Game::Profile(), nullptr);
    EXPECT_EQ(Game::Settings().SavedABGroup(), "b");
    EXPECT_TRUE(Game::InitializeProfile(profile));
}

}  // namespace client
