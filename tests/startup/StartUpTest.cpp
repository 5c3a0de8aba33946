/*
 * Takes the headless client from its start to the main scene while the server is killed, told to
 * fail, or given damaged files to deliver. The tests check which popup the player gets, that
 * confirming it leads back to the main scene, and that money and log are as they should be. The
 * fixture starts the server at once but leaves the client to each test, so that faults, bundles
 * and preferences can be laid out before it looks for them.
 */
#include "app/ReinitHandler.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/NextAnswer.h"
#include "app/text/Localization.h"
#include "base/Files.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/BundleFolder.h"
#include "protocol/Values.h"
#include "rig/HeadlessClient.h"
#include "rig/ServerProcess.h"
#include "rig/TemporaryFolder.h"
#include "tables/Parameters.h"

#include <gmock/gmock.h>

using namespace std::string_literals;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The real client against the server in another process.
namespace client {
namespace {

constexpr double FAST = 200;  // Only for where nothing but a time limit is awaited.

class StartUp : public testing::Test {
protected:
    // Writes a list without bundles, so that tests which are not about bundles still find one to
    // fetch.
    StartUp() { Deliver({}); }

    void Deliver(const std::vector<BundleSource>& bundles) { WriteBundleFolder(delivered, "main", bundles); }
    void StartClient() {
        client.reset();
        client.emplace(folder.Path());
    }
    // Returns a result instead of asserting, so that a failure shows the client's log at the line
    // of the test that asked.
    testing::AssertionResult ReachesMain() {
        if (client->RunUntilScene("Login") && client->RunUntilScene("Main")) return testing::AssertionSuccess();
        return testing::AssertionFailure() << testing::PrintToString(client->log);
    }
    testing::AssertionResult LeadsOnFrom(const std::string& text, double pace = 1) {
        if (const std::string shown = client->RunUntilPopup(pace); shown != text)
            return testing::AssertionFailure() << "the popup says \"" << shown << "\"";
        // The fault has to go before the popup is confirmed, or the new attempt would run into it
        // again.
        server.ClearFaults();
        client->ConfirmPopup();
        return ReachesMain();
    }

    static int64_t Money() { return Game::State().GetResourceCount(vamra::MONEY); }
    static void AskForMoney() {
        vamra::ExchangeBoosters exchange;
        exchange.set_type(vamra::MONEY);
        exchange.set_currency(10);
        Game::ServerEventSystem().Request(ServerCmd::ExchangeBoosters, exchange);
    }
    // Returns what was really gained. If no answer comes the wait is not reported, but the result
    // is then not the expected 10.
    int64_t BuyMoney() {
        const int64_t before = Money();
        NextAnswer answer(ServerCmd::ExchangeBoosters);
        AskForMoney();
        client->RunUntil([&] { return answer.hasCome; });
        return Money() - before;
    }

    // Declared in the order in which they are needed: both the delivered path and the server are
    // built from the folder. The client is destroyed first.
    TemporaryFolder folder;
    const std::filesystem::path delivered = folder.Path() / "assets/Bundles/Unknown/main";
    ServerProcess server{folder.Path() / "server", {"--bundles", folder.Path() / "assets"}};
    std::optional<HeadlessClient> client;
};

TEST_F(StartUp, NothingAnsweredIsLostWhenBothSidesAreKilled) {
    StartClient();
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(BuyMoney(), 10);
    const int64_t id = Game::DetailedProfile()->profile_id(), money = Money();
    EXPECT_THAT(client->problems, IsEmpty());
    // The login is half of what opens the club, so it must not be written to the log.
    EXPECT_THAT(client->log, Not(Contains(HasSubstr(Game::Profile()->account().login()))));

    server.Kill();
    // Started with no server there, so it gets no further than the popup. The server then comes
    // back, and this same client must get on by confirming it.
    StartClient();
    EXPECT_EQ(client->RunUntilPopup(), "bundles_download_error");
    server.Start();
    ASSERT_TRUE(LeadsOnFrom("bundles_download_error"));
    EXPECT_EQ(Game::DetailedProfile()->profile_id(), id);
    EXPECT_EQ(Money(), money);
    // This log is that of the second client alone. Being asked for the terms again would mean that
    // it was taken for a new player.
    EXPECT_THAT(client->log, Not(Contains(HasSubstr("AcceptTermsOfUse"))));
}

TEST_F(StartUp, BalancersAreAskedUntilOneNamesAServer) {
    // Kept before the variable is changed below, since the balancers' addresses are made from the
    // real one.
    const std::string address = std::getenv("TOVIK_SERVER");
    // Three useless balancers come before the one under test: a file that is not there, one that
    // is no JSON, and one with an empty list. Each must be passed over without ending the search.
    const auto configure = [&](const std::string& lastBalancer) {
        std::string list;
        for (const std::string& page : {"assets/missing"s, "assets/garbled"s, "assets/empty"s, lastBalancer})
            list += (list.empty() ? "" : ",") + R"({"Url": "http://)"s + address + "/" + page + "\"}";
        ReplaceFile(folder.Path() / "assets/config",
                    R"({"SFSBalancers": [{"PlatformName": "VK", "DefaultBalancers": {"Balancers": [)" + list + "]}}]}");
    };
    setenv("TOVIK_SERVER", (address + "/assets").c_str(), 1);  // All that it asks for is a file of this test.
    // The address now ends in /assets, so the client looks for its bundles one such folder deeper
    // than in the other tests.
    WriteBundleFolder(folder.Path() / "assets/assets/Bundles/Unknown/main", "main", {});
    ReplaceFile(folder.Path() / "assets/garbled", "<html>");
    ReplaceFile(folder.Path() / "assets/empty", R"({"Balancers": []})");
    // The second entry has the lower load, 0.2 against 0.5, so port 1 is expected to be tried
    // although port 2 is listed first.
    ReplaceFile(folder.Path() / "assets/dead", R"({"Balancers": [{"Address": "127.0.0.1", "Port": 2, "Load": 0.5},
                                                                 {"Address": "127.0.0.1", "Port": 1, "Load": 0.2}]})");
    configure("assets/missing");
    StartClient();
    ASSERT_EQ(client->RunUntilPopup(), "login_error");
    // No balancer has named a server yet, so there must not even be an attempt to connect.
    EXPECT_THAT(client->log, Not(Contains(HasSubstr("Connecting"))));

