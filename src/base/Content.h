#pragma once

#include "base/Namespaces.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace base {

// The data that the programs are delivered with: `content` beside their own folder, or what TOVIK_CONTENT names.
const std::filesystem::path& ContentFolder();

inline std::filesystem::path ContentPath(std::string_view name) { return ContentFolder() / name; }

// All files below a folder such as "templates", with their paths, in the order of their names.
std::vector<std::filesystem::path> ContentFiles(std::string_view folder, std::string_view extension = {});

}  // namespace base
