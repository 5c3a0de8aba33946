#include "startup/GameEntry.h"

#include "app/EventManager.h"
#include "app/InternalSettings.h"
#include "app/ReinitHandler.h"
#include "app/TaskRunner.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/connection/AuthManager.h"
#include "app/connection/NetworkChecker.h"
#include "app/connection/NextAnswer.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "app/text/Localization.h"
#include "base/Random.h"
#include "match/Match.h"
#include "match/TimeGeneration.h"
#include "model/GameState.h"
#include "model/LoginToServices.h"
#include "model/QualityManager.h"
#include "model/TutorialController.h"
#include "platform/scene/Scenes.h"
#include "platform/system/Desktop.h"
#include "platform/ui/Slider.h"
#include "protocol/StorageCodes.h"
#include "protocol/Values.h"
#include "startup/LoadingProgressWindow.h"
#include "startup/PlatformDialog.h"
#include "tables/Parameters.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
// Nobody asks for the zone's welcome, so the watchdog cannot miss it.
constexpr double JOIN_ZONE_SECONDS = 20;

std::function<void()> WhileThere(GameEntry* entry, void (GameEntry::*method)()) {
    return [entry = Weak(entry), method] {
        if (entry) (*entry.*method)();
    };
}
}  // namespace

const Registered<GameEntry> registeredGameEntry("GameEntry");

void GameEntry::Describe(Description& d) {
    d.FIELDS(_progressBar, _progressBarLabel, _playerIdLabel, _tipsText, MainSceneName);
}

void GameEntry::StartAnew() {
    _keys = AuthManager::AllDeviceIDs();
    if (_keys.empty()) {
        if (const auto lost = AuthManager::DamagedKeyFile(); !lost.empty() && !Game::Reinit->ShowEndIfCome())
            return OfferNewClub("key_damaged", lost);
        _keys = {std::string()};
    }
    StartLoading();
}

void GameEntry::StartLoading() {
    StopAllTasks();
    Game::SFSVamraConnection->Disconnect();
    Game::OnReinit();
    if (Game::SoundManager) {
        Game::SoundManager->StopMusic();
        Game::SoundManager->StopBgSound();
    }
    _startTime = _lastStepTime = GetWorld().clock.RealNow();
    _progressBar->GetObject().SetActive(false);
    _playerIdLabel->GetObject().SetActive(false);
    if (const auto tips = Localization::GetAllAliasesContainPhrase("preloader_text_"); !tips.empty())
        _tipsText->SetAlias(tips[RandomInteger(0, static_cast<int>(tips.size()))]);

    if (Game::Reinit->ShowEndIfCome()) return;
    if (!ThisPlatform::Get().isNetworkThere()) return ShowRetryDialog("server_error");
    InitSdk();
    _checkInternet = StartTask(CheckInternet());
    StartTask(Loading());
}

// Until the log-in, from when on the watchdog notices.
Task GameEntry::CheckInternet() {
    do co_await RealSeconds(1);
    while (ThisPlatform::Get().isNetworkThere());
    Log(LogLevel::Info, "ShowInternetConnectionError");
    Game::SFSVamraConnection->Disconnect();
    ShowRetryDialog("server_error");
}

Task GameEntry::Loading() {
    const char* retryText = "bundles_download_error";
    try {
        co_await LoadContent();
        retryText = "login_error";
        co_await _connect.RequestBalancers();
        CompleteLoadingStep(LoadingStep::RequestBalancers);

        retryText = nullptr;
        co_await LoginToServices();
        CompleteLoadingStep(LoadingStep::LoginToServices);
        co_await LogIn();
        if (!Game::DetailedProfile()->terms_of_use_accepted()) co_await AcceptTermsOfUse();
        LoginToSDK();
        co_await Ask(ServerCmd::WorldTournamentSchedule);
        CompleteLoadingStep(LoadingStep::WorldTournamentSchedule);

        _sceneName = MainSceneName;
        co_await Restore();
        Log(LogLevel::Info,
            Format("All login operations completed in {0:0.000} s", GetWorld().clock.RealNow() - _startTime));
        Tutor().Init();
        co_await LoadingMain(_sceneName);
        if (_sceneName != MainSceneName) {  // The player is not locked out by a match that cannot be shown.
            Game::Match().ClearAll();
            co_await LoadingMain(MainSceneName);
        }
        throw std::runtime_error("the main scene cannot be loaded");
    } catch (const std::exception& error) {
        Log(retryText ? LogLevel::Warning : LogLevel::Exception, error.what());
        retryText ? ShowRetryDialog(retryText) : Fail("something_goes_wrong");
    }
}

