#pragma once

#include "platform/assets/Bundle.h"
#include "platform/assets/BundleFolder.h"
#include "platform/scene/Component.h"

namespace client {

class ILoadingProgressListener {
public:
    virtual ~ILoadingProgressListener() = default;
    virtual void SetTotalAndCurrent(int current, int total, int64_t totalSize) = 0;  // A download begins; from 1.
    virtual void OnLoadProgress(float downloadedSize) = 0;                           // Bytes of them all.
};

// Brings the bundles that the server lists into memory, where their files go before the game's own: from a copy that
// was shipped, from the cache, or from the server. No bundle is used or kept whose bytes don't have the listed hash.
class BundlesManager : public Component {
public:
    void Awake() override;

    void SetCacheFolder(std::filesystem::path folder) { _cache = BundleCache(std::move(folder)); }

    // Exactly one of the callbacks is called, unless the cache was to be cleared: then the game starts anew. Bundles
    // that the start-up can do without follow after `onLoadDone`.
    void StartDownload(bool isApprovalBuild, std::function<void()> onLoadDone,
                       std::function<void(const std::string&)> onLoadError, ILoadingProgressListener* listener);
    void UnloadUnusedBundle(const std::string& name) { _dictAssetBundles.erase(name); }
    void ClearAll() { StopAllTasks(); }  // What is loaded stays.

private:
    using Entry = BundleManifest::Entry;
    using Entries = std::vector<Entry>;

    Task LoadManifestAndBundles(std::function<void()> onLoadDone, std::function<void(const std::string&)> onLoadError);
    Task LoadManifest(Entries& bundles);
    bool ClearCacheIfAsked();
    void UnloadAllBut(const Entries& bundles);
    bool LoadFromDisk(const Entry& bundle);
    Task LoadBlocking(Entries bundles);
    Task LoadBundle(Entry bundle, std::function<void(float)> onProgress);
    void Keep(const Entry& bundle, std::string bytes);

    struct BundleWithHash {
        std::string Hash;
        std::unique_ptr<platform::Bundle> Bundle;
    };
    std::map<std::string, BundleWithHash> _dictAssetBundles;
    std::string _bundleRootURL;
    BundleCache _cache;
    Weak<ILoadingProgressListener> _progressListener;
};

}  // namespace client
