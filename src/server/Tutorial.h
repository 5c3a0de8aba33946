#pragma once

#include "server/Commands.h"

namespace server {

bool InTutorial(const Request& request);  // A chain of the main tutorial is still open.
void SkipTutorial(Request& request, const BoolValue& helpsToo);

// During the tutorial the buttons that end a wait or an injury read "free". True when this one is.
bool TakeFreeSkip(Request& request);

}  // namespace server
