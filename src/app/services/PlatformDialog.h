#pragma once

#include <functional>
#include <string>

namespace client::PlatformDialog {

// A message with one button, by the keys of its texts, that can be shown whatever has failed: in the game's own popup,
// which the game is delivered with, or else in the system's box. However it is closed, `onClose` runs in a later frame.
void Show(const std::string& title, const std::string& message, const std::string& button,
          std::function<void()> onClose);

}  // namespace client::PlatformDialog
