#include "app/InternalSettings.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "base/Json.h"

#include <cstdlib>

namespace client {

namespace {
constexpr auto NO_SERVER = "127.0.0.1:0";  // On any fixed port somebody else could be waiting for the key.

std::string Replaced(std::string text, std::string_view name, std::string_view value) {
    for (size_t at = 0; (at = text.find(name, at)) != text.npos; at += value.size())
        text.replace(at, name.size(), value);
    return text;
}
}  // namespace

InternalSettings InternalSettings::CreateFromJson() {
    const auto text = Game::AssetsManager().GetText(ResourceNames::InternalSettings);
    auto settings = FromJson<InternalSettings>(text.value_or(""), "internal settings");
    const char* server = std::getenv("TOVIK_SERVER");
    settings.IsServerMissing = !server && settings.Paths.GeneralConfig.find("LOCAL_SERVER") != std::string::npos;
    for (std::string* address :
         {&settings.Paths.AssetServer, &settings.Paths.GeneralConfig, &settings.Paths.ReplaySupport})
        *address = Replaced(*address, "LOCAL_SERVER", server ? server : NO_SERVER);
    return settings;
}

std::string InternalSettings::GetGeneralConfigURL() const {
    return Replaced(Paths.GeneralConfig, "SERVER_PATH", GetServer(Settings.DefaultBalancerKey));
}

const std::string& InternalSettings::GetServer(const std::string& key) const {
    const auto entry = std::ranges::find(ServerConfigFolder, key, &KeyValue::Key);
    if (entry == ServerConfigFolder.end()) throw std::runtime_error("internal settings: no server \"" + key + "\"");
    return entry->Value;
}

void InternalSettings::Build::Describe(Description& d) {
    d.FIELDS(DefaultBalancerKey, BundlesInStreamingAssets, AttributionKey);
}
void InternalSettings::KeyValue::Describe(Description& d) { d.FIELDS(Key, Value); }
void InternalSettings::Addresses::Describe(Description& d) {
    d.FIELDS(BundlesBranch, AssetServer, GeneralConfig, LocalizationConfig, Wiki, Support, PageVK, Telegram, PageFB,
             PlayMarket, LicenseAgreement, PrivacyPolicy, LinkToStore, ReplaySupport);
}
void InternalSettings::Describe(Description& d) { d.FIELDS(Settings, ServerConfigFolder, Paths); }

}  // namespace client
