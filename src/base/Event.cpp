#include "base/Event.h"

#include <algorithm>

namespace base {

void EventCore::Raise(void* const* args) const {
    const auto state = _state;
    if (!state) return;
    const auto walked = state->listeners;  // A list that somebody walks is never changed: see Writable.
    const auto removed = [&](const Listener& l) {
        const Listeners& now = *state->listeners;
        return walked != state->listeners &&
               std::none_of(now.begin(), now.end(), [&](const Listener& o) { return o.id == l.id; });
    };
    for (const Listener& l : *walked) {
        Target* object = l.object.Get();
        if (!object || removed(l)) continue;
        try {
            l.call(*object, args);
        } catch (...) { LogException("event listener"); }
    }
}
bool EventCore::Insert(Target* object, Key method, Call call, bool bound, int order) {
    auto& all = Writable();
    // Only in place of growing: some events have thousands of listeners.
    if (all.size() == all.capacity()) std::erase_if(all, [](const Listener& l) { return !l.object; });
    if (method != Key{} && std::any_of(all.begin(), all.end(), [&](const Listener& l) {
            return l.object.Get() == object && l.method == method;
        }))
        return false;
    const auto place =
        std::upper_bound(all.begin(), all.end(), order, [](int order, const Listener& l) { return order < l.order; });
    all.insert(place, {object, method, std::move(call), bound, order, ++_state->lastId});
    return true;
}
bool EventCore::HasListeners() const {
    return _state && std::any_of(_state->listeners->begin(), _state->listeners->end(),
                                 [](const Listener& l) { return l.object.Get(); });
}
void EventCore::Remove(const Target* object, Key method) {
    Erase([&](const Listener& l) { return l.object.Get() == object && l.method == method && !l.bound; });
}
void EventCore::RemoveAll(const Target* object) {
    Erase([&](const Listener& l) { return l.object.Get() == object && !l.bound; });
}
void EventCore::Clear() {
    Erase([](const Listener& l) { return !l.bound; });
}
void EventCore::CopyBound(const EventCore& from, Target* (*map)(Target*)) {
    if (from._state)
        for (const Listener& l : *from._state->listeners)
            if (l.bound && l.object) Bind(map(l.object.Get()), l.call);
}
template <class Test>
void EventCore::Erase(Test test) {
    if (_state) std::erase_if(Writable(), test);
}
EventCore::Listeners& EventCore::Writable() {
    if (!_state) _state = std::make_shared<State>();
    if (_state->listeners.use_count() > 1) _state->listeners = std::make_shared<Listeners>(*_state->listeners);
    return *_state->listeners;
}

}  // namespace base
