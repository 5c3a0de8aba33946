#pragma once

#include <filesystem>
#include <optional>

// One server for a folder of clubs: two would overwrite each other's.
namespace server {

// Keeps the folder for this process until it ends. What still hangs there behind a game that has ended is given a
// moment, then ended. Returns a descriptor for the game; nullopt: another game is there. Throws std::system_error when
// nothing can be opened there.
std::optional<int> LockFolder(const std::filesystem::path& folder);

// For the process that serves, which may be a child of that one. false: another still does.
bool LockForServing(const std::filesystem::path& folder);

void MarkGame(int descriptor);  // From now on it tells others of a game, as long as anybody holds it.

}  // namespace server
