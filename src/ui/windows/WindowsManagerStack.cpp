#include "app/Game.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Scenes.h"
#include "ui/windows/CanvasHolder.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <algorithm>
#include <ranges>

// The stacks of windows, and how they go from scene to scene.
namespace client {

WindowsManager::Stack& WindowsManager::Of(const std::string& sceneName) {
    return sceneName == _world.Shared<Scenes>().ActiveName() ? _windowsStack : _stacks[sceneName];
}

bool WindowsManager::IsMainScene() const { return _world.Shared<Scenes>().ActiveName() == "Main"; }

void WindowsManager::AddToStack(const std::string& sceneName, WindowStackItem item) {
    Of(sceneName).push_back(std::make_shared<WindowStackItem>(std::move(item)));
}

void WindowsManager::AskToOpen(PrefabNames name, const WindowArgs& args) { OpenWindow(name, args); }
void WindowsManager::AskForTurn(PrefabNames name, const WindowArgs& args) {
    Game::WindowsQueue().AddWindow(name, true, args);
}
void WindowsManager::AskForScene(const std::string& sceneName, PrefabNames name, const WindowArgs& args) {
    AddToStack(sceneName, name, true, args);
}

void WindowsManager::RemoveFromStack(const std::string& sceneName, const std::vector<PrefabNames>& names) {
    for (const PrefabNames name : names) RemoveFirst(Of(sceneName), name);
}

void WindowsManager::RemoveFirst(Stack& stack, PrefabNames name) {
    const auto entry = std::ranges::find(stack, name, &WindowStackItem::Name);
    if (entry == stack.end()) return;
    if (const auto window = (*entry)->Instance; window && window->IsActive())
        window->Close(true);
    else
        stack.erase(entry);
}

bool WindowsManager::ContainsInStack(PrefabNames name) const {
    return std::ranges::find(_windowsStack, name, &WindowStackItem::Name) != _windowsStack.end();
}

void WindowsManager::ClearWindowStack() {
    const Stack stack = std::exchange(_windowsStack, {});
    for (const auto& item : stack | std::views::reverse) {
        if (!item->Instance) continue;
        if (item->Instance->IsActive()) CloseSilently(*item->Instance);
        item->Instance->OnWindowStackClear();
    }
}

void WindowsManager::AddStack(Stack stack, bool removePrevious) {
    if (removePrevious) ClearWindowStack();
    if (stack.empty()) return;
    if (_windowsStack.empty()) {
        SetBottomMenuFullState(true);
        BottomMenuSetToggle(stack.front()->Name, true);
    }
    size_t firstShown = stack.size() - 1;
    while (firstShown > 0 && !stack[firstShown]->FullScreen) --firstShown;
    _windowsStack.insert(_windowsStack.end(), stack.begin(), stack.begin() + static_cast<ptrdiff_t>(firstShown));
    for (size_t i = firstShown; i < stack.size(); ++i) OpenFromStack(*stack[i]);
    if (!HasOpenedWindow(false)) Unwind();  // None of them could be made.
}

client::CanvasHolder* WindowsManager::CanvasHolder() const { return _canvasHolder.Get(); }

void WindowsManager::SetCanvasHolder(client::CanvasHolder& holder) {
    if (_canvasHolder == &holder) return;
    _canvasHolder = &holder;
    HUD = holder.Hud ? holder.Hud->Get<IMainHud>() : nullptr;
    BottomMenu = holder.BottomMenu ? holder.BottomMenu->Get<IBottomMenu>() : nullptr;
    // What is still open was opened for this scene while it woke.
    for (const auto& window : std::exchange(_windows, {})) {
        if (!window) continue;
        if (Object& object = window->GetObject(); object.IsActive()) {
            object.SetParent(holder.RootPanel(), Object::Keep::STORED_VALUES);
            _windows.push_back(window);
        } else {
            object.Destroy();
        }
    }
    std::erase(_windowsOpened, nullptr);
    // Opened in the last scene's last moment: they went with it, and don't belong into this one.
    std::erase_if(_windowsStack, [](const auto& item) { return !item->Type.empty() && !item->Instance; });

    const Stack saved = _stacks[_world.Shared<Scenes>().ActiveName()];
    if (!saved.empty()) {
        if (holder.SaveStack())
            AddStack(saved, true);
        else
            OpenFromStack(*saved.back());
    }
    if (IsMainScene() && Game::Inited() && Game::State().Team().PlayersCount() == 0 && IsTutorialComplete()) {
        Log(LogLevel::Info, "[TutorialLog] Show generate team window");
        OpenWindow(PrefabNames::GenerateTeamWindow);
    }
    OnRootTransformSet.Raise();
}

void WindowsManager::OnSceneClose() {
    if (_canvasHolder && _canvasHolder->SaveStack()) {
        // One that the player has dismissed and that is still fading out must not come back.
        std::erase_if(_windowsStack, [](const auto& item) {
            return item->Instance && !item->Instance->IsActive() && item->Instance->GetObject().IsActive();
        });
        CloseWindowsSimple();
        _stacks[_world.Shared<Scenes>().ActiveName()] = std::exchange(_windowsStack, {});
    } else {
        CloseWindows(false);
    }
    _isMainScreenHide = false;
}

void WindowsManager::ClearStack() {
    _windowsStack.clear();
    _stacks.clear();
}

void WindowsManager::ClearAll() {
    // No scene takes these with it.
    for (const auto& window : std::exchange(_windows, {}))
        if (window && _persistentCanvas && window->GetObject().Parent() == _persistentCanvas.Get()) {
            window->GetObject().Destroy();
            std::erase(_windowsOpened, window);
        }
    ClearStack();
    OnRootTransformSet = {};
    OnAllWindowClose = {};
    DestroyPersistentPopup();
}

}  // namespace client
