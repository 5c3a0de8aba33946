#pragma once

#include "app/assets/PrefabNames.h"

namespace client {

// What the window manager asks of the main screen. Each is a component of the scene, named to its CanvasHolder.

class IMainHud {
public:
    virtual ~IMainHud() = default;
    virtual void HideItems() = 0;  // At once: a window covers the club's base.
    virtual void FadeItemsIn() = 0;
    virtual void CloseMainMenu() = 0;
};

class IBottomMenu {
public:
    virtual ~IBottomMenu() = default;
    virtual void SetFullState(bool full) = 0;
    virtual void SetToggle(PrefabNames window, bool checkForHome) = 0;  // The window's button, or else home.
    virtual void SelectHome() = 0;
};

// The camera over the club's base.
class IBaseCamera {
public:
    virtual ~IBaseCamera() = default;
    virtual void EnableUpdate(bool enable) = 0;
    virtual void ResetCameraPosition() = 0;
    virtual void FocusBuilding(int id) = 0;  // Centres on it and opens its window, if it stands in the scene.
};

}  // namespace client
