#pragma once

#include "app/Game.h"
#include "app/text/Localization.h"
#include "ui/windows/WindowsManager.h"

namespace client {

// The player in front of the windows, reading English: sees what was asked for, and answers popups.
class TestWindows : public Target {
public:
    TestWindows() {
        Localization::InitWith(Language::English);
        Game::WindowsManager().OnWindowAsked.Do(this, [this](PrefabNames name, const WindowArgs& args) {
            asked.push_back(name);
            arguments.push_back(args);
        });
    }

    PopupInfoWindow* Popup() const {  // The one on top, or nullptr.
        const WindowsManager& manager = Game::WindowsManager();
        for (Window* window :
             std::initializer_list<Window*>{manager.GetPersistentPopup().Get(), manager.GetCurrentPopup().Get()})
            if (window && window->IsActive()) return dynamic_cast<PopupInfoWindow*>(window);
        return nullptr;
    }
    std::string PopupKey() const { return Popup() ? Popup()->UiText().Alias() : ""; }

    // Both throw when there is no such popup. It is gone from the screen after a quarter of a second.
    void Confirm() { Weak(Popup())->RightButton().Press(); }
    void Decline() { Weak(dynamic_cast<PopupDialogWindow*>(Popup()))->LeftButton().Press(); }

    std::vector<PrefabNames> asked;  // In order, also those that have no template.
    std::vector<WindowArgs> arguments;
};

}  // namespace client
