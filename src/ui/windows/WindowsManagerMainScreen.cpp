#include "app/EventManager.h"
#include "platform/input/Input.h"
#include "ui/windows/WindowsManager.h"

// What windows do to the main screen: its bars, its camera and those who want to know.
namespace client {

namespace {
template <class Part>
void SetShown(const Weak<Part>& part, bool shown) {
    if (auto* component = dynamic_cast<Component*>(part.Get())) component->GetObject().SetActive(shown);
}
}  // namespace

void WindowsManager::SetShowHud(bool show) { SetShown(HUD, show); }
void WindowsManager::SetShowBottomMenu(bool show) { SetShown(BottomMenu, show); }

void WindowsManager::SetBottomMenuFullState(bool full) {
    if (BottomMenu) BottomMenu->SetFullState(full);
}
void WindowsManager::BottomMenuSetToggle(PrefabNames name, bool checkForHome) {
    if (BottomMenu) BottomMenu->SetToggle(name, checkForHome);
}
void WindowsManager::BottomMenuSelectHome() {
    if (BottomMenu) BottomMenu->SelectHome();
}
void WindowsManager::CloseMainMenu() {
    if (HUD) HUD->CloseMainMenu();
}

void WindowsManager::UpdateHUDAndBottom(HideElements hideType) {
    SetShowHud(hideType == HideElements::None || hideType == HideElements::Bottom);
    SetShowBottomMenu(hideType == HideElements::None || hideType == HideElements::Hud);
}

void WindowsManager::SetupForNoWindows(bool selectHome) {
    UpdateHUDAndBottom(HideElements::None);
    SetBottomMenuFullState(true);
    if (selectHome) {
        BottomMenuSelectHome();
        OnMainScreenShow();
    }
    OnAllWindowClose.Raise();
}

void WindowsManager::OnWindowOpen(bool hideCity) {
    if (hideCity) {
        if (!std::exchange(_isMainScreenHide, true)) EventManager::CallEvent(InGameEvent::MainScreenHide);
        if (HUD) HUD->HideItemsNow();
    }
    _world.Shared<Input>().multiTouch = false;
}

void WindowsManager::OnMainScreenShow() {
    if (std::exchange(_isMainScreenHide, false)) EventManager::CallEvent(InGameEvent::MainScreenShown);
    if (HUD && !HasOpenedWindow(false)) HUD->FadeInItems();
    _world.Shared<Input>().multiTouch = true;
}

}  // namespace client