    configure("assets/dead");
    client->ConfirmPopup();
    ASSERT_EQ(client->RunUntilPopup(), "login_error");
    EXPECT_THAT(client->log, Contains(HasSubstr("Connecting to 127.0.0.1:1")));

    // Without "assets/" in front, this page is no file of the test but is answered by the server
    // itself.
    configure("balancer");
    EXPECT_TRUE(LeadsOnFrom("login_error"));
}

// What the server is told to do wrong, and the popup that the player must then see.
struct Fault {
    const char* fault;
    const char* popup;
    int paid = 0;  // Money that the server gave although the client never heard of it.
    friend void PrintTo(const Fault& fault, std::ostream* out) { *out << fault.fault; }
};

class FaultAtTheStart : public StartUp, public testing::WithParamInterface<Fault> {};
INSTANTIATE_TEST_SUITE_P(, FaultAtTheStart,
                         testing::Values(Fault{"refuse-login=202", "version_error"},
                                         Fault{"refuse-login=no-number", "login_error"}, Fault{"kick=1", "ban"},
                                         Fault{"error=create_profile", "something_goes_wrong"},
                                         Fault{"cut-after=create_profile", "login_error"},
                                         Fault{"cut-before=accept_terms_of_use", "login_error"},
                                         Fault{"silent=world_tournament_schedule", "ping_error"}));

TEST_P(FaultAtTheStart, EndsInADialogThatLeadsOn) {
    server.PlayFault(GetParam().fault);
    StartClient();
    const bool isSilent = std::string_view(GetParam().fault).starts_with("silent");
    // Waits at normal pace until the request that will get no answer is under way. Only the time
    // limit is left then, and LeadsOnFrom may run fast.
    if (isSilent)
        client->RunUntil([] { return Game::ServerEventSystem().IsLocked(ServerCmd::WorldTournamentSchedule); });
    ASSERT_TRUE(LeadsOnFrom(GetParam().popup, isSilent ? FAST : 1));
    EXPECT_EQ(BuyMoney(), 10);
    EXPECT_THAT(client->problems, IsEmpty());
}

class FaultInTheGame : public StartUp, public testing::WithParamInterface<Fault> {};
INSTANTIATE_TEST_SUITE_P(, FaultInTheGame,
                         testing::Values(Fault{"kick=0", "login_another_session"}, Fault{"kick=77", "unknown_error"},
                                         Fault{"silent", "ping_error"}, Fault{"silent=exchange_boosters", "ping_error"},
                                         Fault{"error=exchange_boosters", "something_goes_wrong"},
                                         Fault{"cut-before=exchange_boosters", "ping_error"},
                                         Fault{"cut-after=exchange_boosters", "ping_error", 10}));

TEST_P(FaultInTheGame, EndsInADialogThatLeadsOn) {
    StartClient();
    ASSERT_TRUE(ReachesMain());
    const int64_t money = Money();
    server.PlayFault(GetParam().fault);
    AskForMoney();
    // Only the ping popup comes from a time limit, so only that one is awaited fast. The
    // string_view makes this a comparison of the text and not of two pointers.
    ASSERT_TRUE(LeadsOnFrom(GetParam().popup, GetParam().popup == std::string_view("ping_error") ? FAST : 1));
    // If the connection is cut after the exchange, the server has paid although no answer came.
    // From 100, the new log-in must then show 110 and the next purchase 120; with the other faults
    // it shows 100 and then 110.
    EXPECT_EQ(Money(), money + GetParam().paid);
    EXPECT_EQ(BuyMoney(), 10);
    EXPECT_THAT(client->problems, IsEmpty());
}

