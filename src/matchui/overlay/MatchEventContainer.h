#pragma once

#include "base/Namespaces.h"
#include "engine/core/GameEvents.h"
#include "platform/scene/Component.h"

#include <deque>

namespace platform {
class CanvasGroup;
}

namespace client {

// Shows what one event was, and who it happened to.
class MatchEventPlate : public Component {
public:
    virtual void Init(const engine::GameEvent& gameEvent) = 0;
};

enum class EventContainerType { Left, Right };  // The user's side, and the opponent's.

// Slides in the plates of one side, one after the other; changes that were made together are shown together.
class MatchEventContainer : public Component {
public:
    void Describe(Description& d) override;
    void Start() override;

    void Clear();
    void SetShown(bool shown);  // Hiding clears it; what happens while it is hidden is shown afterwards.

private:
    void OnGameEvent(const engine::AbstractGameEvent& event);
    void CheckNextEvent();
    Task ShowEvents();
    engine::GameEventType ProcessNextEvent();
    void RemovePlates();
    bool IsLeft() const { return _containerType == EventContainerType::Left; }

    EventContainerType _containerType = EventContainerType::Left;
    Weak<CanvasGroup> _group;
    float _shadowFadeTime = .35f;
    std::deque<engine::GameEvent> _eventsQueue;
    Tasks::Id _showDelay;
    bool _isShown = true;
};

}  // namespace client
