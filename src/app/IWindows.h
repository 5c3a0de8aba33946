#pragma once

#include "app/WindowArgs.h"
#include "app/assets/PrefabNames.h"

namespace client {

// What the folders below `ui` ask of the windows. The window manager answers.
//
//   Game::Windows().Open(PrefabNames::LeagueChangeWindow);
class IWindows {
public:
    virtual ~IWindows() = default;

    template <class... Args>
    void Open(PrefabNames name, Args&&... args) {
        AskToOpen(name, WindowArgs::Of(std::forward<Args>(args)...));
    }
    // After those that wait already.
    template <class... Args>
    void OpenInTurn(PrefabNames name, Args&&... args) {
        AskForTurn(name, WindowArgs::Of(std::forward<Args>(args)...));
    }
    // It is shown when its scene comes to it.
    template <class... Args>
    void OpenInScene(const std::string& sceneName, PrefabNames name, Args&&... args) {
        AskForScene(sceneName, name, WindowArgs::Of(std::forward<Args>(args)...));
    }
    virtual void ShowMessage(const std::string& textKey) = 0;

    virtual void CloseWindows(bool selectHome) = 0;
    virtual void RemoveFromStack(const std::string& sceneName, const std::vector<PrefabNames>& names) = 0;
    virtual void ClearStack(const std::string& sceneName) = 0;

protected:
    virtual void AskToOpen(PrefabNames name, const WindowArgs& args) = 0;
    virtual void AskForTurn(PrefabNames name, const WindowArgs& args) = 0;
    virtual void AskForScene(const std::string& sceneName, PrefabNames name, const WindowArgs& args) = 0;
};

}  // namespace client
