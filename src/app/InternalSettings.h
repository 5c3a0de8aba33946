#pragma once

#include "base/Namespaces.h"

#include <string>
#include <vector>

namespace base {
class Description;
}

namespace client {

// What belongs to this build: where its server is, and which pages it opens. From content/settings/internal.json.
struct InternalSettings {
    // "LOCAL_SERVER" in the file stands for host and port in the environment's TOVIK_SERVER, as the local server sets
    // it for the game that it starts. Throws std::runtime_error when the file is missing or faulty.
    static InternalSettings CreateFromJson();

    std::string GetGeneralConfigURL() const;
    const std::string& GetServer(const std::string& key) const;  // Throws when there is none.

    bool IsServerMissing = false;  // The game needs the local server, and was started without it.

    struct Build {
        std::string DefaultBalancerKey;  // Which of the server's configurations this build asks for.
        bool BundlesInStreamingAssets = false;
        std::string AttributionKey;
        void Describe(Description& d);
    } Settings;

    struct KeyValue {
        std::string Key, Value;
        void Describe(Description& d);
    };
    std::vector<KeyValue> ServerConfigFolder;

    struct Addresses {
        std::string BundlesBranch, AssetServer, GeneralConfig, LocalizationConfig;
        std::string ReplaySupport;  // The folder whose "post.php" takes reported replays.
        // Web pages; empty for those that don't exist.
        std::string Wiki, Support, PageVK, Telegram, PageFB, PlayMarket, LicenseAgreement, PrivacyPolicy, LinkToStore;
        void Describe(Description& d);
    } Paths;

    void Describe(Description& d);
};

}  // namespace client
