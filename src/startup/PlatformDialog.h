#pragma once

#include <functional>
#include <string>

// A message that can be shown whatever has failed: in the game's own popup, which the game is delivered with, or else
// in the system's box. It takes the place of an earlier one.
namespace client::PlatformDialog {

struct Button {
    std::string key;               // Of its text.
    std::function<void()> action;  // Runs in a later frame.
};

struct Message {
    std::string key;
    std::string detail = {};  // Stands for {0} in the text, as it is.
    std::string titleKey = "error";
};

void Show(const Message& message, Button positive);  // However it is closed, the action runs.
void Show(const Message& message, Button positive, Button negative);
void Dismiss();

}  // namespace client::PlatformDialog
