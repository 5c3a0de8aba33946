#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// Matches for those who work on the viewer. Both are played as replays: nothing of them reaches the server.
namespace client::playtest {

// The two sides of the match that is being lined up, every man with these perks at their best. `times`: "halves",
// "extra-time" or "shoot-out".
void StartDebugMatch(std::string_view times, int seed, const std::string& perks);

// One that a player has kept, or sent to support. Throws for a file that is none.
void StartDebugMatchFromReplay(const std::filesystem::path& file);

}  // namespace client::playtest
