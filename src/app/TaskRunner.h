#pragma once

#include "platform/scene/Tasks.h"

#include <functional>

// Later calls for those who are no components. They outlast a change of scene and end with their owner.
// For longer tasks: Game::World().tasks.Start(this, Countdown()).
namespace client {

Tasks::Id GoDelayed(Target* owner, double realSeconds, std::function<void()> action);  // In the next frame at least.

// Tasks and regular calls that end with the next re-initialisation at the latest.
namespace TaskRunner {
Tasks::Id Go(Task task);
Tasks::Id GoDelayed(Task task, double realSeconds);
void Stop(const Tasks::Id& id);
void AddUpdate(Target* owner, std::function<void()> action);  // In every frame.
void RemoveUpdate(const Target* owner);
void AddSecondTick(Target* owner, std::function<void()> action);
void RemoveSecondTick(const Target* owner);
void Clear();
}  // namespace TaskRunner

}  // namespace client
