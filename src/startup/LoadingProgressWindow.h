#pragma once

#include "protocol/Fwd.h"
#include "ui/windows/Window.h"

namespace client {

// Lets the player choose whose progress is loaded, when his accounts lead to several clubs.
// Arguments: std::vector<vamra::AuthTypeProfileLink>, and whether the device has a club; if not, a new one is offered.
class LoadingProgressWindow : public Window {
public:
    void Describe(Description& d) override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override { Open(args); }

    Event<const vamra::AuthTypeProfileLink&> OnProfileChosen;

private:
    void AddPanel(const vamra::AuthTypeProfileLink& link);

    Weak<Object> _panels;
};

}  // namespace client
