#pragma once

#include "protocol/Fwd.h"

#include <string>
#include <vector>

// The device's identity. A new device has none and logs in without; the first profile brings the one that the server
// gave it. It is the only key to the club: it is in the key chain and in the preferences before anything else happens,
// and never in a log. No key is ever dropped for another.
namespace client::AuthManager {

bool IsRegisteredDevice();
std::string GetDeviceID();                // Empty for none.
std::vector<std::string> AllDeviceIDs();  // That one first, then those of earlier clubs.
std::string DamagedKeyFile();             // One that may have held a key; empty for none.

// These throw std::runtime_error with file and reason when the key chain cannot be written.
void SetDeviceID(const std::string& id);
void InitFromProfile(const vamra::Account& account);
void CheckRoomForKey();  // Before a club is founded whose key would be lost.

std::string GetFaceBookToken();  // As the server wants it; empty while nobody is logged in.

}  // namespace client::AuthManager
