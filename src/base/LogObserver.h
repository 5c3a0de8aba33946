#pragma once

#include "base/Log.h"

namespace base {

// One observer sees each line before the sink does, in the thread that writes it. It must not log itself.
void SetLogObserver(LogSink observer);

}  // namespace base
