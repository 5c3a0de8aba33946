#pragma once

#include <filesystem>
#include <optional>

namespace server {

// Keeps a folder of clubs for this process and its children until the last of them has ended: two servers would
// overwrite each other's clubs. What still hangs there behind a game that has ended is given a moment, then ended.
// Returns a descriptor for the game; nullopt: another game is there. Throws std::system_error when the folder cannot be
// opened.
std::optional<int> LockFolder(const std::filesystem::path& folder);

void MarkGame(int descriptor);         // From now on it tells others of a game, as long as anybody holds it.
void LeaveMarkToGame(int descriptor);  // The same, once the game has it: then this process holds it no more.

}  // namespace server
