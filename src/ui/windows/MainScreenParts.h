#pragma once

#include "app/assets/PrefabNames.h"

#include <glm/vec3.hpp>

#include <functional>
#include <optional>

// What windows and their manager ask of the main screen. Each is a component of the scene, named to its CanvasHolder,
// and none is there in another scene: `if (const auto hud = Game::WindowsManager().HUD) hud->EnableMedkits(true);`
namespace client {

class IMainHud {
public:
    virtual ~IMainHud() = default;
    virtual void HideItemsNow() = 0;  // At once: a window covers the club's base.
    virtual void FadeInItems() = 0;
    virtual void CloseMainMenu() = 0;

    virtual void FadeOutItems() {}  // The banners leave, and the menu button leads back.
    virtual void EnableMedkits(bool /*enable*/) {}
    virtual void ShopOpen() {}
    virtual void ShopClose() {}
    virtual void UpdateShopButtonNotification() {}
};

class IBottomMenu {
public:
    virtual ~IBottomMenu() = default;
    virtual void SetFullState(bool full) = 0;
    virtual void SetToggle(PrefabNames window, bool checkForHome) = 0;  // The window's button, or else home.
    virtual void SelectHome() = 0;

    virtual void HideWithAnimation() {}
    virtual void ShowWithAnimation() {}
    virtual void UpdateHomeNotification() {}  // The player has looked at a finished construction.
};

// Lies anywhere below the HUD, and comes and goes with the view of the club's base.
class IMainBanner {
public:
    virtual ~IMainBanner() = default;
    virtual void UpdateBanner() = 0;
    virtual void Hide(bool instantly, bool removeListeners) = 0;
};

// The camera over the club's base. It enters itself as WindowsManager::BaseCamera when it wakes.
class IBaseCamera {
public:
    virtual ~IBaseCamera() = default;
    virtual void ResetCameraPosition() = 0;
    virtual void FocusBuilding(int id) = 0;  // Centres on it and opens its window, if it stands in the scene.

    // Flies home, or to that point of the ground. The action runs only if this flight ends.
    virtual void UnFocus(std::optional<glm::vec3> /*pos*/ = {}, std::function<void()> /*onMoveComplete*/ = {}) {}
    virtual void SetTakesPointer(bool /*takes*/) {}  // false: neither gestures nor taps reach it, or the buildings.
};

}  // namespace client
