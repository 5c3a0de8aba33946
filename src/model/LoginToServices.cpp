/*
 * Starts the outside services with the data of the loaded profile. LoginToSDK includes the push
 * services only if the tutorial's step for them is complete; otherwise LoginToPushSDK has to be
 * called separately afterwards. Both dereference the profile at once, so it must be there.
 */
#include "model/LoginToServices.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "model/GameState.h"
#include "model/SFSProfileRoster.h"
#include "model/Tutorial.h"
#include "model/notifications/LocalNotificationController.h"
#include "tables/Parameters.h"

namespace client {

void LoginToSDK() {
    if (Game::State().TutorData().IsPushNotificationComplete()) LoginToPushSDK();
    // The Tapjoy key is looked up by branch and platform together.
    const std::string& branch = Game::InternalSettings().Settings.DefaultBalancerKey;
    TapjoyHandler::Init(Game::Parameters().AdsParams.GetKey("Tapjoy", branch, ThisPlatform::Get().Name()));
    TapjoyHandler::SetUserID(Game::DetailedProfile()->profile_id());
    AppsFlyerHandler::Init();
}

void LoginToPushSDK() {
    const vamra::DetailedProfile& player = *Game::DetailedProfile();
    if (Game::LocalNotifications) Game::LocalNotifications->RegisterLocalNotification();
    HelpshiftHandler::Init();
    HelpshiftHandler::Login(player.profile_id(), player.display_name(), SFSProfileRoster::GetEmail());
    FirebaseHandler::Init(player.profile_id());
}

}  // namespace client
