/*
 * Puts the game's two sign-ins over the libraries held by ThisPlatform. What the libraries do not
 * keep, such as the social name and e-mail, the login event and the marks of a finished set-up,
 * lives in one SignInState shared through the world. A social login runs from LogIn to the
 * library, then to a profile query that fills the state, while listeners hear the result through
 * OnLoginResult. The gaming calls pass almost straight through, with differences for Android and
 * iPhone.
 */
#include "app/Game.h"
#include "app/services/NativeBridges.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "platform/scene/Application.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"

namespace client {

namespace {
constexpr auto FB_USER_NAME = "FBUserName";

struct SignInState : Target {
    explicit SignInState(World&) {}
    static SignInState& Get() { return Game::World().Shared<SignInState>(); }

    // Set by the first Init that applies to the platform, so later calls neither activate nor
    // subscribe again.
    bool isGamingActive = false, isSocialSetUp = false;
    std::string name, email;
    Event<bool> onLoginResult;
};

GamingSdk& GamingLibrary() { return *ThisPlatform::Get().gaming; }
SocialSdk& SocialLibrary() { return *ThisPlatform::Get().social; }
// With nobody signed in this is a user with empty fields, so the getters below return empty
// strings instead of failing.
GamingSdk::User GamingUser() { return GamingLibrary().SignedIn().value_or(GamingSdk::User()); }
bool IsAndroid() { return ThisPlatform::Get().kind == PlatformKind::Android; }

// The native side has the last word, through a bridge of this name.
void AwaitGameCenter(const std::function<void(bool)>& callback) {
    Log(LogLevel::Info, "Game Center authentication successful");
    iOSBridge& bridge = iOSBridge::create("_GameCenterBridge");
    // Success is passed on only when this callback comes, so on an iPhone Authorize may answer
    // well after SignIn has succeeded.
    bridge.addCallback("onJsonFinish", [&bridge, callback](const std::string&) {
        bridge.removeInstance();
        callback(true);
    });
}

// Activation needs an initialized library, so the first call initializes it and activates it in
// the answer. After a failure the library is still uninitialized, and the next call tries again.
void ActivateSocialLibrary() {
    if (SocialLibrary().IsInitialized()) return SocialLibrary().ActivateApp();
    SocialLibrary().Init([](bool success) {
        success ? SocialLibrary().ActivateApp() : Log(LogLevel::Info, "Failed to Initialize the Facebook SDK");
    });
}

// The answer comes through a callback, so UserName and Email may still be empty or old right after
// this returns. A field missing from the answer leaves its earlier value alone.
void FetchFBProfile() {
    SocialLibrary().Query("/me?fields=name,email", [](std::optional<TextsByName> answer) {
        if (!answer) return Log(LogLevel::Info, "could not get facebook name");
        SignInState& state = SignInState::Get();
        // The name is also stored, so that LogIn can show it after a restart without a query.
        if (answer->contains("name")) Game::Preferences().SetText(FB_USER_NAME, state.name = answer->at("name"));
        if (answer->contains("email")) state.email = answer->at("email");
    });
}
}  // namespace

void GamingService::Init() {
    // The platform is tested first, so the flag stays unset anywhere but on Android.
    if (IsAndroid() && !std::exchange(SignInState::Get().isGamingActive, true)) GamingLibrary().Activate();
}

void GamingService::Authorize(const std::function<void(bool)>& callback) {
    if (ThisPlatform::Get().kind != PlatformKind::IPhone) return GamingLibrary().SignIn(callback);
    try {
        // A failed sign-in answers at once; a successful one still has to wait for the bridge. An
        // exception thrown by SignIn is turned into the answer false.
        GamingLibrary().SignIn([callback](bool success) { success ? AwaitGameCenter(callback) : callback(false); });
    } catch (const std::exception&) { callback(false); }
}

bool GamingService::IsAuthorized() { return GamingLibrary().SignedIn().has_value(); }
std::string GamingService::GetAccount() { return GamingUser().name; }
std::string GamingService::UserEmail() { return IsAndroid() ? GamingUser().email : std::string(); }
std::string GamingService::GetVerificationToken() { return IsAndroid() ? GamingUser().token : std::string(); }
void GamingService::ShowAchievementsUI() { GamingLibrary().ShowAchievements(); }

void GamingService::Logout() {
    if (IsAndroid()) GamingLibrary().SignOut();
}

void GamingService::ReportProgress(const std::string& achievement, double percent) {
    GamingLibrary().ReportProgress(achievement, percent, [achievement](bool success) {
        Log(LogLevel::Info, "ReportProgress " + achievement + (success ? " True" : " False"));
    });
}

void FacebookHandler::Init() {
    SignInState& state = SignInState::Get();
    if (!IsSupportedPlatform() || std::exchange(state.isSocialSetUp, true)) return;
    // Each return of focus activates the library again, which also repeats an initialization that
    // failed before. The direct call below serves the start, without waiting for a change of
    // focus.
    Game::World().Shared<Application>().OnFocus.Do(&state, [](bool isShown) {
        if (isShown) ActivateSocialLibrary();
    });
    ActivateSocialLibrary();
}

bool FacebookHandler::IsSupportedPlatform() { return ThisPlatform::Get().IsPhone(); }
bool FacebookHandler::IsInitialized() { return IsSupportedPlatform() && SocialLibrary().IsInitialized(); }
// A token is what counts as being logged in; AuthToken relies on this check before it dereferences
// the token.
bool FacebookHandler::IsLoggedIn() { return IsSupportedPlatform() && SocialLibrary().AccessToken(); }
std::string FacebookHandler::AuthToken() { return IsLoggedIn() ? *SocialLibrary().AccessToken() : std::string(); }
std::string FacebookHandler::UserName() { return SignInState::Get().name; }
std::string FacebookHandler::Email() { return SignInState::Get().email; }
Event<bool>& FacebookHandler::OnLoginResult() { return SignInState::Get().onLoginResult; }

void FacebookHandler::LogIn() {
    if (!IsSupportedPlatform()) return;
    if (IsLoggedIn()) {
        std::string& name = SignInState::Get().name;
        // An empty name with a stored one is filled from the preferences without a query. In the
        // other cases, also when the name is already known, the profile is fetched anew.
        if (name.empty() && Game::Preferences().Has(FB_USER_NAME))
            name = Game::Preferences().GetText(FB_USER_NAME);
        else
            FetchFBProfile();
        // Listeners are told without waiting for the profile, so they must cope with an empty
        // name.
        return OnLoginResult().Raise(true);
    }
    SocialLibrary().LogIn({"public_profile", "email", "user_friends", "user_likes"}, [](bool) {
        // The library's own success flag is ignored: the token decides both the fetch and the
        // result that is raised.
        IsLoggedIn() ? FetchFBProfile() : Log(LogLevel::Info, "User cancelled login");
        OnLoginResult().Raise(IsLoggedIn());
    });
}

void FacebookHandler::LogOut() {
    if (!IsSupportedPlatform()) return;
    // The stored name must go too, or LogIn would give it to the next user, whose name is still
    // empty then.
    Game::Preferences().Remove(FB_USER_NAME);
    SignInState::Get().name.clear();
    SocialLibrary().LogOut();
}

void FacebookHandler::TrackEventCompletedTutorial() {
    if (IsSupportedPlatform()) SocialLibrary().LogEvent("fb_mobile_tutorial_completion");
}

}  // namespace client
