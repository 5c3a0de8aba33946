#pragma once

#include "ui/windows/Window.h"

#include <common.pb.h>

namespace client {

// At a phone's first start: with the social login, or as a guest.
class LoginTypeWindow : public Window {
public:
    void Describe(Description& d) override;

    Event<common::AuthType> OnChoiceComplete;  // FB or NONE.

private:
    void OnFBClick();
    void OnLoginToFB(bool success);
    void OnGuestClick() { Complete(common::NONE); }
    void Complete(common::AuthType type);
};

}  // namespace client
