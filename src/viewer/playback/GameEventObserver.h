#pragma once

#include "base/Event.h"
#include "engine/core/Frame.h"

#include <map>

namespace client {

// Tells the engine's events when playback reaches their frame: once each time that it comes there from another one.
class GameEventObserver {
public:
    using GameEvent = Event<const engine::AbstractGameEvent&>;

    GameEvent& Of(engine::GameEventType type) { return _gameCallbacks[type]; }

    void Update(const engine::Frame& frame, int frameIndex) {
        if (std::exchange(_lastCheckedFrameIndex, frameIndex) == frameIndex) return;
        for (const engine::GameEventPtr& event : frame.GameEvents) NotifyListeners(*event);
    }
    // Raises a copy: a listener that another removes meanwhile still hears this event.
    void NotifyListeners(const engine::AbstractGameEvent& event) { GameEvent(Of(event.EventType)).Raise(event); }

private:
    std::map<engine::GameEventType, GameEvent> _gameCallbacks;
    int _lastCheckedFrameIndex = -1;
};

}  // namespace client
