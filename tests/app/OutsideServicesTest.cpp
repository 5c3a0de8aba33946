#include "app/services/OutsideServices.h"

#include "app/ReinitHandler.h"
#include "app/TaskRunner.h"
#include "app/assets/Preloader.h"
#include "app/connection/TovikSFSProtocol.h"
#include "app/services/NativeBridges.h"
#include "app/services/Platform.h"
#include "model/LoginToServices.h"
#include "model/SFSProfileRoster.h"
#include "model/Settings.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Application.h"
#include "platform/scene/Search.h"
#include "rig/HeadlessClient.h"
#include "rig/LocalGame.h"
#include "rig/ServerProcess.h"
#include "tests/app/TestGame.h"
#include "ui/windows/WindowsManager.h"

#include <gmock/gmock.h>

// The game as a phone or a browser has it, with stand-ins for the services' libraries.
namespace client {
namespace {

// SignIn only stores the callback, and the service stays silent until Agree.
struct GamingStandIn : GamingSdk {
    void SignIn(Done done) override { waiting = done; }
    void SignOut() override { user.reset(); }
    void ReportProgress(const std::string& achievement, double, Done) override { reported.push_back(achievement); }
    std::optional<User> SignedIn() const override { return user; }
    void Agree() {
        user = {"Ada", "ada@play", "play-token"};
        // The user is set before the call, so that the callback finds somebody signed in.
        // `waiting` is emptied first, so a new SignIn from within the callback is kept.
        std::exchange(waiting, {})(true);
    }
    Done waiting;
    std::optional<User> user;
    std::vector<std::string> reported;
};

// Answers within the call. A refusal leaves the token as it was, and Query gives the same name and
// email whatever is asked.
struct SocialStandIn : SocialSdk {
    bool IsInitialized() const override { return true; }
    std::optional<std::string> AccessToken() const override { return token; }
    void LogIn(const std::vector<std::string>&, Done done) override {
        if (agrees) token = "secret";
        done(agrees);
    }
    void LogOut() override { token.reset(); }
    void Query(const std::string&, std::function<void(std::optional<TextsByName>)> done) override {
        done(TextsByName{{"name", "Ada L."}, {"email", "ada@social"}});
    }
    bool agrees = true;
    std::optional<std::string> token;
};

struct Phone {
    explicit Phone(PlatformKind kind = PlatformKind::Android) {
        ThisPlatform::Get().kind = kind;
        ThisPlatform::Get().gaming = gaming;
        ThisPlatform::Get().social = social;
    }
    std::shared_ptr<GamingStandIn> gaming = std::make_shared<GamingStandIn>();
    std::shared_ptr<SocialStandIn> social = std::make_shared<SocialStandIn>();
};

// Presses the first button of that name and fails the test if there is none.
void PressNamed(Object& within, std::string_view name) {
    for (const auto& button : GetAllInChildren<TovikUIButton>(within))
        if (button->GetObject().name == name) return button->Press();
    FAIL() << "no button " << name;
}

// All phones of a test share one server, but each has a client with a folder of its own. `folder`
// is declared first because the server and the clients live inside it, and so it is also removed
// last.
class SignIn : public testing::Test {
protected:
    // Until the gaming service is asked.
    Phone Start(const std::string& device, PlatformKind kind = PlatformKind::Android) {
        // The former phone's client ends here. The next one knows only what lies in its own folder
        // and on the server, which is how "second" can find the club of "first".
        client.reset();
        client.emplace(folder.Path() / device);
        const Phone phone(kind);
        EXPECT_TRUE(client->RunUntil([&] { return bool(phone.gaming->waiting); }));
        return phone;
    }
    // Whether the time ran out is not reported: the caller gets the window found at the end, or
    // null, and has to check it.
    Window* Opens(PrefabNames name, double seconds = 20, double pace = 1) {
        const auto window = [name] { return Game::WindowsManager().GetActiveWindow(name).Get(); };
        client->RunUntil([&] { return window() && window()->IsActive(); }, seconds, pace);
        return window();
    }
    void Choose(const char* button) { PressNamed(Weak(Opens(PrefabNames::LoginTypeWindow))->GetObject(), button); }

