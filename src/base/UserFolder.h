#pragma once

#include <filesystem>

namespace base {

// Where this user's files lie: `tovik` in the folder that the desktop names for such data.
const std::filesystem::path& UserFolder();

}  // namespace base
