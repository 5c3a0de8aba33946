#pragma once

#include <functional>
#include <string>

// The services that phones have, as a desktop has them: there is no sign-in, social login or offerwall, so the screens
// that ask hide their buttons; support and review are web pages. Nothing is reported to anybody.
namespace client {

namespace GamingService {
inline void Authorize(const std::function<void(bool)>& callback) { callback(false); }
inline bool IsAuthorized() { return false; }
inline std::string GetAccount() { return {}; }
}  // namespace GamingService

namespace FacebookHandler {
inline bool IsSupportedPlatform() { return false; }
inline bool IsLoggedIn() { return false; }
}  // namespace FacebookHandler

namespace TapjoyHandler {
inline bool IsConnected() { return false; }
}  // namespace TapjoyHandler

namespace HelpshiftHandler {
void ShowFAQ();
}

namespace AppReviewService {
void Request();
}

}  // namespace client
