#pragma once

#include "platform/input/PointerEvents.h"
#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/MainScreenParts.h"

namespace client {

// One button of the bottom menu. This one leads home; being chosen or not, it hears every click.
class MainBottomMenuButton : public ToggleGroupItem, public PointerClickHandler {
public:
    void Describe(Description& d) override;
    void OnPointerClick(PointerEventData& data) override;
    void OnToggleChange(bool selected) override;
    client::NotificationIcon& NotificationIcon() const { return *_notificationIcon; }

    Event<> OnClick;

protected:
    virtual bool Go();  // false: the player is there already.

private:
    Weak<client::NotificationIcon> _notificationIcon;
    Weak<RectTransform> _picture;
    TweenId _hop;
};

// The way to the game's main places; each button has a badge that tells what waits there.
class MainBottomMenu : public Component, public IBottomMenu {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void SetFullState(bool full) override;
    void SetToggle(PrefabNames window, bool checkForHome) override;
    void SelectHome() override;
    void HideWithAnimation() override { Slide(false); }
    void ShowWithAnimation() override { Slide(true); }
    void UpdateHomeNotification() override;

    static void ClearNotificationsCache();

private:
    void Slide(bool opened);
    void ShowAt(float opened);
    void SetUpBadges();
    void OnTimerTick();
    void OnTransferButtonClick();
    void OnTournamentsButtonClick();

    Weak<MainBottomMenuButton> _homeButton, _teamButton, _transferButton, _tasksButton, _tournamentsButton,
        _playMatchButton;
    Weak<CanvasGroup> _bar;
    bool _opened = true;
    float _shown = 1;
    TweenId _slide;
};

}  // namespace client
