#include "base/UserFolder.h"

#include <cstdlib>

namespace base {

namespace {
std::filesystem::path FolderBy(const char* variable, const char* belowHome) {
    // By the convention a relative path there doesn't count.
    if (const char* given = std::getenv(variable); given && *given == '/')
        return std::filesystem::path(given) / "tovik";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home && *home ? home : "/tmp") / belowHome / "tovik";
}
}  // namespace

const std::filesystem::path& UserFolder() {
    static const std::filesystem::path folder = FolderBy("XDG_DATA_HOME", ".local/share");
    return folder;
}

std::filesystem::path CacheFolder() { return FolderBy("XDG_CACHE_HOME", ".cache"); }

}  // namespace base
