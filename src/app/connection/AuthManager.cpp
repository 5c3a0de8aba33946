#include "app/connection/AuthManager.h"

#include "app/Game.h"
#include "app/services/NativeBridges.h"
#include "app/services/OutsideServices.h"
#include "base/Text.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Device.h"

namespace client::AuthManager {

namespace {
constexpr auto DEVICE_ID_PREF_KEY = "deviceID";

// nullopt: it cannot be read.
std::optional<std::vector<std::string>> ReadGuidsFromKeyChain() try {
    const std::string data = KeyChainBinding::GetKeyChainData().data;
    std::vector<std::string> ids;
    for (const std::string_view id : Split(data, '|'))
        if (!id.empty()) ids.emplace_back(id);
    return ids;
} catch (const std::runtime_error& error) {
    Log(LogLevel::Warning, error.what());
    return std::nullopt;
}

void WriteGuidsToChain(const std::vector<std::string>& ids) {
    std::string data;
    for (const std::string& id : ids) data += (data.empty() ? "" : "|") + id;
    KeyChainBinding::SetKeyChainData({std::string(APPLICATION_IDENTIFIER), data});
}
}  // namespace

bool IsRegisteredDevice() { return !AllDeviceIDs().empty(); }

std::string GetDeviceID() {
    const auto ids = AllDeviceIDs();
    return ids.empty() ? std::string() : ids.front();
}

// The key chain comes first: it is written first, and only there does damage show.
std::vector<std::string> AllDeviceIDs() {
    auto ids = ReadGuidsFromKeyChain().value_or(std::vector<std::string>());
    const std::string id = Game::Preferences().GetText(DEVICE_ID_PREF_KEY);
    if (!id.empty() && !std::ranges::count(ids, id)) ids.push_back(id);
    return ids;
}

std::string DamagedKeyFile() {
    if (!ReadGuidsFromKeyChain()) return KeyChainBinding::SavePath();
    if (Game::Preferences().IsLocked()) return Game::Preferences().Folder() / "preferences.json";
    const std::filesystem::path preferences = Game::Preferences().Folder() / "preferences.json.damaged";
    std::error_code ignored;
    return exists(preferences, ignored) ? preferences.string() : std::string();
}

void SetDeviceID(const std::string& id) {
    std::vector<std::string> ids = AllDeviceIDs();
    std::erase(ids, id);
    ids.insert(ids.begin(), id);
    const auto storePreference = [&] {
        if (Game::Preferences().GetText(DEVICE_ID_PREF_KEY) == id) return;
        Game::Preferences().SetText(DEVICE_ID_PREF_KEY, id);
        Game::Preferences().Save();
    };
    try {
        if (ReadGuidsFromKeyChain() != ids) WriteGuidsToChain(ids);
    } catch (const std::runtime_error&) {
        // While the game runs it is not lost yet, unless it would push out the only copy of another.
        if (ids.size() == 1) storePreference();
        throw;
    }
    storePreference();
}

// An answer that leaves the login out must not cost the player his club.
void InitFromProfile(const vamra::Account& account) {
    if (!account.login().empty()) SetDeviceID(account.login());
}

void CheckRoomForKey() { WriteGuidsToChain(AllDeviceIDs()); }

std::string GetFaceBookToken() {
    return FacebookHandler::IsLoggedIn() ? R"({"access_token"=")" + FacebookHandler::AuthToken() + R"("})" : "";
}

}  // namespace client::AuthManager
