#pragma once

#include "platform/scene/Tasks.h"

#include <functional>

// Later calls for those who are no components. They outlast a change of scene and end with their owner.
// For longer tasks: Game::World().tasks.Start(this, Countdown()).
namespace client {

Tasks::Id GoDelayed(Target* owner, double realSeconds, std::function<void()> action);  // In the next frame at least.
Tasks::Id GoAtFrameEnd(Target* owner, std::function<void()> action);

}  // namespace client
