#include "app/connection/ServerEventSystem.h"

#include "protocol/Values.h"
#include "protocol/socket/SocketObject.h"
#include "tests/app/TestGame.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace client {
namespace {

class ServerEventSystemTest : public testing::Test {
protected:
    struct Listener : Target {
        explicit Listener(std::function<void()> act = {}) : act(std::move(act)) {}
        void On() {
            if (act) act();
        }
        void OnError(const SFSProtocolResponse& response) { code = response.Code; }
        std::function<void()> act;
        int code = 0;
    };
    ServerEventSystemTest() {
        server.SetSender([this](ServerCmd, const protocol::Record& data) {
            sent.push_back(data.ShortDebugString());
            return isConnected;
        });
    }

    TestGame test;
    ServerEventSystem& server = Game::ServerEventSystem();
    std::vector<std::string> sent, told;
    bool isConnected = true;
};

TEST_F(ServerEventSystemTest, CallsListenersByPriority) {
    Listener late([&] { told.push_back("late"); }), gone([&] { told.push_back("gone"); });
    Listener first([&] {
        told.push_back("first");
        server.Remove(ServerCmd::Training, &gone, &Listener::On);
        server.Add(ServerCmd::Training, &late, &Listener::On);
    });
    Listener window([&] { told.push_back("window"); }), view([&] { told.push_back("view"); });
    server.Add(ServerCmd::Training, &window, &Listener::On);
    server.Add(ServerCmd::Training, &gone, &Listener::On);
    server.Add(ServerCmd::Training, &view, &Listener::On, ServerEventPriority::Low);
    server.Add(ServerCmd::Training, &first, &Listener::On, ServerEventPriority::High);
    server.Raise(ServerCmd::Training, nullptr);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("first", "view", "window"));
    server.Raise(ServerCmd::Training, nullptr);
    EXPECT_THAT(told, ElementsAre("first", "view", "window", "late"));
    EXPECT_THAT(test.log.back(), HasSubstr("[Training] callbacks already contain"));
}

TEST_F(ServerEventSystemTest, SendsOneRequestOfAKindAtATime) {
    EXPECT_TRUE(server.Request(ServerCmd::McBoost, protocol::Int32(1)));
    EXPECT_FALSE(server.Request(ServerCmd::McBoost, protocol::Int32(2)));
    server.Raise(ServerCmd::McBoost, nullptr);
    EXPECT_TRUE(server.Request(ServerCmd::McBoost, protocol::Int32(3)));
    server.RaiseError(ServerCmd::McBoost, {});
    isConnected = false;
    EXPECT_FALSE(server.Request(ServerCmd::McBoost, protocol::Int32(4)));
    isConnected = true;
    EXPECT_TRUE(server.Request(ServerCmd::McBoost, protocol::Int32(5)));
    EXPECT_THAT(sent, ElementsAre("value: 1", "value: 3", "value: 4", "value: 5"));
}

TEST_F(ServerEventSystemTest, LosesNothingThatTheClientHasChanged) {
    for (int i = 1; i <= 3; ++i) EXPECT_TRUE(server.Request(ServerCmd::ReadNotification, protocol::Int64(i)));
    EXPECT_THAT(sent, ElementsAre("value: 1"));
    for (int i = 1; i <= 3; ++i) server.Raise(ServerCmd::ReadNotification, nullptr);
    EXPECT_THAT(sent, ElementsAre("value: 1", "value: 2", "value: 3"));
}

TEST_F(ServerEventSystemTest, KnowsWhatAPressMustWaitFor) {
    const auto waits = [this](std::optional<ServerCmd> queued = {}) { return server.IsTooEarly(queued); };
    server.Request(ServerCmd::GetManagerProfile);
    EXPECT_FALSE(waits());
    server.Request(ServerCmd::SellKicker);
    EXPECT_TRUE(server.IsClubChanging() && waits() && waits(ServerCmd::Training));
    server.Raise(ServerCmd::SellKicker, nullptr);

    server.Request(ServerCmd::Training, protocol::Int32(1));
    EXPECT_FALSE(server.IsClubChanging() || waits(ServerCmd::Training)) << "several can be trained in a row";
    EXPECT_TRUE(waits());
    server.Raise(ServerCmd::Training, nullptr);

    server.Request(ServerCmd::UpdateTeamFormation);
    EXPECT_FALSE(waits());
    server.Request(ServerCmd::UpdateTeamFormation);
    EXPECT_TRUE(waits()) << "a sale would overtake the lineup with that footballer";
}

TEST_F(ServerEventSystemTest, GoesOnWhenTheClockWasFaster) {
    Listener clock([&] { told.push_back("too late"); });
    server.OnTooLate.Add(&clock, &Listener::On);
    server.Request(ServerCmd::PurchaseTransfer, protocol::Int32(1));
    protocol::SocketObject refusal;
    refusal.Set("c", int32_t{vamra::UNKNOWN_KICKER});
    server.Receive("purchase_transfer", refusal);
    EXPECT_THAT(told, ElementsAre("too late"));
    EXPECT_FALSE(server.IsLocked(ServerCmd::PurchaseTransfer));
}

TEST_F(ServerEventSystemTest, TellsErrorsOnlyToThoseWhoAsked) {
    Listener listener([&] { told.push_back("ok"); });
    EXPECT_FALSE(server.HasErrorListeners(ServerCmd::StartMatch));
    server.Add(ServerCmd::StartMatch, &listener, &Listener::On, ServerEventPriority::Default, &Listener::OnError);
    EXPECT_TRUE(server.HasErrorListeners(ServerCmd::StartMatch));
    server.RaiseError(ServerCmd::StartMatch, {vamra::PVP_DISABLED, "later"});
    EXPECT_EQ(listener.code, vamra::PVP_DISABLED);
    EXPECT_THAT(told, ElementsAre());
    server.Remove(&listener);
    EXPECT_FALSE(server.HasErrorListeners(ServerCmd::StartMatch));
}

}  // namespace
}  // namespace client
