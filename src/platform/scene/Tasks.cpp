#include "platform/scene/Tasks.h"

#include "base/Log.h"

namespace platform {

Tasks::Id Tasks::Start(Target* owner, Task task) {
    Running& running = _all.emplace_back(owner, std::move(task));
    running.top.promise().top = &running.top;
    running.top.promise().wait = &running.wait;
    Id id(&running);
    Resume(running);
    return id;
}
void Tasks::Stop(const Id& id) {
    if (id) id->stopped = true;
}
void Tasks::StopAll(const Target* owner) {
    for (Running& r : _all)
        if (r.owner.Get() == owner) r.stopped = true;
}

void Tasks::Run(Moment moment) {
    const size_t count = _all.size();  // Those started meanwhile wait for the next frame.
    size_t i = 0;
    for (auto r = _all.begin(); r != _all.end() && i < count; ++i) {
        if (!IsOver(*r) && IsDue(*r, moment)) Resume(*r);
        r = IsOver(*r) ? _all.erase(r) : std::next(r);
    }
}

void Tasks::Sweep() {
    _all.remove_if([this](const Running& r) { return IsOver(r); });
}

bool Tasks::IsDue(const Running& r, Moment moment) const {
    if (r.wait.kind == Wait::FRAME_END) return moment == Moment::FRAME_END;
    if (moment == Moment::FRAME_END || r.frame == _clock.Frame()) return false;
    switch (r.wait.kind) {
        case Wait::SECONDS:
            return r.due <= _clock.Now();
        case Wait::REAL_SECONDS:
            return r.due <= _clock.RealNow();
        case Wait::CONDITION:
            try {
                return r.wait.condition();
            } catch (...) {
                LogException("task's condition");
                return false;
            }
        default:
            return true;
    }
}
void Tasks::Resume(Running& r) {
    r.active = true;  // It may stop itself; it must not be destroyed while it runs.
    do {
        r.wait.kind = Wait::FRAME;
        const auto before = r.top;
        r.top.resume();
        if (r.top == before) break;  // It waits; otherwise an inner task began or ended: go on there.
    } while (r.top && !r.stopped);
    r.active = false;
    r.frame = _clock.Frame();
    r.due = (r.wait.kind == Wait::REAL_SECONDS ? _clock.RealNow() : _clock.Now()) + r.wait.seconds;
    if (r.top) return;
    if (auto error = r.task._handle.promise().error) try {
            std::rethrow_exception(error);
        } catch (...) { LogException("task"); }
}

}  // namespace platform
