#pragma once

#include "server/Commands.h"

namespace server {

bool InTutorial(const Request& request);  // A chain of the main tutorial is still open.
void SkipTutorial(Request& request);

}  // namespace server
