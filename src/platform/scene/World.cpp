#include "platform/scene/World.h"

#include "base/Log.h"
#include "platform/scene/Profiler.h"

#include <algorithm>

namespace platform {

World::~World() {
    DestroyPending();
    _root->MarkDestroyed();
    _root->End();
    tasks.Clear();
    _root.reset();
}

void World::Enter(Component& c) {
    try {
        if (!c._awake) {
            c._awake = true;
            c.Awake();
        }
        if (c._enabled || !c._on || !c._object->IsActiveInHierarchy()) return;  // Awake may switch these off.
        c._enabled = true;
        c.OnEnable();
    } catch (...) { LogException("Awake"); }
    if (!c._enabled || c._listed) return;
    c._listed = true;
    if (c._type->starts && !c._started) _toStart.push_back(&c);
    if (c._type->updates) _updates.push_back(&c);
    if (c._type->updatesLate) _lateUpdates.push_back(&c);
}
void World::Leave(Component& c) {
    if (!c._enabled) return;
    c._enabled = false;
    _anyLeft = true;
    tasks.StopAll(&c);
    try {
        c.OnDisable();
    } catch (...) { LogException("OnDisable"); }
}
template <class F>
void World::Walk(std::vector<Component*>& list, F call) {
    for (size_t i = 0, count = list.size(); i < count; ++i)
        if (list[i]->_enabled) try {
                call(*list[i]);
            } catch (...) { LogException("frame"); }
}
void World::Run(Step step) {
    const auto& work = _steps[static_cast<size_t>(step)];
    for (size_t i = 0; i < work.size(); ++i) try {
            work[i]();
        } catch (...) { LogException("frame"); }
}
void World::StartPending() {
    for (size_t i = 0; i < _toStart.size(); ++i)
        if (Component* c = _toStart[i]; c->_enabled && !c->_started) {
            c->_started = true;
            try {
                c->Start();
            } catch (...) { LogException("Start"); }
        }
    std::erase_if(_toStart, [](Component* c) { return c->_started; });
}
void World::ForgetThoseLeft() {
    if (!std::exchange(_anyLeft, false)) return;
    for (auto* list : {&_toStart, &_updates, &_lateUpdates})
        std::erase_if(*list, [](Component* c) { return !c->_enabled && !(c->_listed = false); });
}
void World::DestroyPending() {
    while (!_toDestroy.empty()) {  // OnDestroy may destroy more.
        const auto destroyed = std::exchange(_toDestroy, {});
        for (const auto& object : destroyed) object->MarkDestroyed();
        for (const auto& object : destroyed) object->End();
        // Nobody may know them any more when they are freed, nor may a task that still holds something of theirs.
        ForgetThoseLeft();
        tasks.Sweep();
    }
}
void World::Frame(double realSeconds) {
    clock.Advance(realSeconds);
    Profiler& profiler = Shared<Profiler>();
    profiler.BeginFrame();
    profiler.Sample("Input", [&] { Run(Step::INPUT); });
    profiler.Sample("Start", [&] { StartPending(); });
    profiler.Sample("Update", [&] { Walk(_updates, [](Component& c) { c.Update(); }); });
    profiler.Sample("Tasks", [&] { tasks.Run(Tasks::Moment::AFTER_UPDATES); });
    profiler.Sample("Tweens", [&] { Run(Step::TWEENS); });
    profiler.Sample("Animators", [&] { Run(Step::ANIMATORS); });
    profiler.Sample("Start", [&] { StartPending(); });
    profiler.Sample("LateUpdate", [&] { Walk(_lateUpdates, [](Component& c) { c.LateUpdate(); }); });
    profiler.Sample("Layout", [&] { Run(Step::LAYOUT); });
    profiler.Sample("Draw", [&] { Run(Step::DRAW); });
    profiler.Sample("Tasks", [&] { tasks.Run(Tasks::Moment::FRAME_END); });
    ForgetThoseLeft();
    DestroyPending();
    Run(Step::END);
}

}  // namespace platform
