#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "model/SFSProfileRoster.h"
#include "model/Settings.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"

namespace client {
namespace {

// The settings' rows for a phone's gaming service and social login. A new account takes effect with the next log-in,
// so the game starts anew.
class SignInRows : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_platformButton, _platformButtonText, _platformUserName, _platformDescription, _facebookButton,
                 _facebookButtonText, _facebookUserName, &SignInRows::OnPlatformButtonClick,
                 &SignInRows::OnFacebookButtonClick);
    }

    void OnEnable() override { ThisPlatform::Get().IsPhone() ? ShowAccounts() : GetObject().SetActive(false); }

private:
    static void ShowName(TovikUIText& label, bool isSignedIn, const std::string& name) {
        label.GetObject().SetActive(isSignedIn);
        label.SetText(Literal(name));
    }

    // An iPhone signs in only at the start.
    void ShowAccounts() {
        const bool isAndroid = ThisPlatform::Get().kind == PlatformKind::Android;
        const bool isSignedIn = GamingService::IsAuthorized(), isLoggedIn = FacebookHandler::IsLoggedIn();
        ShowName(*_platformUserName, isSignedIn, GamingService::GetAccount());
        _platformButtonText->SetAlias(isSignedIn ? "achievements_title" : isAndroid ? "google_play" : "game_center");
        _platformButton->SetInteractable(isSignedIn || isAndroid);
        ShowName(*_facebookUserName, isLoggedIn, FacebookHandler::UserName());
        _facebookButtonText->SetAlias(isLoggedIn ? "disconnect" : "connect");
        _facebookButton->SetInteractable(true);
        _platformDescription->SetActive(!isSignedIn && !isLoggedIn);
    }

    void OnPlatformButtonClick() {
        if (GamingService::IsAuthorized()) return GamingService::ShowAchievementsUI();
        _platformButton->SetInteractable(false);
        GamingService::Authorize([rows = Weak(this)](bool success) {
            if (rows) rows->OnPlatformLoginResult(success);
        });
    }

    void OnPlatformLoginResult(bool success) {
        if (!success) return _platformButton->SetInteractable(true);
        Game::Settings().SetGoogleAuthNeeded(true);
        StartWith(common::GOOGLE_PLAY);
    }

    void OnFacebookButtonClick() {
        if (FacebookHandler::IsLoggedIn()) {
            FacebookHandler::LogOut();
            SFSProfileRoster::SetAuthType(common::FB, false);
            return ShowAccounts();
        }
        _facebookButton->SetInteractable(false);
        FacebookHandler::OnLoginResult().Add(this, &SignInRows::OnFBLoginResult);
        FacebookHandler::LogIn();
    }

    void OnFBLoginResult(bool success) {
        FacebookHandler::OnLoginResult().RemoveAll(this);
        success ? StartWith(common::FB) : _facebookButton->SetInteractable(true);
    }

    static void StartWith(common::AuthType type) {
        SFSProfileRoster::SetAuthType(type, true);
        Game::Reinit->StartReinit();
    }

    Weak<TovikUIButton> _platformButton, _facebookButton;
    Weak<TovikUIText> _platformButtonText, _platformUserName, _facebookButtonText, _facebookUserName;
    Weak<Object> _platformDescription;
};

const Registered<SignInRows> registeredSignInRows("SignInRows");

}  // namespace
}  // namespace client
