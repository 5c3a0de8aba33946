#pragma once

#include "server/link/Door.h"

#include <chrono>

namespace server {

class Game;

// The socket side: brings the clients' messages to the game. A packet that makes no sense, a client that says nothing
// or reads nothing: the line is closed with a message in the log.
Door::Welcome GameConnections(Game& game, std::chrono::milliseconds patience);

}  // namespace server
