#pragma once

#include "base/Log.h"
#include "base/Weak.h"

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

namespace base {

// What all events share; compiled once. Arguments travel as an array of their addresses.
class EventCore {
public:
    using Call = std::function<void(Target&, void* const* args)>;

    EventCore() = default;
    EventCore(EventCore&&) = default;
    EventCore(const EventCore& other) : _state(other._state ? std::make_shared<State>(*other._state) : nullptr) {}
    EventCore& operator=(EventCore other) {
        _state = std::move(other._state);
        return *this;
    }

    bool HasListeners() const;
    void RemoveAll(const Target* object);  // Both leave what a template bound.
    void Clear();

    void Bind(Target* object, Call call) { Insert(object, {}, std::move(call), true); }
    void CopyBound(const EventCore& from, Target* (*map)(Target*));

protected:
    using Key = std::array<char, sizeof(void (Target::*)())>;
    template <class M>
    static Key KeyOf(M method) {
        Key key;
        std::memcpy(key.data(), &method, sizeof method);
        return key;
    }
    bool Insert(Target* object, Key method, Call call, bool bound, int order = 0);  // The lowest order is called first.
    void Remove(const Target* object, Key method);
    void Raise(void* const* args) const;

private:
    struct Listener {
        Weak<Target> object;
        Key method;
        Call call;
        bool bound;
        int order;
        unsigned id;
    };
    using Listeners = std::vector<Listener>;
    struct State {
        std::shared_ptr<Listeners> listeners = std::make_shared<Listeners>();
        unsigned lastId = 0;
    };
    template <class Test>
    void Erase(Test test);
    Listeners& Writable();

    std::shared_ptr<State> _state;  // Shared with those who raise: a listener may destroy the event itself.
};

template <class T, class U, class... Args>
EventCore::Call CallOf(void (U::*method)(Args...)) {
    return [method](Target& object, void* const* args) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            (static_cast<T&>(object).*method)(*static_cast<std::remove_reference_t<Args>*>(args[I])...);
        }
        (std::index_sequence_for<Args...>());
    };
}

// Who listens: (object, method). A listener is heard no more once its object is gone.
// Raising is safe against everything that listeners do: one added meanwhile waits for the next time, one removed
// meanwhile is skipped, one that throws is logged. Raise a copy where those removed meanwhile must still be heard.
template <class... Args>
class Event : public EventCore {
public:
    // false: this object already listens with this method.
    template <class T, class U>
    bool Add(T* object, void (U::*method)(Args...)) {
        return Insert(object, KeyOf(method), CallOf<T>(method), false);
    }
    template <class T, class U>
    void Remove(T* object, void (U::*method)(Args...)) {
        EventCore::Remove(object, KeyOf(method));
    }
    // For a method that doesn't need the arguments.
    template <class T, class U>
    requires(sizeof...(Args) > 0) bool Add(T* object, void (U::*method)()) {
        return Insert(object, KeyOf(method), CallOf<T>(method), false);
    }
    template <class T, class U>
    requires(sizeof...(Args) > 0) void Remove(T* object, void (U::*method)()) {
        EventCore::Remove(object, KeyOf(method));
    }

    // For a handler that carries something with it; it ends with its owner.
    template <class F>
    void Do(Target* owner, F call) {
        Insert(
            owner, {},
            [call](Target&, void* const* args) {
                [&]<size_t... I>(std::index_sequence<I...>) {
                    call(*static_cast<std::remove_reference_t<Args>*>(args[I])...);
                }
                (std::index_sequence_for<Args...>());
            },
            false);
    }
    void Raise(Args... args) const {
        void* const addresses[] = {const_cast<void*>(static_cast<const void*>(&args))..., nullptr};
        EventCore::Raise(addresses);
    }
};

}  // namespace base
