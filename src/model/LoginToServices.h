#pragma once

namespace client {

void LoginToSDK();      // Tells the services who plays, once the profile is there.
void LoginToPushSDK();  // Its share that asks for the permission to notify, which the tutorial explains first.

}  // namespace client
