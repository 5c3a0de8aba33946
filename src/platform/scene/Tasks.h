#pragma once

#include "platform/scene/Task.h"
#include "platform/time/Clock.h"

#include <list>

namespace platform {

// Runs tasks for their owners; a task ends with its owner.
class Tasks {
    struct Running;

public:
    using Id = Weak<Running>;  // Reads as none once the task is over.

    explicit Tasks(const Clock& clock) : _clock(clock) {}

    Id Start(Target* owner, Task task);  // Runs up to its first wait at once.
    void Stop(const Id& id);
    void StopAll(const Target* owner);

    enum class Moment { AFTER_UPDATES, FRAME_END };
    void Run(Moment moment);
    void Sweep();  // Frees those that are stopped.
    void Clear() { _all.clear(); }

private:
    struct Running : Target {
        Running(Target* owner, Task task) : owner(owner), task(std::move(task)), top(this->task._handle) {}
        Weak<Target> owner;
        Task task;
        Task::Handle top;
        Wait wait;
        double due = 0;
        int64_t frame = 0;  // When it began to wait.
        bool stopped = false, active = false;
    };
    bool IsDue(const Running& r, Moment moment) const;
    bool IsOver(const Running& r) const { return (r.stopped || !r.owner || !r.top) && !r.active; }
    void Resume(Running& r);

    const Clock& _clock;
    std::list<Running> _all;
};

}  // namespace platform
