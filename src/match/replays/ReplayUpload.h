#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Task.h"

#include <functional>
#include <string>

namespace client {

struct ReplayInfo;

// "26-03-05/local_LinuxPlayer_G18_123456_14-07-09.replay"
std::string ReplayFileNameForShare(const ReplayInfo& info);

// Posts a stored replay with the user's words to the address "ReplaySupport" of the settings. Why it failed goes to
// the log only.
Task ShareReplayToSupport(ReplayInfo info, std::string timeKey, std::string description,
                          std::function<void(bool failed)> onComplete);

}  // namespace client
