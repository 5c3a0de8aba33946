#pragma once

#include "server/Commands.h"

namespace server {

bool InTutorial(const Request& request);  // A chain of the main tutorial is still open.
void SkipTutorial(Request& request, const BoolValue& helpsToo);

// With the very request that ends it, so that no cut can come between what a lesson pays and its being stored.
void StoreLessonEndedBy(Request& request, const std::string& command);

// During the tutorial the buttons that end a wait or an injury read "free". True when this one is.
bool TakeFreeSkip(Request& request);

}  // namespace server
