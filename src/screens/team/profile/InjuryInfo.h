#pragma once

#include "model/squad/Player.h"
#include "platform/ui/Image.h"

namespace client {

class TovikUIText;
class UIColorStyle;
class WindowButton;

// The kind of his injury, how long it lasts, and the button that ends it. Shown only while he has one.
class InjuryInfo : public Component {
public:
    void Describe(Description& d) override;
    void Init(PlayerPtr player);
    void DisablePanel();

private:
    void UpdateInjury();
    void OnTimerTick();
    void OnHealBtnClick();

    Weak<TovikUIText> _traumaTypeLbl, _timerLbl;
    Weak<UIColorStyle> _traumaLblStyle;
    Weak<Image> _injuryIcon;
    Weak<WindowButton> _healBtn;
    PlayerPtr _player;
};

}  // namespace client