Task GameEntry::LoadContent() {
    co_await _connect.Init();
    CompleteLoadingStep(LoadingStep::ConnectInit);

    struct Outcome {
        bool isDone = false;
        std::optional<std::string> error;
    };
    const auto outcome = std::make_shared<Outcome>();  // The download may outlive this task.
    LetScreenSleep(false);
    Game::BundlesManager->StartDownload(
        _connect.Parameters().IsApprovalBuild, [outcome] { outcome->isDone = true; },
        [outcome](const std::string& error) { outcome->error = error; }, this);
    while (!outcome->isDone && !outcome->error) co_await NextFrame();
    LetScreenSleep(true);
    if (outcome->error) throw std::runtime_error(*outcome->error);
    OnBundlesDownloaded();
    CompleteLoadingStep(LoadingStep::LoadBundles);
}

void GameEntry::OnBundlesDownloaded() {
    Game::SetParameters(std::make_unique<tables::Parameters>(
        [](const std::string& key) { return Game::AssetsManager().GetParameterJson(key); }));
    MatchEngine();  // Reads its texts, so that a mistake in them is told now and not at the first kick-off.
    Game::QualityManager().UpdateCurrentPreset();
    Game::BundlesManager->UnloadUnusedBundle("parameters");
    Localization::Reset(true);
    _progressBar->GetObject().SetActive(false);
    _progressBarLabel->SetAlias("loading_lbl");
    Game::GOPool->PreloadPrefabs();
}

Task GameEntry::LogIn() {
    SFSVamraConnection& connection = *Game::SFSVamraConnection;
    EventManager::AddEventListener(InGameEvent::OnConnectionError, this, &GameEntry::OnConnectionError);
    EventManager::AddEventListener(InGameEvent::OnConnectionLost, this, &GameEntry::OnConnectionLost);
    connection.Init();
    co_await Until([&connection] { return connection.IsConnected(); });
    CompleteLoadingStep(LoadingStep::Connection);

    EventManager::AddEventListener(InGameEvent::OnLogin, Game::NetworkChecker.Get(), &NetworkChecker::StartCheck);
    EventManager::AddEventListener(InGameEvent::OnLoginError, this, &GameEntry::OnLoginError);
    NextAnswer<vamra::SocialAccounts> accounts(ServerCmd::JoinZoneEvent);
    connection.RequestLoginAs(_keys.front());
    const Clock& clock = GetWorld().clock;
    for (const double end = clock.RealNow() + JOIN_ZONE_SECONDS; !accounts.hasCome;) {
        if (clock.RealNow() > end && connection.IsConnected()) Fail("login_error");
        co_await NextFrame();
    }
    StopTask(_checkInternet);
    CompleteLoadingStep(LoadingStep::JoinZone);

    _roster = std::make_unique<SFSProfileRoster>();
    _roster->OnChoiceNeeded.Do(this, [this](const std::vector<vamra::AuthTypeProfileLink>& clubs, bool deviceAuth) {
        Game::WindowsManager()
            .OpenWindow<LoadingProgressWindow>(PrefabNames::LoadingProgressWindow, clubs, deviceAuth)
            ->OnProfileChosen.Add(_roster.get(), &SFSProfileRoster::OnProfileChosen);
    });
    _roster->SelectProfile(*accounts.record);
    co_await Until([] { return Game::Inited(); });
    CompleteLoadingStep(LoadingStep::GetProfile);
    _playerIdLabel->GetObject().SetActive(true);
    _playerIdLabel->SetText("ID: " + ToText(Game::DetailedProfile()->profile_id()));
}

Task GameEntry::AcceptTermsOfUse() {
    NextAnswer answer(ServerCmd::AcceptTermsOfUse);
    const auto popup = Game::WindowsManager().OpenWindow<PopupInfoWindow>(PrefabNames::TermOfUse);
    popup->OnRightClick.Do(this, [](PopupInfoWindow&) {
        Game::ServerEventSystem().Request(ServerCmd::AcceptTermsOfUse, protocol::Bool(true));
    });
    co_await answer.Comes();
    Game::DetailedProfile()->set_terms_of_use_accepted(true);
    CompleteLoadingStep(LoadingStep::TermOfUse);
}

