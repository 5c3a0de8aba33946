#pragma once

#include "base/Namespaces.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace base {

std::string ReadFile(const std::filesystem::path& path);  // Throws std::runtime_error with the path and the reason.
std::optional<std::string> ReadFileIfThere(const std::filesystem::path& path);

// The file holds either the old or the new content, whatever happens meanwhile; only its owner may read it.
// Makes the folder too. Throws std::runtime_error when the content could not be written.
enum class Outlives { PROCESS, POWER_CUT };  // The latter waits for the disk: some milliseconds.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, Outlives what = Outlives::POWER_CUT);

// Whether a name from outside may become a file's: letters, digits, "_", "-" and ".", and no way out of the folder.
bool IsPlainFileName(std::string_view name);

}  // namespace base
