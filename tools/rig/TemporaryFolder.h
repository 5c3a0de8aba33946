#pragma once

#include "base/Hash.h"

#include <filesystem>

namespace client {

// An empty folder that is gone with all that was put into it.
class TemporaryFolder {
public:
    TemporaryFolder() { std::filesystem::create_directories(_path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }

    const std::filesystem::path& Path() const { return _path; }

private:
    std::filesystem::path _path =
        std::filesystem::temp_directory_path() / ("tovik-" + base::ToHex(base::SecretBytes(8)));
};

}  // namespace client
