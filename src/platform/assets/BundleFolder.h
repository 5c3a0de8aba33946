#pragma once

#include "base/Describe.h"

#include <filesystem>
#include <optional>

// A folder of bundles as a server delivers it: the manifest under the branch's name, "info.json", and each bundle under
// its own name. The first two are JSON.
namespace platform {

struct BundleManifest {
    struct Entry {
        std::string Name, Hash;
        void Describe(Description& d);
    };
    std::vector<Entry> Bundles;  // In the order in which they are fetched.
    void Describe(Description& d);
};

struct BundlesInfo {
    struct Entry {
        std::string Name;
        int64_t Size = 0;
        void Describe(Description& d);
    };
    std::vector<Entry> _list;
    int64_t GetSize(const std::string& name) const;  // 0 for an unknown one.
    void Describe(Description& d);
};

std::string BundleHash(std::string_view bytes);  // 32 hexadecimal digits.

struct BundleSource {
    std::string name;
    std::map<std::string, std::string> files;  // By their paths below content/.
};
void WriteBundleFolder(const std::filesystem::path& folder, const std::string& branch,
                       const std::vector<BundleSource>& bundles);

// The last version of each bundle that was fetched. Names must be plain file names.
class BundleCache {
public:
    explicit BundleCache(std::filesystem::path folder = {}) : _folder(std::move(folder)) {}

    std::optional<std::string> Read(const BundleManifest::Entry& bundle) const;  // Only if it has that hash.
    void Write(const std::string& name, std::string_view bytes) const;           // A failure is only logged.
    void Clear() const;

private:
    std::filesystem::path _folder;
};

}  // namespace platform