    TemporaryFolder folder;
    ServerProcess server{folder.Path() / "server"};
    std::optional<HeadlessClient> client;
};

// The first phone signs in to the gaming service, is refused by the social one, tries again and
// gets a club. The second has another platform and an empty folder, so only the social login can
// lead it to that club; the equal account logins at the end prove it.
TEST_F(SignIn, TheSocialLoginLeadsASecondPhoneToTheSameClub) {
    const Phone first = Start("first");
    first.gaming->Agree();
    first.social->agrees = false;
    Choose("facebook");
    first.social->agrees = true;
    Choose("facebook");
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_TRUE(SFSProfileRoster::GetAuthType(common::GOOGLE_PLAY));
    EXPECT_EQ(SFSProfileRoster::GetEmail(), "ada@social");
    EXPECT_THAT(client->log, testing::Contains(testing::HasSubstr("facebook_login Response OK")));
    // The social token itself must not reach the log.
    EXPECT_THAT(client->log, testing::Not(testing::Contains(testing::HasSubstr("secret"))));
    // A copy, because Start ends this client and its profile with it.
    const std::string key = Game::Profile()->account().login();

    const Phone second = Start("second", PlatformKind::IPhone);
    second.gaming->Agree();
    // The bridge's answer arrives as text, the way the native side calls it.
    FindByName(Game::World(), "_GameCenterBridge")->Get<iOSBridge>()->callString("onJsonFinish({})");
    Choose("facebook");
    const auto choices = GetAllInChildren<TovikUIButton>(Weak(Opens(PrefabNames::LoadingProgressWindow))->GetObject());
    ASSERT_EQ(choices.size(), 2u) << "that club, or a new one";
    // The first choice is the club that was found, the second would start a new one.
    choices.front()->Press();
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_TRUE(SFSProfileRoster::GetAuthType(common::GAME_CENTER));
    EXPECT_EQ(Game::Profile()->account().login(), key);
    EXPECT_THAT(client->problems, testing::IsEmpty());
}

// The first phone never loses focus, so no screen of the service was seen: the client stops
// waiting, and an agreement after that is not counted. On the second the focus is gone, which
// stands for the service's screen lying over the game, so the login window must not open before
// the answer.
TEST_F(SignIn, ASilentServiceIsAwaitedOnlyOnceItsScreenWasUp) {
    const Phone late = Start("late");
    ASSERT_TRUE(Opens(PrefabNames::LoginTypeWindow, 20, 20));
    late.gaming->Agree();
    Choose("guest");
    ASSERT_TRUE(client->RunUntilScene("Main"));
    EXPECT_FALSE(SFSProfileRoster::GetAuthType(common::GOOGLE_PLAY));

    const Phone shown = Start("shown");
    Game::World().Shared<Application>().SetFocus(false);
    EXPECT_FALSE(Opens(PrefabNames::LoginTypeWindow, 0.5, 100));
    shown.gaming->Agree();
    EXPECT_TRUE(Opens(PrefabNames::LoginTypeWindow));
}

TEST_F(SignIn, ALostNetworkIsNoticedMeanwhile) {
    Start("phone");
    // Keeps the client waiting for the service, so that the network is lost during that wait.
    Game::World().Shared<Application>().SetFocus(false);
    ThisPlatform::Get().isNetworkThere = [] { return false; };
    EXPECT_EQ(client->RunUntilPopup(10), "server_error");
}

TEST(Pause, StartsAPhoneAnewAfterHalfAMinute) {
    using enum PlatformKind;
    // Exactly 30 seconds away is still allowed, 30.01 is not. A clock set back by a second also
    // starts the game anew, as does a sign-out after just 1 second. A cancelled reinit holds even
    // after 99 seconds, and a desktop is not concerned at all.
    const struct {
        PlatformKind kind;
        double seconds;
        bool isCancelled, signsOut, startsAnew;
    } cases[] = {{Android, 30, false, false, false}, {Android, 30.01, false, false, true},
                 {IPhone, -1, false, false, true},   {Android, 99, true, false, false},
                 {Android, 1, false, true, true},    {Desktop, 99, false, false, false}};
    for (const auto& pause : cases) {
        LocalGame game;
        const Phone phone(pause.kind);
        // Somebody has to be signed in for the sign-out below to be a change.
        phone.gaming->user.emplace();
        Game::Reinit->CancelReinit = pause.isCancelled;
        Game::World().Shared<Application>().SetInBackground(true);
        game.ShiftClock(pause.seconds);
        // Between the two calls, as a player would sign out while the game is in the background.
        if (pause.signsOut) phone.gaming->SignOut();
        Game::World().Shared<Application>().SetInBackground(false);
        game.Run(6);
        EXPECT_EQ(game.Scene() == "Reinit", pause.startsAnew) << pause.seconds;
        // Coming back clears both in each case, so a cancellation serves for one pause only.
        EXPECT_FALSE(Game::Reinit->CancelReinit || Game::Reinit->InBackgroundDelay);
    }
}

// A phone sends the gaming token first and the social one second, and the test relies on that
// order. In a browser the frame's values become the primary token.
TEST(LoginRequest, CarriesThePlatformsTokens) {
    TestGame game;
    const Phone phone;
    phone.gaming->user = {"", "", "play-token"};
    FacebookHandler::LogIn();
    auto request = TovikSFSProtocol::GetLoginRequest("session", "device");
    ASSERT_EQ(request.secondary_auth_token_size(), 2);
    EXPECT_EQ(request.secondary_auth_token(0).data(), "play-token");
    EXPECT_EQ(request.secondary_auth_token(1).data(), R"({"access_token"="secret"})");
    EXPECT_EQ(request.ext_data(), R"({"platform":"3"})");

    ThisPlatform::Get().kind = PlatformKind::WebPlayer;
    WebApi::Instance().FrameAuth = {"k", "u", "t"};
    request = TovikSFSProtocol::GetLoginRequest("session", "device");
    EXPECT_EQ(request.primary_auth_token().data(), R"({"auth_key":"k","user_id":"u","access_token":"t"})");
    EXPECT_EQ(request.secondary_auth_token_size(), 0);
    const auto packed = TovikSFSProtocol::PackToSFS(request);
    // The whole request travels as Base64 text in "w", and the field for bytes stays unset.
    EXPECT_EQ(FromBase64(*packed.Text("w")), request.SerializeAsString());
    EXPECT_FALSE(packed.Find("b"));
}

// Each service keeps its callbacks, and the test answers them by hand in the order a library
// would.
TEST(OutsideServices, AreToldWhoPlaysAndWhatHeHasDone) {
    struct Offerwall : OfferwallSdk {
        bool IsAvailable() const override { return true; }
        bool IsConnected() const override { return isConnected; }
        void Connect(const std::string&, Done done) override { waiting = done; }
        void SetUserId(const std::string& id) override { user = id; }
        void RequestContent(const std::string&, Done done) override { waiting = done; }
        bool isConnected = false;
        std::string user;
        Done waiting;
    };
    struct Reports : ReportsSdk {
        bool IsAvailable() const override { return true; }
        void CheckDependencies(std::function<void(const std::string&)> done) override { checks.push_back(done); }
        std::vector<std::function<void(const std::string&)>> checks;
    };
    // The key is given for the branch and platform that this game and Phone have by default.
    LocalGame game({.tables = {{"ads", R"({"Offerwalls": [{"Name": "Tapjoy",
                                           "Keys": [{"Branch": "local", "Platform": "Android", "Key": "k"}]}]})"}}});
    const Phone phone;
    const auto offerwall = std::make_shared<Offerwall>();
    const auto reports = std::make_shared<Reports>();
    ThisPlatform::Get().offerwall = offerwall;
    ThisPlatform::Get().reports = reports;
    LoginToSDK();

    // The assignment is evaluated before the call, so the offerwall already counts as connected
    // when the callback runs.
    offerwall->waiting(offerwall->isConnected = true);
    EXPECT_EQ(offerwall->user, "1");
    // The preloader covers the wait and goes with either answer. Only when there is content is the
    // next reinit cancelled, so that a long stay at the offerwall does not start the game anew.
    for (const bool hasContent : {false, true}) {
        TapjoyHandler::ShowOfferwall();
        EXPECT_TRUE(Game::Preloader->IsShowed());
        offerwall->waiting(hasContent);
        EXPECT_FALSE(Game::Preloader->IsShowed());
        EXPECT_EQ(Game::Reinit->CancelReinit, hasContent);
    }

    // The second login finds a check under way and starts no other. After the check fails with a
    // text, a further login makes a new one; an empty text means success, and then the token is
    // taken over.
    for (int i = 0; i < 2; ++i) LoginToPushSDK();
    ASSERT_EQ(reports->checks.size(), 1u);
    reports->checks[0]("something");
    LoginToPushSDK();
    reports->checks.at(1)("");
    reports->OnToken.Raise("push");
    EXPECT_EQ(FirebaseHandler::Token(), "push");

    // The data is raised twice, but the server may be told only once.
    for (int i = 0; i < 2; ++i) {
        ThisPlatform::Get().attribution->OnConversionData.Raise("advertisement");
        game.Settle();
    }
    EXPECT_THAT(game.log, testing::Contains(testing::HasSubstr("apps_flyer_ads Response OK")).Times(1));
}

// The table ties quest 7 to the achievement "seven". When the quest arrives as closed, that name
// is reported to the gaming service, where a user is already signed in.
TEST(OutsideServices, HearOfFinishedAchievements) {
    LocalGame game(
        {.tables = {{"quests", R"({"Quests": [{"Id": 7, "QuestType": "Achievement", "AchievementId": "seven"}]})"}}});
    const Phone phone;
    phone.gaming->user.emplace();
    const auto book = std::make_shared<vamra::Quests>();
    book->add_closed_quests(7);
    Game::ServerEventSystem().Raise(ServerCmd::QuestChangeEvent, book);
    EXPECT_THAT(phone.gaming->reported, testing::ElementsAre("seven"));
}

// Each button signs in to its service, and the game then starts anew with both kept. Pressed again
// once signed in, the social button signs out and drops the link.
TEST(OutsideServices, HaveRowsInAPhonesSettings) {
    LocalGame game;
    const Phone phone;
    Object& rows = ContentTemplates().Make("SignInRows", Game::WindowsManager().PersistentCanvas());
    PressNamed(rows, "platformButton");
    phone.gaming->Agree();
    PressNamed(rows, "facebookButton");
    game.Run(1);
    EXPECT_EQ(game.Scene(), "Reinit");
    EXPECT_TRUE(Game::Settings().GoogleAuthNeeded() && SFSProfileRoster::GetAuthType(common::FB));
    // Hidden and shown again, so that the rows take up the new state before the next press.
    for (const bool isShown : {false, true}) rows.SetActive(isShown);
    PressNamed(rows, "facebookButton");
    EXPECT_FALSE(FacebookHandler::IsLoggedIn() || SFSProfileRoster::GetAuthType(common::FB));
}

// "tag(a(b))" gives "a(b)", as the last bracket closes the value, and "tag()" gives an empty one.
// "tag" and "tag)(" have no proper pair of brackets and "other(a)" has no callback, so none of
// them is heard.
TEST(iOSBridge, HandsOnWhatStandsInTheOuterBrackets) {
    TestGame game;
    std::vector<std::string> values;
    iOSBridge& bridge = iOSBridge::create("bridge");
    bridge.addCallback("tag", [&](const std::string& value) { values.push_back(value); });
    for (const char* text : {"tag(a(b))", "tag()", "tag", "tag)(", "other(a)"}) bridge.callString(text);
    EXPECT_THAT(values, testing::ElementsAre("a(b)", ""));
}

// Frames last a tenth of a second here: 2.5 seconds make 25 updates and 2 full seconds. The 2
// seconds after Clear add nothing to either count.
TEST(TaskRunner, ForgetsItsCallsWhenCleared) {
    TestGame game;
    Target owner;
    int frames = 0, seconds = 0;
    TaskRunner::AddUpdate(&owner, [&] { ++frames; });
    TaskRunner::AddSecondTick(&owner, [&] { ++seconds; });
    game.Run(2.5);
    TaskRunner::Clear();
    game.Run(2);
    EXPECT_EQ(std::pair(frames, seconds), std::pair(25, 2));
}

}  // namespace
}  // namespace client
