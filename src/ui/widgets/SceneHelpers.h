#pragma once

#include "platform/scene/Object.h"
#include "platform/scene/Task.h"

#include <functional>

namespace client {

// Clips find what they move by name: an object that stays out of an animation is also renamed, or the clip would
// switch it on again.
void SetActiveForAnimation(Object& object, bool useInAnimation);

void DestroyAllObjectsByThisTag(World& world, std::string_view tag);

// To start on a component; it ends with that.
Task DeferredAction(double delay, std::function<void()> action);

}  // namespace client