// If somebody has asked already, his answer serves as well.
Task GameEntry::Ask(ServerCmd command) {
    NextAnswer answer(command);
    if (!Game::ServerEventSystem().IsLocked(command)) Game::ServerEventSystem().Request(command);
    co_await answer.Comes();
}

// This component ends with its scene: the task returns only when the next one could not be read.
Task GameEntry::LoadingMain(std::string sceneName) {
    const Weak<Scenes::Loading> loading = GetWorld().Shared<Scenes>().LoadSlowly(sceneName);
    _progressBar->GetObject().SetActive(true);
    _progressBar->SetRange(0, 1);
    while (loading) {
        _progressBar->SetValue(loading->progress);
        co_await NextFrame();
    }
}

void GameEntry::CompleteLoadingStep(LoadingStep step) {
    const double now = GetWorld().clock.RealNow();
    Log(LogLevel::Info,
        Format("Loading: Step {0} completed in {1:0.000} s", ToText(step), now - std::exchange(_lastStepTime, now)));
}

void GameEntry::SetTotalAndCurrent(int current, int total, int64_t totalSize) {
    _progressBarLabel->SetAlias("loading_bundle_lbl");
    _progressBarLabel->Format(Format("{0}/{1}", current, total));
    _progressBar->SetRange(0, static_cast<float>(totalSize));
}

void GameEntry::OnLoadProgress(float downloadedSize) {
    _progressBar->GetObject().SetActive(true);
    _progressBar->SetValue(downloadedSize);
}

// Nothing is connected yet, so the scene can stay.
void GameEntry::ShowRetryDialog(const std::string& textKey) {
    if (Game::Reinit->ShowEndIfCome()) return;
    _progressBar->GetObject().SetActive(false);
    PlatformDialog::Show({textKey}, {"retry", WhileThere(this, &GameEntry::StartAnew)});
    StopAllTasks();
}

void GameEntry::OnConnectionLost() {
    Game::Reinit->InBackgroundDelay ? Game::Reinit->StartReinit() : Fail("login_error");
}

// The device may have been with other servers before, and have a key from each.
void GameEntry::OnKeyRefused(int code, const std::string& place) {
    StopAllTasks();
    if (code == protocol::CLUB_DAMAGED)
        return PlatformDialog::Show({"club_damaged", place}, {"retry", WhileThere(this, &GameEntry::StartAnew)});
    _keys.erase(_keys.begin());
    if (_keys.empty()) return OfferNewClub("club_missing", place);
    GoDelayed(this, 0, [this] { StartLoading(); });
}

void GameEntry::OfferNewClub(const std::string& textKey, const std::string& place) {
    _keys = {std::string()};
    PlatformDialog::Show({textKey, place}, {"retry", WhileThere(this, &GameEntry::StartAnew)},
                         {"found_new_club", WhileThere(this, &GameEntry::StartLoading)});
}

void GameEntry::Fail(const std::string& textKey) {
    StopAllTasks();
    Game::NetworkChecker->StopCheck();
    Game::SFSVamraConnection->Disconnect();
    Game::Reinit->ShowError(textKey);
}

void GameEntry::OnLoginError(const CallEventArgs& event) {
    const int code = event.Get<int>();
    if (code == protocol::UNKNOWN_KEY || code == protocol::CLUB_DAMAGED)
        return OnKeyRefused(code, Game::SFSVamraConnection->LoginRefusal());
    if (code != common::INVALID_CLIENT_SERVER_PROTOCOL_VERSION) return Fail("login_error");
    const std::string page = Game::InternalSettings().Paths.LinkToStore;
    if (page.empty()) return Fail("version_error");  // The button could lead nowhere else.

    StopAllTasks();
    const auto popup =
        WindowsManager::OpenPopup("version_error", [page] { OpenAddress(page); },
                                  {.backIsActive = false, .persistent = true, .openSound = ResourceNames::NopeSound});
    popup->SetHeader("update_available");
    popup->RightButtonText().SetAlias("update_button");
    popup->CloseOnButtonClick = false;
}

}  // namespace client
