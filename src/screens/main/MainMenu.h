#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"

namespace client {

class NotificationIcon;
class TovikUIButton;

// The menu that slides in from the left. Its buttons act by their names; one that leads to a web page is there only if
// the settings give that page an address.
class MainMenu : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    bool Opened() const { return _opened; }
    void SetOpened(bool opened);
    void HideInstantly();

    Event<> OnChoice;  // Before the button acts.

    static void SetReferralsNotification(int& red, int& green, std::string& text);
    static void FollowReferrals(NotificationIcon& badge, bool follows);

private:
    void OnButtonClick(const std::string& name);
    void ShowAt(float opened);

    std::vector<Weak<TovikUIButton>> _buttons;
    Weak<NotificationIcon> _referralsNotification;
    Weak<CanvasGroup> _panel, _veil;
    bool _opened = false;
    float _shown = 0;
    TweenId _slide;
};

}  // namespace client
