#pragma once

#include "base/Event.h"

#include <cstdint>
#include <functional>
#include <string>

// What the game does with the services that phones have, over the libraries of Platform.h. On a desktop nobody is
// signed in or connected, so the screens that ask hide their buttons; support and review are web pages.
namespace client {

void InitSdk();  // At each start-up, before anything else.

// The platform's own sign-in.
namespace GamingService {
void Init();
void Authorize(const std::function<void(bool)>& callback);
bool IsAuthorized();
std::string GetAccount();
std::string UserEmail();
std::string GetVerificationToken();
void Logout();
void ShowAchievementsUI();
void ReportProgress(const std::string& achievement, double percent);
}  // namespace GamingService

// Social login.
namespace FacebookHandler {
void Init();
bool IsSupportedPlatform();  // Where not, nothing here does anything, and LogIn brings no result.
bool IsInitialized();
bool IsLoggedIn();
std::string AuthToken();
std::string UserName();
std::string Email();
void LogIn();
Event<bool>& OnLoginResult();
void LogOut();
void TrackEventCompletedTutorial();
}  // namespace FacebookHandler

// The offerwall.
namespace TapjoyHandler {
void Init(const std::string& key);
void SetUserID(int64_t profileId);  // As soon as it is connected.
bool IsConnected();
void ShowOfferwall();
}  // namespace TapjoyHandler

// Support. It follows the game's language.
namespace HelpshiftHandler {
void Init();
void Login(int64_t profileId, const std::string& name, const std::string& email);
void ShowFAQ();
}  // namespace HelpshiftHandler

// Crash reports and push messages.
namespace FirebaseHandler {
void Init(int64_t profileId);
bool CrashliticsInited();
const std::string& Token();
void LogException(const std::string& message);
}  // namespace FirebaseHandler

// Which advertisement brought the player.
namespace AppsFlyerHandler {
void Init();
void TrackEventCompletedTutorial();
}  // namespace AppsFlyerHandler

namespace TrackingEventHelper {
void TrackEventCompletedTutorial();
}

namespace AppReviewService {
void Request();
}

}  // namespace client
