#pragma once

#include "base/Namespaces.h"

#include <string_view>

namespace client {

// The places of the game by the keys that tables and server use for them, such as a quest's target: "SHOP_PACKS".
class WindowsUtils {
public:
    static bool IsValid(std::string_view key);      // Exactly, in capitals.
    static void GoToTarget(std::string_view name);  // Closes all windows first. An unknown key does nothing.
    static void OpenWindow(std::string_view name);  // In any case of letters, and over what is open.
    static bool IsBlockedByPvPTournaments(std::string_view key);
};

}  // namespace client
