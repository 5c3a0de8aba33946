#include "app/TaskRunner.h"

#include "app/Game.h"
#include "platform/scene/World.h"

namespace client {

namespace {
Task CallAfter(double realSeconds, std::function<void()> action) {
    co_await RealSeconds(realSeconds);
    action();
}

Task RunAfter(double realSeconds, Task task) {
    co_await RealSeconds(realSeconds);
    co_await std::move(task);
}

class TaskCarrier : public Component {
public:
    void Update() override {
        if (const double now = GetWorld().clock.RealNow(); now > _lastTimeTick + 1) {
            _lastTimeTick = now;
            onSecond.Raise();
        }
        onFrame.Raise();
    }

    Event<> onFrame, onSecond;

private:
    double _lastTimeTick = 0;
};
const Registered<TaskCarrier> registeredTaskCarrier("TaskCarrier");

Weak<TaskCarrier> carrier;

TaskCarrier& Carrier() {
    if (!carrier) carrier = &Game::World().Root().AddChild("_routine").Add<TaskCarrier>();
    return *carrier;
}
}  // namespace

Tasks::Id GoDelayed(Target* owner, double realSeconds, std::function<void()> action) {
    return Game::World().tasks.Start(owner, CallAfter(realSeconds, std::move(action)));
}

Tasks::Id TaskRunner::Go(Task task) { return Carrier().StartTask(std::move(task)); }
Tasks::Id TaskRunner::GoDelayed(Task task, double realSeconds) { return Go(RunAfter(realSeconds, std::move(task))); }
void TaskRunner::Stop(const Tasks::Id& id) { Game::World().tasks.Stop(id); }

void TaskRunner::AddUpdate(Target* owner, std::function<void()> action) { Carrier().onFrame.Do(owner, action); }
void TaskRunner::AddSecondTick(Target* owner, std::function<void()> action) { Carrier().onSecond.Do(owner, action); }

void TaskRunner::RemoveUpdate(const Target* owner) {
    if (carrier) carrier->onFrame.RemoveAll(owner);
}

void TaskRunner::RemoveSecondTick(const Target* owner) {
    if (carrier) carrier->onSecond.RemoveAll(owner);
}

void TaskRunner::Clear() {
    if (carrier) std::exchange(carrier, nullptr)->GetObject().Destroy();
}

}  // namespace client
