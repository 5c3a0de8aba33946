#pragma once

#include <sys/types.h>
#include <functional>
#include <string>
#include <vector>

namespace server {

// Starts the game and stays until it ends. The game gets in its environment:
//
//   TOVIK_SERVER    host and port of the web side
//   TOVIK_LIFELINE  descriptors with blanks between them. First a pipe that ends when no server will answer any more,
//                   after the key of a text that says why, a new line, and a detail. Then the server's sockets: the
//                   game only holds them, so that nobody can take the server's place and be sent the player's key.
//                   Last the mark of a FolderLock.
class Keeper {
public:
    // Program and arguments, and the descriptors that it holds. Throws std::runtime_error when it cannot be started.
    Keeper(char** game, const std::vector<int>& held);

    // Runs `serve` in a process of its own, and again whenever that ends or hangs, unless it keeps doing so: each
    // second it must call `SignOfLife`. Both return the game's exit code.
    int KeepServing(const std::function<int()>& serve);
    static void SignOfLife();  // Only within `serve`.
    int GiveUp(const std::string& textKey, const std::string& detail);

private:
    pid_t StartServer(const std::function<int()>& serve) const;
    static void End(pid_t server);
    bool WaitForEndOf(pid_t server);  // false: the game has ended instead.

    pid_t _game = 0;
    int _lifeline = -1;
    int _exitCode = 1;
};

}  // namespace server
