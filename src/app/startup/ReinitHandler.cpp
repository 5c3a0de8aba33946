/*
 * Restarts the game by way of an intermediate scene. An error reported by the ServerEventSystem
 * leads to ShowError, whose button calls StartReinit; that loads "Reinit", where ReinitGame clears
 * up and then loads "Login".
 */
#include "app/startup/ReinitHandler.h"

#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/PlatformDialog.h"
#include "platform/scene/Search.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
// The scene "Reinit". The last scene is gone by now.
class ReinitGame : public Component {
public:
    void Awake() override {
        Log(LogLevel::Info, "------------------ Reinit game ----------------------------");
        // Disconnecting and resetting happen in Awake, so both are done before Start asks for the
        // login scene.
        Game::SFSVamraConnection->Disconnect();
        Game::OnReinit();
    }
    void Start() override {
        Log(LogLevel::Info, "------------------ Reinit done ----------------------------");
        Game::SceneLoader().LoadScene("Login", true);
    }
};
const Registered<ReinitGame> registeredReinitGame("ReinitGame");
}  // namespace

const Registered<ReinitHandler> registeredReinitHandler("ReinitHandler");

void ReinitHandler::Awake() {
    Game::Reinit = this;
    Game::ServerEventSystem().OnUnheardError.Do(
        this, [this](ServerCmd, const SFSProtocolResponse&) { ShowError("something_goes_wrong"); });
}

void ReinitHandler::StartReinit() {
    // Tasks of the entry object are stopped first, so that they do not carry on into the restart.
    // Without such an object the scene is simply loaded.
    if (const Object* entry = FindByTag(GetWorld(), "GameEntry"))
        for (const auto& component : entry->Components()) component->StopAllTasks();
    Game::SceneLoader().LoadScene("Reinit", false);
}

void ReinitHandler::ShowError(const std::string& textKey) {
    if (Game::Preloader) Game::Preloader->Hide();
    const auto restart = [] { Game::Reinit->StartReinit(); };
    // When no popup can be opened, the same restart hangs on the dialog's "retry" button.
    if (!WindowsManager::OpenPopup(textKey, restart,
                                   {.backIsActive = false, .persistent = true, .openSound = ResourceNames::NopeSound}))
        PlatformDialog::Show("error", textKey, "retry", restart);
}

}  // namespace client
