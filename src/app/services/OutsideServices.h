#pragma once

#include <cstdint>
#include <functional>
#include <string>

// The services that phones have, as a desktop has them: nobody is signed in or connected, so the screens that ask hide
// their buttons; support and review are web pages. What the game reports to a service goes nowhere.
namespace client {

void LoginToSDK();  // Tells the services who plays, once the profile is there.

namespace GamingService {
inline void Authorize(const std::function<void(bool)>& callback) { callback(false); }
inline bool IsAuthorized() { return false; }
inline std::string GetAccount() { return {}; }
inline void Logout() {}
inline void ShowAchievementsUI() {}
inline void ReportProgress(const std::string& /*achievement*/, double /*percent*/) {}
}  // namespace GamingService

// Social login.
namespace FacebookHandler {
inline bool IsSupportedPlatform() { return false; }
inline bool IsLoggedIn() { return false; }
inline std::string UserName() { return {}; }
inline void LogOut() {}
}  // namespace FacebookHandler

// The offerwall.
namespace TapjoyHandler {
inline void Init(int64_t /*profileId*/) {}
inline bool IsConnected() { return false; }
inline void ShowOfferwall() {}
}  // namespace TapjoyHandler

// Support.
namespace HelpshiftHandler {
inline void Login(int64_t /*profileId*/, const std::string& /*name*/) {}
void ShowFAQ();
}  // namespace HelpshiftHandler

// Crash reports and push messages.
namespace FirebaseHandler {
inline void Init(int64_t /*profileId*/) {}
}  // namespace FirebaseHandler

// Which advertisement brought the player.
namespace AppsFlyerHandler {
inline void Init() {}
}  // namespace AppsFlyerHandler

namespace TrackingEventHelper {
inline void TrackEventCompletedTutorial() {}
}  // namespace TrackingEventHelper

namespace AppReviewService {
void Request();
}

}  // namespace client
