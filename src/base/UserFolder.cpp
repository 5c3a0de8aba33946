#include "base/UserFolder.h"

#include <cstdlib>

namespace base {

const std::filesystem::path& UserFolder() {
    static const std::filesystem::path folder = [] {
        // By the convention a relative path there doesn't count.
        if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
            return std::filesystem::path(data) / "tovik";
        const char* home = std::getenv("HOME");
        return std::filesystem::path(home && *home ? home : "/tmp") / ".local/share/tovik";
    }();
    return folder;
}

}  // namespace base
