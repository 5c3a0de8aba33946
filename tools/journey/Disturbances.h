#pragma once

#include <filesystem>

namespace client {

// Kills and freezes client, server and keeper at random moments while a player buys, sells, trains, looks into windows
// and plays a match, all as ./run starts them. Whatever happens, the next start must play on, and in the end the club
// must be that of a player whom nothing disturbed. `saved` holds a club that is ready for a match. Throws
// std::runtime_error when something was lost.
void PlayDisturbed(const std::filesystem::path& saved, int disturbances, int seed);

// That player's process, which the keeper starts: goes on with his plan from whatever he finds. Returns its exit code.
// The folder's "diary" tells the popups that he met, and after this mark what he could not get past.
inline constexpr char PROBLEM = '!';
int PlayPlan(const std::filesystem::path& folder);

}  // namespace client
