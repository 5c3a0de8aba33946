#include "app/assets/BundlesManager.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/ReinitHandler.h"
#include "app/connection/Connect.h"
#include "base/Content.h"
#include "base/Files.h"
#include "base/Json.h"
#include "platform/storage/Preferences.h"

namespace client {

namespace {
constexpr std::string_view BLOCKING_BUNDLE_NAMES[] = {"localizations", "parameters", "sprites",
                                                      "scene_viewer",  "scene_main", "prefabs_common",
                                                      "shared",        "styles",     "stadium_player"};
constexpr auto PLATFORM_FOLDER = "Unknown";  // Every desktop but those with a folder of their own.
constexpr auto SHIPPED_FOLDER = "shipped";

bool IsBlocking(const BundleManifest::Entry& bundle) { return std::ranges::count(BLOCKING_BUNDLE_NAMES, bundle.Name); }
}  // namespace

const Registered<BundlesManager> registeredBundlesManager("BundlesManager");

void BundlesManager::Awake() { Game::BundlesManager = this; }

void BundlesManager::StartDownload(bool isApprovalBuild, std::function<void()> onLoadDone,
                                   std::function<void(const std::string&)> onLoadError,
                                   ILoadingProgressListener* listener) {
    ClearAll();
    const auto& paths = Game::InternalSettings().Paths;
    _bundleRootURL = paths.AssetServer + "Bundles/" + PLATFORM_FOLDER + (isApprovalBuild ? "/Approve/" : "/") +
                     paths.BundlesBranch + "/";
    _progressListener = listener;
    StartTask(LoadManifestAndBundles(std::move(onLoadDone), std::move(onLoadError)));
}

Task BundlesManager::LoadManifestAndBundles(std::function<void()> onLoadDone,
                                            std::function<void(const std::string&)> onLoadError) {
    Entries listed, blocking, later;
    try {
        co_await LoadManifest(listed);
        if (ClearCacheIfAsked()) co_return;
        UnloadAllBut(listed);
        for (const Entry& bundle : listed)
            if (!_dictAssetBundles.contains(bundle.Name) && !LoadFromDisk(bundle))
                (IsBlocking(bundle) ? blocking : later).push_back(bundle);
        if (!blocking.empty()) co_await LoadBlocking(blocking);
    } catch (const std::exception& error) {
        onLoadError(error.what());
        co_return;
    }
    onLoadDone();
    for (const Entry& bundle : later) {
        try {
            co_await LoadBundle(bundle, nullptr);
        } catch (const std::exception& error) { Log(LogLevel::Warning, error.what()); }
    }
}

Task BundlesManager::LoadManifest(Entries& bundles) {
    const std::string url = WithTimeStamp(_bundleRootURL + Game::InternalSettings().Paths.BundlesBranch);
    std::string text;
    co_await Download(url, text);
    bundles = FromJson<BundleManifest>(text, url).Bundles;
    Log(LogLevel::Info, Format("Server manifest successfully downloaded. AssetBundle count: {0}", bundles.size()));
    std::erase_if(bundles, [](const Entry& bundle) {
        if (IsPlainFileName(bundle.Name)) return false;
        Log(LogLevel::Warning, "no name for a bundle: " + bundle.Name);
        return true;
    });
}

bool BundlesManager::ClearCacheIfAsked() {
    if (Game::Preferences().GetInt("ClearCache") != 1) return false;
    Log(LogLevel::Info, "CleanCache once");
    _dictAssetBundles.clear();
    _cache.Clear();
    Game::Preferences().SetInt("ClearCache", 0);
    Game::Reinit->StartReinit();
    return true;
}

void BundlesManager::UnloadAllBut(const Entries& bundles) {
    std::erase_if(_dictAssetBundles, [&](const auto& loaded) {
        const auto listed = std::ranges::find(bundles, loaded.first, &Entry::Name);
        return listed == bundles.end() || listed->Hash != loaded.second.Hash;
    });
}

// A shipped copy is known by its hash, so it needs no manifest of its own.
bool BundlesManager::LoadFromDisk(const Entry& bundle) {
    std::optional<std::string> bytes;
    if (Game::InternalSettings().Settings.BundlesInStreamingAssets)
        bytes = BundleCache(ContentPath(SHIPPED_FOLDER)).Read(bundle);
    if (!bytes) bytes = _cache.Read(bundle);
    if (!bytes) return false;
    Log(LogLevel::Info, bundle.Name + " cached");
    Keep(bundle, std::move(*bytes));
    return true;
}

Task BundlesManager::LoadBlocking(Entries bundles) {
    const std::string url = WithTimeStamp(_bundleRootURL + "info.json");
    std::string text;
    co_await Download(url, text);
    const auto info = FromJson<BundlesInfo>(text, url);
    int64_t totalSize = 0, downloadedSize = 0;
    for (const Entry& bundle : bundles) totalSize += info.GetSize(bundle.Name);

    int current = 0;
    for (const Entry& bundle : bundles) {
        const int64_t size = info.GetSize(bundle.Name);
        if (_progressListener)
            _progressListener->SetTotalAndCurrent(++current, static_cast<int>(bundles.size()), totalSize);
        const std::function<void(float)> onProgress = [&](float progress) {
            if (_progressListener) _progressListener->OnLoadProgress(progress * size + downloadedSize);
        };
        co_await LoadBundle(bundle, onProgress);
        downloadedSize += size;
    }
}

Task BundlesManager::LoadBundle(Entry bundle, std::function<void(float)> onProgress) {
    const std::string url = _bundleRootURL + bundle.Name + "?" + bundle.Hash;
    std::string bytes;
    co_await Download(url, bytes, onProgress);
    if (BundleHash(bytes) != bundle.Hash) throw std::runtime_error("LoadBundle " + url + ": not the listed content");
    Keep(bundle, bytes);
    _cache.Write(bundle.Name, bytes);
}

void BundlesManager::Keep(const Entry& bundle, std::string bytes) {
    auto loaded = std::make_unique<Bundle>(bundle.Name, std::move(bytes));
    _dictAssetBundles[bundle.Name] = {bundle.Hash, std::move(loaded)};
}

}  // namespace client
