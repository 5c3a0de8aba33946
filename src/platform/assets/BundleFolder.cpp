#include "platform/assets/BundleFolder.h"

#include "base/Files.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "platform/assets/Bundle.h"

#include <algorithm>

namespace platform {

void BundleManifest::Entry::Describe(Description& d) { d.FIELDS(Name, Hash); }
void BundleManifest::Describe(Description& d) { d.FIELDS(Bundles); }
void BundlesInfo::Entry::Describe(Description& d) { d.FIELDS(Name, Size); }
void BundlesInfo::Describe(Description& d) { d.FIELDS(_list); }

int64_t BundlesInfo::GetSize(const std::string& name) const {
    const auto entry = std::ranges::find(_list, name, &Entry::Name);
    return entry == _list.end() ? 0 : std::clamp<int64_t>(entry->Size, 0, INT32_MAX);
}

std::string BundleHash(std::string_view bytes) { return Sha256(bytes).substr(0, 32); }

// The manifest comes last: a client that asks meanwhile is told of nothing that isn't there yet.
void WriteBundleFolder(const std::filesystem::path& folder, const std::string& branch,
                       const std::vector<BundleSource>& bundles) {
    BundleManifest manifest;
    BundlesInfo info;
    for (const auto& [name, files] : bundles) {
        const std::string bytes = Bundle::Pack(files);
        ReplaceFile(folder / name, bytes, Outlives::PROCESS);
        manifest.Bundles.push_back({name, BundleHash(bytes)});
        info._list.push_back({name, std::ssize(bytes)});
    }
    ReplaceFile(folder / "info.json", ToJson(info, 2), Outlives::PROCESS);
    ReplaceFile(folder / branch, ToJson(manifest, 2), Outlives::PROCESS);
}

std::optional<std::string> BundleCache::Read(const BundleManifest::Entry& bundle) const {
    try {
        auto bytes = ReadFileIfThere(_folder / bundle.Name);
        if (bytes && BundleHash(*bytes) == bundle.Hash) return bytes;
    } catch (const std::runtime_error& error) { Log(LogLevel::Warning, error.what()); }
    return std::nullopt;
}

void BundleCache::Write(const std::string& name, std::string_view bytes) const {
    try {
        ReplaceFile(_folder / name, bytes, Outlives::PROCESS);
    } catch (const std::runtime_error& error) { Log(LogLevel::Warning, error.what()); }
}

void BundleCache::Clear() const {
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
}

}  // namespace platform
