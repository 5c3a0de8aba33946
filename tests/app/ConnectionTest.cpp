/*
 * Tests how the client bears a server that is silent, wrong or repeats itself. OddServer replaces
 * the source of sockets: what a test says waits in toClient until the client next receives, and
 * what the client sends collects in reader, where Requests finds the commands. Apart from the test
 * of a silent handshake, the connection tests call Greet first, since the client waits for that
 * answer. The last test needs no connection and only reads parameters.
 */
#include "app/EventManager.h"
#include "app/connection/Connect.h"
#include "app/connection/NetworkChecker.h"
#include "app/connection/SFSVamraConnection.h"
#include "model/SFSProfileRoster.h"
#include "platform/net/Socket.h"
#include "platform/scene/Search.h"
#include "protocol/socket/Packet.h"
#include "rig/LocalGame.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

#include <gmock/gmock.h>

using protocol::SocketAction;
using protocol::SocketObject;
using testing::ElementsAre;
using testing::IsEmpty;

// What the local server would never say.
namespace client {
namespace {

class OddServer : public testing::Test, public Target {
public:
    // Keeps no bytes of its own, so a connection opened anew would go on with the same buffers.
    // Receive hands over everything waiting and leaves toClient empty, so nothing arrives twice.
    struct Line : Socket {
        explicit Line(OddServer& server) : server(server) {}
        void Send(std::string bytes) override { server.reader.Append(bytes); }
        News Receive() override { return {std::exchange(server.toClient, {}), {}}; }
        OddServer& server;
    };

    // The source has to be set before Init, which opens the connection and would otherwise reach
    // for another socket.
    OddServer() {
        Game::World().Shared<Sockets>().SetSource(
            [this](const std::string&, uint16_t) { return std::make_unique<Line>(*this); });
        EventManager::AddEventListener({InGameEvent::OnConnectionError, InGameEvent::OnConnectionLost}, this,
                                       &OddServer::OnEvent);
        Game::SFSVamraConnection->Init();
    }
    void Say(SocketAction action, SocketObject parameters) {
        toClient += protocol::WritePacket({action, std::move(parameters)}, {});
        game.Settle();
    }
    void Greet() { Say(SocketAction::Handshake, SocketObject().Set("tk", std::string("token"))); }
    void Tell(std::string command, SocketObject parameters) {
        Say(SocketAction::Extension, SocketObject().Set("c", std::move(command)).Set("p", std::move(parameters)));
    }
    // Drains the reader, so a second call tells only of what was sent in between. Messages that
    // are not extensions, such as the handshake, are dropped.
    std::vector<std::string> Requests() {
        std::vector<std::string> commands;
        while (const auto message = reader.Next())
            if (message->action == SocketAction::Extension) commands.push_back(*message->parameters.Text("c"));
        return commands;
    }
    static std::string Popup() {
        const auto popup = Game::WindowsManager().GetPersistentPopup();
        return popup ? popup->UiText().Alias() : "";
    }
    void OnEvent(const CallEventArgs& event) { events.push_back(event.Event); }
    void Count() { ++heard; }

