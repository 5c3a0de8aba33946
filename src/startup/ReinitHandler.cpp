#include "app/ReinitHandler.h"

#include "app/Game.h"
#include "app/TaskRunner.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/connection/NetworkChecker.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "model/Settings.h"
#include "platform/scene/Application.h"
#include "platform/scene/Search.h"
#include "protocol/StorageCodes.h"
#include "startup/PlatformDialog.h"
#include "ui/hints/Tooltips.h"
#include "ui/windows/WindowsManager.h"

#include <fcntl.h>
#include <unistd.h>

namespace client {

namespace {
// The scene "Reinit". The last scene is gone by now.
class ReinitGame : public Component {
public:
    void Awake() override {
        Log(LogLevel::Info, "------------------ Reinit game ----------------------------");
        Game::SFSVamraConnection->Disconnect();
        Game::OnReinit();
    }
    void Start() override {
        TaskRunner::Clear();
        Log(LogLevel::Info, "------------------ Reinit done ----------------------------");
        Game::SceneLoader().LoadScene("Login", true);
    }
};
const Registered<ReinitGame> registeredReinitGame("ReinitGame");

void RestartGame() { Game::Reinit->StartReinit(); }
void QuitGame() { Game::World().Shared<Application>().Quit(); }

void StopStartUp() {
    if (const Object* entry = FindByTag(Game::World(), "GameEntry"))
        for (const auto& component : entry->Components()) component->StopAllTasks();
}

// So that no other message takes the place of the one that follows.
void StopPlaying() {
    StopStartUp();
    if (Game::Preloader) Game::Preloader->Hide();
    if (Game::NetworkChecker) Game::NetworkChecker->StopCheck();
    if (Game::SFSVamraConnection) Game::SFSVamraConnection->Disconnect();
}

// The local server that started the game left it a pipe, and its sockets to hold. Nothing that the game starts gets
// them. -1: there is none.
int TakeLifeline() {
    const char* descriptors = std::getenv("TOVIK_LIFELINE");
    int pipe = -1;
    for (const std::string_view word : Split(descriptors ? descriptors : "", ' ')) {
        const int descriptor = static_cast<int>(ReadInteger(word).value_or(-1));
        if (fcntl(descriptor, F_SETFD, FD_CLOEXEC) == 0 && pipe < 0) pipe = descriptor;
    }
    if (descriptors) unsetenv("TOVIK_LIFELINE");
    return fcntl(pipe, F_SETFL, O_NONBLOCK) == 0 ? pipe : -1;
}

class Restarter : public ReinitHandler {
public:
    void Awake() override;

    void StartReinit() override;
    void ShowError(const std::string& textKey) override;
    void ShowCannotSave(const std::string& fileAndReason) override;
    void EndWith(const std::string& textKey, const std::string& detail) override;
    bool ShowEndIfCome() override;

private:
    Task WatchLifeline(int pipe);
    void OnPause();
    void OnResume();
    void CheckSignOut();

    std::optional<PlatformDialog::Message> _end;
    bool _inBackground = false, _gameServiceAuthorized = false;
    Moment _backgroundTime = 0;
    Tasks::Id _delay;
};
const Registered<Restarter> registeredRestarter("ReinitHandler");

void Restarter::Awake() {
    Game::Reinit = this;
    Game::ServerEventSystem().OnUnheardError.Do(this, [this](ServerCmd, const SFSProtocolResponse& refusal) {
        if (refusal.Code == vamra::PROFILE_LOCKED_FOR_MAINTENANCE)
            return PlatformDialog::Show({"profile_maintenance"}, {"leave_game", QuitGame});
        refusal.Code == protocol::CANNOT_SAVE ? ShowCannotSave(refusal.Message) : ShowError("something_goes_wrong");
    });
    Game::ServerEventSystem().OnTooLate.Do(this, [] { ShowTooltip("too_late"); });
    GetWorld().Shared<Application>().OnBackground.Do(this, [this](bool isPaused) {
        if (ThisPlatform::Get().IsPhone()) isPaused ? OnPause() : OnResume();
    });
    GetWorld().Shared<Application>().OnPicturesLost.Add(this, &ReinitHandler::StartReinit);
    if (const int pipe = TakeLifeline(); pipe >= 0) StartTask(WatchLifeline(pipe));
}

void Restarter::StartReinit() {
    StopStartUp();
    Game::SceneLoader().LoadScene("Reinit", false);
}

void Restarter::ShowError(const std::string& textKey) {
    if (ShowEndIfCome()) return;
    if (Game::Preloader) Game::Preloader->Hide();
    if (!WindowsManager::OpenPopup(textKey, RestartGame,
                                   {.backIsActive = false, .persistent = true, .openSound = ResourceNames::NopeSound}))
        PlatformDialog::Show({textKey}, {"retry", RestartGame});
}

void Restarter::ShowCannotSave(const std::string& fileAndReason) {
    if (ShowEndIfCome()) return;
    StopPlaying();
    PlatformDialog::Show({"cannot_save", fileAndReason}, {"retry", RestartGame}, {"leave_game", QuitGame});
}

void Restarter::EndWith(const std::string& textKey, const std::string& detail) {
    _end = {textKey, detail};
    ShowEndIfCome();
}

bool Restarter::ShowEndIfCome() {
    if (!_end) return false;
    StopPlaying();
    PlatformDialog::Show(*_end, {"leave_game", QuitGame});
    return true;
}

// It ends when no server will answer any more, after the key of a text that says why, a new line, and a detail.
Task Restarter::WatchLifeline(int pipe) {
    std::string words;
    char bytes[512];
    for (ssize_t count; (count = read(pipe, bytes, sizeof bytes)) != 0;) {
        if (count > 0)
            words.append(bytes, static_cast<size_t>(count));
        else
            co_await RealSeconds(0.25);
    }
    co_await NextFrame();  // It may have ended before there is anything to show a message on.
    const size_t lineEnd = words.find('\n');
    if (lineEnd == words.npos)
        EndWith("server_ended", {});
    else
        EndWith(words.substr(0, lineEnd), words.substr(lineEnd + 1));
}

void Restarter::OnPause() {
    StopTask(_delay);
    _gameServiceAuthorized = GamingService::IsAuthorized();
    InBackgroundDelay = _inBackground = !std::exchange(CancelReinit, false) && Game::Profile();
    _backgroundTime = Now();
}

void Restarter::OnResume() {
    const PlatformKind kind = ThisPlatform::Get().kind;
    if (kind == PlatformKind::Android) GoDelayed(this, 1, [this] { CheckSignOut(); });

    const Moment away = Now() - _backgroundTime;
    if (std::exchange(_inBackground, false) && (away < 0 || away > TimeToReinit * 1000) && Game::Profile()) {
        InBackgroundDelay = false;
        return StartReinit();
    }
    if (kind == PlatformKind::IPhone && !_gameServiceAuthorized)
        GamingService::Authorize([](bool success) {
            if (success) RestartGame();
        });
    _delay = GoDelayed(this, 5, [this] { InBackgroundDelay = false; });
}

// The player may have signed out on the service's own screen.
void Restarter::CheckSignOut() {
    if (!_gameServiceAuthorized || GamingService::IsAuthorized()) return;
    _gameServiceAuthorized = false;
    Game::Settings().SetGoogleAuthNeeded(false);
    StartReinit();
}
}  // namespace
}  // namespace client
