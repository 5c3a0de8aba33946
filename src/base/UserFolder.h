#pragma once

#include <filesystem>

namespace base {

// Where this user's files lie: `tovik` in the folder that the desktop names for such data.
const std::filesystem::path& UserFolder();
std::filesystem::path CacheFolder();  // For what can be made again: $XDG_CACHE_HOME/tovik, or ~/.cache/tovik.

}  // namespace base
