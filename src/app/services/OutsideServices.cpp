#include "app/services/OutsideServices.h"

#include "app/Game.h"
#include "app/startup/InternalSettings.h"
#include "model/GameState.h"
#include "model/Tutorial.h"
#include "platform/system/Desktop.h"

namespace client {

void LoginToSDK() {
    const vamra::DetailedProfile& player = *Game::DetailedProfile();
    // These two ask for the permission to notify, which the tutorial explains first.
    if (Game::State().TutorData().IsPushNotificationComplete()) {
        HelpshiftHandler::Login(player.profile_id(), player.display_name());
        FirebaseHandler::Init(player.profile_id());
    }
    TapjoyHandler::Init(player.profile_id());
    AppsFlyerHandler::Init();
}

void HelpshiftHandler::ShowFAQ() { OpenAddress(Game::InternalSettings().Paths.Support); }
void AppReviewService::Request() { OpenAddress(Game::InternalSettings().Paths.PlayMarket); }

}  // namespace client
