#include "app/services/OutsideServices.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/ReinitHandler.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/Platform.h"
#include "app/services/TovikLogger.h"
#include "app/text/Localization.h"
#include "platform/scene/World.h"
#include "platform/system/Desktop.h"
#include "platform/system/Device.h"
#include "protocol/Values.h"

namespace client {

namespace {
constexpr auto OFFERWALL_PLACEMENT = "offerwall";

struct ServicesState : Target {
    explicit ServicesState(World&) {}
    static ServicesState& Get() { return Game::World().Shared<ServicesState>(); }

    void OnTokenReceived(const std::string& token) {
        ThisPlatform::Get().attribution->SetUninstallToken(pushToken = token);
    }
    void OnMessageReceived(const std::string& sender) { Log(LogLevel::Info, "Received a new message from: " + sender); }

    void didReceiveConversionData(const std::string& data) {
        ServerEventSystem& server = Game::ServerEventSystem();
        if (data.empty() || !Game::Profile() || Game::LoginNotifications().apps_flyer_confirm() ||
            server.IsLocked(ServerCmd::AppsFlyerAds))
            return;
        server.Add(ServerCmd::AppsFlyerAds, this, &ServicesState::OnConversionSended);
        server.Request(ServerCmd::AppsFlyerAds, protocol::Text(data));
    }
    void didReceiveConversionDataWithError(const std::string& error) {
        Log(LogLevel::Info, "AppsFlyerHandler:: got conversion data error = " + error);
    }
    void OnConversionSended() {
        Game::ServerEventSystem().Remove(this);
        Game::LoginNotifications().set_apps_flyer_confirm(true);
    }

    // A language's folder is called by its code.
    void SetSdkLanguage() {
        if (const LanguageParams* language = Localization::GetLanguageParam(Localization::Language()))
            ThisPlatform::Get().support->SetLanguage(std::filesystem::path(language->Path).filename());
    }

    bool areReportsStarted = false, isAttributionStarted = false, isSupportInstalled = false;
    std::string pushToken;
    int64_t offerwallUser = 0;
};
}  // namespace

void InitSdk() {
    FacebookHandler::Init();
    GamingService::Init();
}

void TapjoyHandler::Init(const std::string& key) {
    OfferwallSdk& library = *ThisPlatform::Get().offerwall;
    if (!library.IsAvailable() || IsConnected()) return;
    if (key.empty()) return Log(LogLevel::Error, "Tapjoy key is empty");
    library.Connect(key, [](bool success) {
        Log(LogLevel::Info, success ? "TapjoyHandler Handle Connect Success" : "TapjoyHandler Handle Connect Failure");
        if (const int64_t user = ServicesState::Get().offerwallUser) SetUserID(user);
    });
}

// Offers that are taken without it are paid to nobody.
void TapjoyHandler::SetUserID(int64_t profileId) {
    ServicesState::Get().offerwallUser = profileId;
    if (IsConnected()) ThisPlatform::Get().offerwall->SetUserId(ToText(profileId));
}

bool TapjoyHandler::IsConnected() { return ThisPlatform::Get().offerwall->IsConnected(); }

void TapjoyHandler::ShowOfferwall() {
    if (!IsConnected())
        return Log(LogLevel::Warning, "TapjoyHandler Offerwall dont work on this platform or not connected");
    if (Game::Preloader) Game::Preloader->Show();
    ThisPlatform::Get().offerwall->RequestContent(OFFERWALL_PLACEMENT, [](bool isAvailable) {
        if (Game::Preloader) Game::Preloader->Hide();
        if (!isAvailable) return Log(LogLevel::Info, "TapjoyHandler Content for offerwall not available");
        Game::Reinit->CancelReinit = true;
        ThisPlatform::Get().offerwall->ShowContent(OFFERWALL_PLACEMENT);
    });
}

void HelpshiftHandler::Init() {
    ServicesState& state = ServicesState::Get();
    if (state.isSupportInstalled || !ThisPlatform::Get().support->Install()) return;
    state.isSupportInstalled = true;
    state.SetSdkLanguage();
    Localization::LanguageSwitched.Add(&state, &ServicesState::SetSdkLanguage);
}

void HelpshiftHandler::Login(int64_t profileId, const std::string& name, const std::string& email) {
    if (!ServicesState::Get().isSupportInstalled) return;
    ThisPlatform::Get().support->LogOut();
    ThisPlatform::Get().support->LogIn(ToText(profileId), name, email);
}

void HelpshiftHandler::ShowFAQ() {
    if (!ServicesState::Get().isSupportInstalled) return void(OpenAddress(Game::InternalSettings().Paths.Support));
    Game::Reinit->CancelReinit = true;
    ThisPlatform::Get().support->ShowFaq({"todo segment"});
}

void FirebaseHandler::Init(int64_t profileId) {
    ReportsSdk& library = *ThisPlatform::Get().reports;
    ServicesState& state = ServicesState::Get();
    if (!library.IsAvailable() || std::exchange(state.areReportsStarted, true)) return;
    library.CheckDependencies([&library, &state, profileId](const std::string& missing) {
        state.areReportsStarted = missing.empty();
        if (!missing.empty()) return Log(LogLevel::Error, "Could not resolve all Firebase dependencies: " + missing);
        library.OnToken.Add(&state, &ServicesState::OnTokenReceived);
        library.OnMessageFrom.Add(&state, &ServicesState::OnMessageReceived);
        library.SetUserId(ToText(profileId));
        TovikLogger::Reports = ThisPlatform::Get().reports;
    });
}

bool FirebaseHandler::CrashliticsInited() { return TovikLogger::Reports.load() != nullptr; }
const std::string& FirebaseHandler::Token() { return ServicesState::Get().pushToken; }

// The logger reports it.
void FirebaseHandler::LogException(const std::string& message) { Log(LogLevel::Exception, message); }

void AppsFlyerHandler::Init() {
    AttributionSdk& library = *ThisPlatform::Get().attribution;
    ServicesState& state = ServicesState::Get();
    if (std::exchange(state.isAttributionStarted, true)) return;
    library.OnConversionData.Add(&state, &ServicesState::didReceiveConversionData);
    library.OnConversionError.Add(&state, &ServicesState::didReceiveConversionDataWithError);
    library.Start(Game::InternalSettings().Settings.AttributionKey, std::string(APPLICATION_IDENTIFIER));
}

void AppsFlyerHandler::TrackEventCompletedTutorial() {
    ThisPlatform::Get().attribution->TrackEvent("af_tutorial_completion", {{"af_content_type", "Tutorial_end"}});
}

void TrackingEventHelper::TrackEventCompletedTutorial() {
    FacebookHandler::TrackEventCompletedTutorial();
    AppsFlyerHandler::TrackEventCompletedTutorial();
}

void AppReviewService::Request() { OpenAddress(Game::InternalSettings().Paths.PlayMarket); }

}  // namespace client
