#include "app/assets/SceneLoader.h"

#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/startup/ReinitHandler.h"
#include "model/GameState.h"
#include "model/competitions/PvPTournamentManager.h"
#include "platform/scene/Scenes.h"
#include "platform/system/Desktop.h"
#include "ui/windows/WindowsManager.h"

#include <malloc.h>

namespace client {

void SceneLoader::LoadScene(const std::string& sceneName, bool withUnloadResources) {
    if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
    Game::WindowsManager().OnSceneClose();
    Game::World().tasks.StopAll(this);
    Game::World().tasks.Start(this, Load(sceneName, withUnloadResources));
}

// Scenes are exchanged at the very end of a frame.
Task SceneLoader::Load(std::string sceneName, bool withUnloadResources) {
    constexpr double SETTLING_SECONDS = 3;
    Scenes& scenes = Game::World().Shared<Scenes>();
    if (withUnloadResources) {
        scenes.Load("UnloadAllResources");
        co_await EndOfFrame();
        co_await NextFrame();
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
        malloc_trim(0);  // What the last scene held is free by now, but still counts as this program's.
    }
    const bool awaitsOpponents = Game::Inited() && Game::State().PvPTournamentManager().IsInTournament();
    if (sceneName == "Viewer 3D" || !awaitsOpponents) LetScreenSleep(sceneName != "Viewer 3D");
    scenes.Load(sceneName);
    co_await EndOfFrame();
    co_await NextFrame();
    if (scenes.ActiveName() != sceneName && Game::Reinit) Game::Reinit->ShowError("something_goes_wrong");
    co_await RealSeconds(SETTLING_SECONDS);
    malloc_trim(0);  // What loading has needed.
}

}  // namespace client
