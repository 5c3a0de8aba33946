#include "app/connection/AuthManager.h"

#include "app/Game.h"
#include "platform/storage/Preferences.h"

namespace client::AuthManager {

namespace {
constexpr auto DEVICE_ID_PREF_KEY = "deviceID";
}

bool IsRegisteredDevice() { return Game::Preferences().Has(DEVICE_ID_PREF_KEY); }
std::string GetDeviceID() { return Game::Preferences().GetText(DEVICE_ID_PREF_KEY); }

void SetDeviceID(const std::string& id) {
    if (IsRegisteredDevice() && id == GetDeviceID()) return;
    Game::Preferences().SetText(DEVICE_ID_PREF_KEY, id);
    Game::Preferences().Save();
}

// An answer that leaves the login out must not cost the player his club.
void InitFromProfile(const vamra::Account& account) {
    if (!account.login().empty()) SetDeviceID(account.login());
}

}  // namespace client::AuthManager
