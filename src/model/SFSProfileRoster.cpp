/*
 * Leads from the accounts found at log-in to an installed profile. SelectProfile either requests
 * the device's profile at once or raises OnChoiceNeeded, whose answer must come back through
 * OnProfileChosen. That one turns off the log-ins that don't fit the choice, using the links
 * SelectProfile has collected, and sends the request. The server's answer arrives in
 * UpdateProfile, which the constructor has registered for.
 */
#include "model/SFSProfileRoster.h"

#include "app/Game.h"
#include "app/ReinitHandler.h"
#include "app/connection/AuthManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/connection/TovikSFSProtocol.h"
#include "app/services/OutsideServices.h"
#include "model/Settings.h"
#include "platform/storage/Preferences.h"

namespace client {

using Link = vamra::AuthTypeProfileLink;

namespace {
std::string KeyOf(common::AuthType type) {
    // The names stand in the order of the AuthType numbers: 3 gives AUTH_TYPE_KEY_GooglePlay, and
    // a number outside the list gives the key of None. The keys are stored on the device, so a
    // changed name would lose its saved flag.
    constexpr const char* NAMES[] = {"None", "Device", "GameCenter", "GooglePlay", "Vk", "Fb"};
    return std::string("AUTH_TYPE_KEY_") + NAMES[type >= 0 && type < std::ssize(NAMES) ? type : 0];
}

// The smallest wins.
int GetTypePriority(const Link& link) {
    switch (link.auth_type()) {
        case common::FB:
            return 1;
        case common::GAME_CENTER:
        case common::GOOGLE_PLAY:
            return 2;
        case common::DEVICE:
            return 3;
        default:
            return 4;
    }
}

void ShutdownService(common::AuthType type) {
    SFSProfileRoster::SetAuthType(type, false);
    if (type == common::FB) FacebookHandler::LogOut();
    if (type != common::GOOGLE_PLAY) return;
    Game::Settings().SetGoogleAuthNeeded(false);
    GamingService::Logout();
}

// If not, the player is told.
bool IsSaved(const std::function<void()>& save) try {
    // Only a runtime_error counts as a failed save; other exceptions go on to the caller.
    save();
    return true;
} catch (const std::runtime_error& error) {
    Game::Reinit->ShowCannotSave(error.what());
    return false;
}

int64_t ProfileOf(const Link& link) { return link.short_profile().profile_id(); }

// One for each profile; of equal ones the first.
std::vector<Link> BestLinks(const std::vector<Link>& links) {
    // Device to club 7, Fb to 7 and GooglePlay to 9 become Fb to 7 and GooglePlay to 9: the better
    // link takes the place of the weaker one, so the clubs keep their order.
    std::vector<Link> best;
    for (const Link& link : links) {
        const auto rival = std::ranges::find(best, ProfileOf(link), ProfileOf);
        if (rival == best.end())
            best.push_back(link);
        else if (GetTypePriority(link) < GetTypePriority(*rival))
            *rival = link;
    }
    return best;
}
}  // namespace

SFSProfileRoster::SFSProfileRoster() {
    Game::ServerEventSystem().Add({ServerCmd::GetProfile, ServerCmd::CreateProfile, ServerCmd::LinkAccount}, this,
                                  &SFSProfileRoster::UpdateProfile);
}
SFSProfileRoster::~SFSProfileRoster() = default;

bool SFSProfileRoster::GetAuthType(common::AuthType type) { return Game::Preferences().GetInt(KeyOf(type)) == 1; }
void SFSProfileRoster::SetAuthType(common::AuthType type, bool enable) {
    Game::Preferences().SetInt(KeyOf(type), enable);
}

std::string SFSProfileRoster::GetEmail() {
    // Facebook comes first, but only with a live session; otherwise Google Play is tried.
    if (GetAuthType(common::FB) && FacebookHandler::IsLoggedIn()) return FacebookHandler::Email();
    return GetAuthType(common::GOOGLE_PLAY) ? GamingService::UserEmail() : std::string();
}

void SFSProfileRoster::DebugShutdownAllServices() {
    for (const common::AuthType type : {common::FB, common::GOOGLE_PLAY, common::GAME_CENTER})
        if (GetAuthType(type)) ShutdownService(type);
}

void SFSProfileRoster::SelectProfile(const vamra::SocialAccounts& accounts) {
    // Without a profile or without further links there is nothing to choose from.
    if (!accounts.profile_exists() || accounts.secondary().empty())
        return RequestDevicesProfile(accounts.profile_exists());

    if (accounts.has_primary()) _allProfileLink.push_back(accounts.primary());
    _allProfileLink.insert(_allProfileLink.end(), accounts.secondary().begin(), accounts.secondary().end());
    const std::vector<Link> candidates = BestLinks(_allProfileLink);
    // A single club that only the device leads to needs no question. One reached through an
    // account is still offered.
    if (candidates.size() == 1 && candidates.front().auth_type() == common::DEVICE)
        return OnProfileChosen(candidates.front());

    const bool deviceAuth = std::ranges::count(_allProfileLink, common::DEVICE, &Link::auth_type);
    OnChoiceNeeded.Raise(candidates, deviceAuth);
}

void SFSProfileRoster::OnProfileChosen(const Link& chosen) {
    const common::AuthType type = chosen.auth_type();
    const bool isLinked = type != common::NONE && type != common::DEVICE;
    for (const Link& link : _allProfileLink) {
        // Links of the chosen type or to the chosen club stay on. Choosing Fb to club 7 keeps
        // GooglePlay to 7, but shuts down GooglePlay if it leads to 9.
        if (isLinked && (link.auth_type() == type || ProfileOf(link) == ProfileOf(chosen))) continue;
        ShutdownService(link.auth_type());
    }
    // NONE asks for a new club and DEVICE for the existing one. The loop has turned the device's
    // flag off in both cases if it had a link; RequestDevicesProfile turns it on again.
    if (!isLinked) return RequestDevicesProfile(type == common::DEVICE);
    Game::Preferences().SetInt("FirstStart", 0);
    Game::ServerEventSystem().Request(ServerCmd::LinkAccount, TovikSFSProtocol::GetAccountRequest(type));
}

void SFSProfileRoster::RequestDevicesProfile(bool exists) {
    Log(LogLevel::Info, exists ? "Joint Zone Response: Profile exist" : "Joint Zone Response: Profile does not exist");
    Game::Preferences().SetInt("FirstStart", 0);
    SetAuthType(common::DEVICE, true);
    // A new club is requested only if CheckRoomForKey doesn't throw, so that a failure stops it
    // before the server creates one.
    if (exists)
        Game::ServerEventSystem().Request(ServerCmd::GetProfile);
    else if (IsSaved(AuthManager::CheckRoomForKey))
        Game::ServerEventSystem().Request(ServerCmd::CreateProfile, TovikSFSProtocol::GetAccountRequest(common::NONE));
}

void SFSProfileRoster::UpdateProfile(const std::shared_ptr<vamra::Profile>& profile) {
    // The account is saved before the profile is installed; if that fails, the player has been
    // told and the profile is not used.
    if (!IsSaved([&] { AuthManager::InitFromProfile(profile->account()); })) return;
    try {
        // False from InitializeProfile leads to a new start, an exception to an error window.
        if (!Game::InitializeProfile(profile)) Game::Reinit->StartReinit();
    } catch (...) {
        LogException("the player's profile");
        Game::Reinit->ShowError("something_goes_wrong");
    }
}

}  // namespace client