TEST_F(StartUp, APushThatComesTwiceIsHeardOnce) {
    StartClient();
    ASSERT_TRUE(ReachesMain());
    Game::State().Team().GenerateTeam("Ours", 1);
    // The team must have come before front() is called below, which is undefined on an empty list.
    ASSERT_TRUE(client->RunUntil([] { return Game::State().Team().PlayersCount() > 0; }));
    struct Listener : Target {
        void Count() { ++heard; }
        int heard = 0;
    } listener;
    Game::ServerEventSystem().Add(ServerCmd::QuestChangeEvent, &listener, &Listener::Count);
    server.PlayFault("repeat=training");
    Game::State().Team().TrainPlayer(*Game::State().Team().OwnList().front());
    // The lock is released when the training is answered. The purchase after it takes another
    // round to the server, which gives a repeated push time to arrive before the count is checked.
    ASSERT_TRUE(client->RunUntil([] { return !Game::ServerEventSystem().IsLocked(ServerCmd::Training); }));
    EXPECT_EQ(BuyMoney(), 10);
    EXPECT_EQ(listener.heard, 1);
    EXPECT_THAT(client->log, Contains(HasSubstr("already processed")));
}

class Bundles : public StartUp {
protected:
    // The number serves as a mark: the value that Replays reads back tells which table the client
    // has loaded.
    static BundleSource Parameters(int replays) {
        const std::string table = R"({"SaveReplayCount": )" + ToText(replays) + "}";
        return {"parameters", {{"tables/globalParameters.json", table}}};
    }
    static int Replays() { return Game::Parameters().GlobalParams.SaveReplayCount; }
};

TEST_F(Bundles, GoBeforeTheGamesOwnFilesAndAreFetchedOnce) {
    const std::string texts = R"(<Localization><Texts><Text Title="new_text">New</Text></Texts></Localization>)";
    Deliver({Parameters(71), {"localizations", {{"locales/en/new.xml", texts}}}});
    StartClient();
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(Replays(), 71);
    EXPECT_EQ(Localization::Get("new_text").String, "New");

    // The list still names the bundle, but its file is gone from the server. The new client can
    // only know 71 from the copy that the last one kept.
    std::filesystem::remove(delivered / "parameters");
    StartClient();
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(Replays(), 71);

    // The new list has other parameters and no texts. The running client must take over both
    // changes when it starts anew, without a new process.
    Deliver({Parameters(72)});
    Game::Reinit->StartReinit();
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(Replays(), 72);
    EXPECT_FALSE(Localization::Contains("new_text")) << "the server no longer lists it";

    std::filesystem::remove(delivered / "parameters");
    // With its cache cleared the client has to fetch the bundle again, and fails because the file
    // was removed above.
    Game::Preferences().SetInt("ClearCache", 1);
    StartClient();
    EXPECT_EQ(client->RunUntilPopup(), "bundles_download_error");
}

TEST_F(Bundles, AreRefusedWhenDamagedOrBadlyNamed) {
    Deliver({Parameters(71),
             {"../outside", {{"a", "a"}}},
             {"first", {{"b", "b"}}},
             {"second", {{"tables/late.json", "c"}}}});
    // Kept in order to mend this bundle later. One byte too many must be enough for it to be
    // refused, and nothing of it may be left in the client's folder.
    const std::string sound = ReadFile(delivered / "parameters");
    ReplaceFile(delivered / "parameters", sound + "x");
    ReplaceFile(delivered / "first", "x");
    StartClient();
    EXPECT_EQ(client->RunUntilPopup(), "bundles_download_error");
    EXPECT_FALSE(exists(folder.Path() / "bundles/parameters"));

    // Only the parameters are mended. "first" stays damaged, yet the main scene is reached and
    // "second" still arrives, so one failure does not hold up the bundles after it.
    ReplaceFile(delivered / "parameters", sound);
    ASSERT_TRUE(LeadsOnFrom("bundles_download_error"));
    EXPECT_TRUE(client->RunUntil([&] { return exists(folder.Path() / "bundles/second"); })) << "after one that failed";
    EXPECT_EQ(Game::AssetsManager().GetParameterJson("late"), "c");
    EXPECT_THAT(client->log, Contains(HasSubstr("no name for a bundle: ../outside")));
}

// The local server knows no groups: the client comes with one, and is told that it has none.
TEST_F(Bundles, AnotherGroupStartsTheGameAnewWithItsTables) {
    BundleSource bundle = Parameters(71);
    // The same table once more for group "b", with 5 in place of 71, so that Replays shows whose
    // table is in use.
    bundle.files["tables/b/globalParameters.json"] = R"({"SaveReplayCount": 5})";
    Deliver({bundle});
    // Written by a temporary object that is gone at the end of the statement, before the client
    // opens the same file.
    Preferences(folder.Path() / "preferences.json").SetText("ABGroup", "b");
    StartClient();
    // The first start still uses the saved group and its 5. Told that it has no group, the client
    // starts anew and must come back with the common table and its 71.
    ASSERT_TRUE(client->RunUntilScene("Reinit"));
    EXPECT_EQ(Replays(), 5);
    ASSERT_TRUE(ReachesMain());
    EXPECT_EQ(Replays(), 71);
}

}  // namespace
}  // namespace client
