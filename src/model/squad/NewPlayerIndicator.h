#pragma once

namespace client {

class Player;

// A newcomer is marked on this device from his arrival until his card has been seen.
struct NewPlayerIndicatorController {
    static bool GetNewPlayerIndicatorState(const Player& player);
    static void MarkAsNew(const Player& player);
    static void MarkAsSeen(const Player& player);
};

}  // namespace client
