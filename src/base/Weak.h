#pragma once

#include "base/Namespaces.h"

#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace base {

// Base of everything that others may remember for longer than one call.
class Target {
public:
    Target() = default;
    Target(const Target&) {}  // A copy is somebody else: nobody who knew the original knows it.
    Target& operator=(const Target&) { return *this; }
    virtual ~Target() { Forget(); }

protected:
    // Lets every Weak read as none already now.
    void Forget() {
        if (!_life) return;
        _life->alive = false;
        Release(std::exchange(_life, nullptr));
    }

private:
    template <class>
    friend class Weak;
    struct Life {
        int holders;
        bool alive;
    };
    static void Release(Life* life) {
        if (life && --life->holders == 0) Free(life);
    }
    // Apart, because g++ 12 takes several holders in one function for a use after this.
    [[gnu::noinline]] static void Free(Life* life) { delete life; }
    Life* Hold() const {
        if (!_life) _life = new Life{1, true};
        ++_life->holders;
        return _life;
    }
    mutable Life* _life = nullptr;  // Made when the first Weak asks for it.
};

// A stored reference that reads as nullptr once its target is gone. Main thread only. T may be an interface.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : _object(object), _life(object ? AsTarget(object)->Hold() : nullptr) {}
    Weak(const Weak& other) : _object(other._object), _life(other._life) {
        if (_life) ++_life->holders;
    }
    Weak(Weak&& other) noexcept
        : _object(std::exchange(other._object, nullptr)), _life(std::exchange(other._life, nullptr)) {}
    Weak& operator=(Weak other) noexcept {
        std::swap(_object, other._object);
        std::swap(_life, other._life);
        return *this;
    }
    ~Weak() { Target::Release(_life); }

    T* Get() const { return _life && _life->alive ? _object : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {  // A mistake that the frame's barrier logs, instead of a crash.
        if (T* object = Get()) return *object;
        throw std::runtime_error(std::string("nothing is there: ") + typeid(T).name());
    }
    explicit operator bool() const { return Get(); }
    bool operator==(const Weak& other) const { return Get() == other.Get(); }

private:
    static const Target* AsTarget(T* object) {
        if constexpr (std::is_base_of_v<Target, T>)
            return object;
        else
            return dynamic_cast<const Target*>(object);
    }
    T* _object = nullptr;
    Target::Life* _life = nullptr;
};

}  // namespace base
