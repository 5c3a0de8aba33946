#include "app/EventManager.h"

#include "base/Describe.h"

#include <map>

namespace client {

namespace {
using InGameListeners = std::map<InGameEvent, Event<const CallEventArgs&>>;
InGameListeners& Listeners() {
    static InGameListeners all;
    return all;
}
}  // namespace

Event<const CallEventArgs&>& EventManager::Of(InGameEvent event) { return Listeners()[event]; }

void EventManager::CallEvent(InGameEvent event, std::any content) { Of(event).Raise({event, std::move(content)}); }

void EventManager::RemoveEventListeners(const Target* listener) {
    for (auto& [event, listeners] : Listeners()) listeners.RemoveAll(listener);
}

// Those who are being called may be among them: the events themselves stay.
void EventManager::ClearAll() {
    for (auto& [event, listeners] : Listeners()) listeners.Clear();
}

void EventManager::WarnOfTwice(InGameEvent event, const std::type_info& listener) {
    Log(LogLevel::Warning, "EventManager.AddEventListener WARNING - [" + ToText(event) +
                               "] already contains callback [" + TypeName(listener) + "]");
}

}  // namespace client
