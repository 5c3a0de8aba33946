#pragma once

#include "platform/scene/Component.h"

namespace client {

// Calls its listeners about once a second, whatever the time scale: all countdowns run by it. After a long frame or a
// pause there is one tick, never several at once. A listener is heard until its object is gone.
class Routiner : public Component {
public:
    template <class T, class U>
    void AddOnTimerTick(T* listener, void (U::*method)()) {
        if (!_onTick.Add(listener, method)) WarnOfTwice(typeid(*listener));
    }
    template <class T, class U>
    void RemoveOnTimerTick(T* listener, void (U::*method)()) {
        _onTick.Remove(listener, method);
    }
    void RemoveOnTimerTick(const Target* listener) { _onTick.RemoveAll(listener); }
    void ClearAll() { _onTick.Clear(); }

    void Update() override;

private:
    static void WarnOfTwice(const std::type_info& listener);

    Event<> _onTick;
    double _lastTimeTick = 0;
};

}  // namespace client
