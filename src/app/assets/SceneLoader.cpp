#include "app/assets/SceneLoader.h"

#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "app/assets/Preloader.h"
#include "platform/scene/Scenes.h"

#include <malloc.h>

namespace client {

void SceneLoader::LoadScene(const std::string& sceneName, bool withUnloadResources) {
    if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
    OnClose.Raise();
    Game::World().tasks.StopAll(this);
    Game::World().tasks.Start(this, Load(sceneName, withUnloadResources));
}

// Scenes are exchanged at the very end of a frame.
Task SceneLoader::Load(std::string sceneName, bool withUnloadResources) {
    Scenes& scenes = Game::World().Shared<Scenes>();
    if (withUnloadResources) {
        scenes.Load("UnloadAllResources");
        co_await EndOfFrame();
        co_await NextFrame();
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Logo);
        malloc_trim(0);  // What the last scene held is free by now, but still counts as this program's.
    }
    OnLoad.Raise(sceneName);
    scenes.Load(sceneName);
    co_await EndOfFrame();
    co_await NextFrame();
    if (scenes.ActiveName() != sceneName && Game::Reinit) Game::Reinit->ShowError("something_goes_wrong");
    co_await GiveMemoryBack();
}

Task GiveMemoryBack() {
    constexpr double SETTLING_SECONDS = 3;
    co_await RealSeconds(SETTLING_SECONDS);
    malloc_trim(0);
}

}  // namespace client
