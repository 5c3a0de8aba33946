#pragma once

#include "app/InGameEvent.h"
#include "base/Event.h"

#include <any>

namespace client {

// What a listener may want to know.
struct CallEventArgs {
    InGameEvent Event;
    std::any Content;  // What it is stands beside the event's name.

    // Throws when the content is of another type.
    template <class T>
    T Get() const {
        return std::any_cast<T>(Content);
    }
};

// Tells windows what changed in the game. Listeners are called at once, in the order in which they came:
//   EventManager::AddEventListener(InGameEvent::MoneyCountChange, this, &Hud::ShowMoney);
// The method takes nothing or `const CallEventArgs&`. An object that is gone hears nothing, so nobody has to remove
// himself at his end.
class EventManager {
public:
    static void CallEvent(InGameEvent event, std::any content = {});

    template <class T, class U, class... Args>
    static void AddEventListener(InGameEvent event, T* listener, void (U::*method)(Args...)) {
        if (!Of(event).Add(listener, method)) WarnOfTwice(event, typeid(*listener));
    }
    template <class T, class U, class... Args>
    static void RemoveEventListener(InGameEvent event, T* listener, void (U::*method)(Args...)) {
        Of(event).Remove(listener, method);
    }
    template <class T, class U, class... Args>
    static void AddEventListener(std::initializer_list<InGameEvent> events, T* listener, void (U::*method)(Args...)) {
        for (const InGameEvent event : events) AddEventListener(event, listener, method);
    }
    template <class T, class U, class... Args>
    static void RemoveEventListener(std::initializer_list<InGameEvent> events, T* listener,
                                    void (U::*method)(Args...)) {
        for (const InGameEvent event : events) RemoveEventListener(event, listener, method);
    }
    static void RemoveEventListeners(const Target* listener);
    static void ClearAll();

private:
    static Event<const CallEventArgs&>& Of(InGameEvent event);
    static void WarnOfTwice(InGameEvent event, const std::type_info& listener);
};

}  // namespace client
