#pragma once

#include "platform/scene/Object.h"

#include <array>
#include <deque>
#include <functional>

namespace platform {

// One tree of living objects, its clock and its frame:
//   input - starts - updates - tasks that are due - tweens - animators - starts of what came meanwhile - late updates -
//   layout - drawing - tasks that wait for the frame's end - destructions.
// What throws in it is logged, and the rest goes on.
class World {
public:
    World() : tasks(clock), _root(std::make_unique<Object>("", this)) {}
    ~World();
    Object& Root() { return *_root; }
    void Frame(double realSeconds);
    void DestroyPending();  // What is to go at the end of the frame goes now. Never from within it.

    Clock clock;
    Tasks tasks;

    // Places in a frame where other parts of the platform do their work.
    enum class Step { INPUT, TWEENS, ANIMATORS, LAYOUT, DRAW, END };  // END: all that was destroyed is gone.
    void At(Step step, std::function<void()> work) { _steps[static_cast<size_t>(step)].push_back(std::move(work)); }

    // What all components of one kind share in this world: made by T(World&) when first asked for, gone after the last
    // object.
    template <class T>
    T& Shared() {
        static const size_t index = _sharedTypes++;
        if (_shared.size() <= index) _shared.resize(index + 1);
        if (!_shared[index]) _shared[index] = std::make_shared<T>(*this);
        return *static_cast<T*>(_shared[index].get());
    }

private:
    friend class Component;
    friend class Object;
    void Enter(Component& c);
    void Leave(Component& c);
    template <class F>
    void Walk(std::vector<Component*>& list, F call);
    void StartPending();
    void ForgetThoseLeft();
    void Run(Step step);

    std::array<std::deque<std::function<void()>>, 6> _steps;  // Work may add work.
    static inline size_t _sharedTypes = 0;
    std::vector<std::shared_ptr<void>> _shared;
    std::vector<Component*> _toStart, _updates, _lateUpdates;  // Those switched off stay until the frame's end.
    bool _anyLeft = false;
    std::vector<std::unique_ptr<Object>> _toDestroy;
    std::unique_ptr<Object> _root;
};

}  // namespace platform
