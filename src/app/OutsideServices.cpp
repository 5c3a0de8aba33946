#include "app/OutsideServices.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "platform/system/Desktop.h"

namespace client {

void HelpshiftHandler::ShowFAQ() { OpenAddress(Game::InternalSettings().Paths.Support); }
void AppReviewService::Request() { OpenAddress(Game::InternalSettings().Paths.PlayMarket); }

}  // namespace client
