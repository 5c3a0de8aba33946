#pragma once

#include "base/Namespaces.h"

#include <optional>
#include <string>
#include <vector>

// What the user's desktop does for the program. All of it may be called without a window.
namespace platform {

// Without a window the program has a clipboard of its own.
std::string ClipboardText();
void SetClipboardText(const std::string& text);

// Hands an "http://", "https://" or "mailto:" address to the user's program for it; others could start anything.
// false: it is refused, or there is no window.
bool OpenAddress(const std::string& address);

// The system's own message box, for when nothing of the game can be shown yet. It waits for the answer: the index of
// the button. nullopt: it was closed some other way, or there is no window; its text is logged then.
std::optional<size_t> ShowModalBox(const std::string& title, const std::string& message,
                                   const std::vector<std::string>& buttons);

void LetScreenSleep(bool may);

}  // namespace platform
