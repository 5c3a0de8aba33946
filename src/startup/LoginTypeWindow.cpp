#include "startup/LoginTypeWindow.h"

#include "app/services/OutsideServices.h"

namespace client {

const Registered<LoginTypeWindow> registeredLoginTypeWindow("LoginTypeWindow");

void LoginTypeWindow::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(&LoginTypeWindow::OnFBClick, &LoginTypeWindow::OnGuestClick);
}

void LoginTypeWindow::OnFBClick() {
    if (!FacebookHandler::IsInitialized()) return Log(LogLevel::Info, "FB.IsInitialized == false");
    if (FacebookHandler::OnLoginResult().Add(this, &LoginTypeWindow::OnLoginToFB)) FacebookHandler::LogIn();
}

void LoginTypeWindow::OnLoginToFB(bool success) {
    FacebookHandler::OnLoginResult().RemoveAll(this);
    success ? Complete(common::FB) : Log(LogLevel::Warning, "Login to fb fail!!!");
}

void LoginTypeWindow::Complete(common::AuthType type) {
    std::exchange(OnChoiceComplete, {}).Raise(type);
    Close(true);
}

}  // namespace client
