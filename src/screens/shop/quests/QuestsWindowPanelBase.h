#pragma once

#include "platform/scene/Component.h"

namespace client {

class MenuTabButton;

// A page of the quests window.
class QuestsWindowPanelBase : public Component {
public:
    void Describe(Description& d) override;
    void OnDisable() override;  // Ends all its listening.

    virtual void Init(bool resetScroll) = 0;  // At every opening of the window.
    virtual void OnOpenPanel() { _isOpened = true; }
    virtual void OnClosePanel() { _isOpened = false; }

protected:
    Weak<MenuTabButton> _menuButton;
    bool _isOpened = false;
};

}  // namespace client
