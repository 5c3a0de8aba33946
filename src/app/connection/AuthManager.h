#pragma once

#include "protocol/Fwd.h"

#include <string>

// The device's identity. A new device has none and logs in without; the first profile brings the one that the server
// gave it. It is the only key to the club: it is on the disk before anything else happens, and never in a log.
namespace client::AuthManager {

bool IsRegisteredDevice();
std::string GetDeviceID();  // Empty for none.
void SetDeviceID(const std::string& id);
void InitFromProfile(const vamra::Account& account);

}  // namespace client::AuthManager
