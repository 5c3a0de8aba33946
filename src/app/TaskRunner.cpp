#include "app/TaskRunner.h"

#include "app/Game.h"
#include "platform/scene/World.h"

namespace client {

namespace {
Task CallAfter(Wait wait, std::function<void()> action) {
    co_await wait;
    action();
}
}  // namespace

Tasks::Id GoDelayed(Target* owner, double realSeconds, std::function<void()> action) {
    return Game::World().tasks.Start(owner, CallAfter(RealSeconds(realSeconds), std::move(action)));
}

Tasks::Id GoAtFrameEnd(Target* owner, std::function<void()> action) {
    return Game::World().tasks.Start(owner, CallAfter(EndOfFrame(), std::move(action)));
}

}  // namespace client
