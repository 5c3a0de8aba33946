#include "base/Content.h"

#include <algorithm>
#include <cstdlib>

namespace base {

const std::filesystem::path& ContentFolder() {
    static const std::filesystem::path folder = [] {
        if (const char* named = std::getenv("TOVIK_CONTENT"); named && *named) return std::filesystem::path(named);
        std::error_code ignored;
        const auto program = std::filesystem::read_symlink("/proc/self/exe", ignored);
        return program.parent_path().parent_path() / "content";
    }();
    return folder;
}

std::vector<std::filesystem::path> ContentFiles(std::string_view folder, std::string_view extension) {
    std::vector<std::filesystem::path> files;
    const auto options = std::filesystem::directory_options::follow_directory_symlink;
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(ContentPath(folder), options, missing))
        if (entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension))
            files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

}  // namespace base