    LocalGame game{{.logIn = false}};
    protocol::PacketReader reader;
    std::string toClient;
    std::vector<InGameEvent> events;
    int heard = 0;
};

// Eleven frames of one second outlast the client's patience. Without a handshake there was no
// connection yet to lose, hence OnConnectionError and not OnConnectionLost.
TEST_F(OddServer, SilenceAtTheHandshakeIsAFailure) {
    game.Run(11, 1);
    EXPECT_THAT(events, ElementsAre(InGameEvent::OnConnectionError));
}

TEST_F(OddServer, SilenceAtTheLogInLosesTheConnection) {
    Greet();
    Game::SFSVamraConnection->RequestLogin();
    game.Run(11, 1);
    EXPECT_THAT(events, ElementsAre(InGameEvent::OnConnectionLost));
}

TEST_F(OddServer, ALengthThatLiesLosesTheConnection) {
    Greet();
    // Written straight into the buffer, because Say goes through WritePacket, which would give the
    // true length.
    toClient = "\x88\x7f\xff\xff\xff";
    game.Settle();
    EXPECT_THAT(events, ElementsAre(InGameEvent::OnConnectionLost));
    // Once the connection is lost, a request is refused at once.
    EXPECT_FALSE(Game::ServerEventSystem().Request(ServerCmd::Ping));
}

// Of the pushes 5, 5, 0, 0 three are heard: the second 5 is a repeat, while id 0 is neither
// remembered nor confirmed. The 63 ids from 100 to 162 join the 5 to make 64, so another 5 is
// still dropped. Then 163 drives the 5 out of memory and both are heard, 65 more than the first
// three.
TEST_F(OddServer, APushIsConfirmedAndHeardOnceAmongTheLast64) {
    Greet();
    Game::ServerEventSystem().Add(ServerCmd::ChatEvent, this, &OddServer::Count);
    const auto push = [this](int64_t id) { Tell("chat_event", SocketObject().Set("ack", id)); };
    for (const int64_t id : {5, 5, 0, 0}) push(id);
    EXPECT_EQ(heard, 3);
    EXPECT_THAT(Requests(), ElementsAre("confirm_delivery"));
    for (int64_t id = 100; id < 163; ++id) push(id);
    push(5);
    EXPECT_EQ(heard, 3 + 63);
    push(163);
    push(5);
    EXPECT_EQ(heard, 3 + 65);
}

// The same unreadable answer comes twice. Unasked, it passes in silence; after a request it raises
// the popup. The listener hears neither, since there is no record to hand on.
TEST_F(OddServer, WhatCannotBeReadIsAnErrorOnlyWhenItWasAskedFor) {
    Greet();
    const auto broken = SocketObject().Set("b", protocol::Bytes{"\xff"});
    Game::ServerEventSystem().Add(ServerCmd::PlayerLeaderboard, this, &OddServer::Count);
    Tell("no_such_command", {});
    Tell("player_leaderboard", broken);
    EXPECT_EQ(Popup(), "");
    Game::ServerEventSystem().Request(ServerCmd::PlayerLeaderboard);
    Tell("player_leaderboard", broken);
    EXPECT_EQ(Popup(), "something_goes_wrong");
    EXPECT_EQ(heard, 0);
}

TEST_F(OddServer, MaintenanceAtTheLogInIsToldInPlaceOfARestart) {
    Greet();
    Game::ServerEventSystem().Request(ServerCmd::GetProfile);
    // The error code travels in "c" of the answer itself, beside where the record would be.
    Tell("get_profile", SocketObject().Set("c", int32_t{vamra::PROFILE_LOCKED_FOR_MAINTENANCE}));
    EXPECT_EQ(Popup(), "profile_maintenance");
}

// The answer after 29 seconds still counts. A second ping goes unanswered: 30 seconds after that
// answer there is no popup yet, and 2 seconds later there is one.
TEST_F(OddServer, ALateAnswerToAPingIsInTime) {
    Greet();
    Game::NetworkChecker->StartCheck();
    game.Run(29, 1);
    Tell("ping", {});
    game.Run(30, 1);
    EXPECT_EQ(Popup(), "");
    game.Run(2, 1);
    EXPECT_EQ(Popup(), "ping_error");
    EXPECT_THAT(Requests(), ElementsAre("ping", "ping"));
}

// All the sign-ins carry profile id 7, so the player is offered one club, and choosing it sends a
// single link_account.
TEST_F(OddServer, TwoEqualAccountsOfOneClubAreOneChoice) {
    Greet();
    vamra::SocialAccounts accounts;
    accounts.set_profile_exists(true);
    for (const common::AuthType type : {common::GAME_CENTER, common::GOOGLE_PLAY, common::DEVICE}) {
        accounts.add_secondary()->set_auth_type(type);
        accounts.mutable_secondary()->rbegin()->mutable_short_profile()->set_profile_id(7);
    }
    SFSProfileRoster roster;
    std::vector<vamra::AuthTypeProfileLink> choices;
    // Must be bound before SelectProfile, which raises it.
    roster.OnChoiceNeeded.Do(&roster, [&](const auto& clubs, bool) { choices = clubs; });
    roster.SelectProfile(accounts);
    // ASSERT, because front() of an empty list would be undefined.
    ASSERT_EQ(choices.size(), 1u);
    roster.OnProfileChosen(choices.front());
    EXPECT_THAT(Requests(), ElementsAre("link_account"));
    EXPECT_THAT(game.problems, IsEmpty());
}

// The entry for VK counts here, and the one for iOS, which has no balancers, must do no harm. With
// version 268 the usual list is taken, with 269 the one for approval. Parameters without any
// balancers throw.
TEST(GeneralParameters, ABuildUnderApprovalHasItsOwnBalancers) {
    const auto read = [](int version) {
        return GeneralParameters::FromJson(R"({"SFSBalancers": [{"PlatformName": "iOS"}, {"PlatformName": "VK",
            "DefaultBalancers": {"Balancers": [{"Url": "usual"}]},
            "ApprovalBalancers": {"Balancers": [{"Url": "approval"}], "Version": )" +
                                           ToText(version) + "}}]}");
    };
    EXPECT_THAT(read(268).CurrentBalancers, ElementsAre("usual"));
    EXPECT_THAT(read(269).CurrentBalancers, ElementsAre("approval"));
    EXPECT_THROW(GeneralParameters::FromJson("{}"), std::runtime_error);
}

}  // namespace
}  // namespace client
