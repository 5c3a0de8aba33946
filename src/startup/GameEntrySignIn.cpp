#include "app/Game.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "model/Settings.h"
#include "platform/scene/Application.h"
#include "platform/storage/Preferences.h"
#include "startup/GameEntry.h"
#include "startup/LoginTypeWindow.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

// A phone's sign-in to its services, whose tokens then go along with the log-in.
namespace client {

namespace {
constexpr double AUTHORIZE_SECONDS = 5;

// `result` stays empty when the service says nothing in time. Once its own screen has been up, the player sets the
// pace.
Task AuthorizeWait(std::optional<bool>& result) {
    struct Waiting : Target {
        std::optional<bool> result;
        bool loginScreenWasShown = false;
    } waiting;
    World& world = Game::World();
    world.Shared<Application>().OnFocus.Do(&waiting, [&waiting](bool has) { waiting.loginScreenWasShown |= !has; });
    GamingService::Authorize([still = Weak(&waiting)](bool success) {
        if (still) still->result = success;
    });
    const double end = world.clock.RealNow() + AUTHORIZE_SECONDS;
    while (!waiting.result && (waiting.loginScreenWasShown || world.clock.RealNow() < end)) co_await NextFrame();
    result = waiting.result;
}

Task ShowLoginTypeWindow() {
    Target listener;
    std::optional<common::AuthType> choice;
    Game::WindowsManager()
        .OpenWindow<LoginTypeWindow>(PrefabNames::LoginTypeWindow)
        ->OnChoiceComplete.Do(&listener, [&choice](common::AuthType type) { choice = type; });
    while (!choice) co_await NextFrame();
    SFSProfileRoster::SetAuthType(common::FB, choice == common::FB);
}

Task LoginToFB() {
    Target listener;
    bool isAnswered = false;
    FacebookHandler::OnLoginResult().Do(&listener, [&isAnswered](bool) { isAnswered = true; });
    FacebookHandler::LogIn();
    while (!isAnswered) co_await NextFrame();
}
}  // namespace

Task GameEntry::LoginToServices() {
    if (!ThisPlatform::Get().IsPhone()) co_return;
    const bool isIPhone = ThisPlatform::Get().kind == PlatformKind::IPhone;
    std::optional<bool> isAuthorized;

    if (Game::Preferences().GetInt("FirstStart", 1) == 1) {
        co_await AuthorizeWait(isAuthorized);
        if (isAuthorized)
            SFSProfileRoster::SetAuthType(isIPhone ? common::GAME_CENTER : common::GOOGLE_PLAY, *isAuthorized);
        _progressBarLabel->GetObject().SetActive(false);
        co_await ShowLoginTypeWindow();
        _progressBarLabel->GetObject().SetActive(true);
        co_return;
    }
    const bool signsIn =
        SFSProfileRoster::GetAuthType(common::GOOGLE_PLAY) ? Game::Settings().GoogleAuthNeeded() : isIPhone;
    if (signsIn) co_await AuthorizeWait(isAuthorized);
    if (SFSProfileRoster::GetAuthType(common::FB)) co_await LoginToFB();
}

}  // namespace client
