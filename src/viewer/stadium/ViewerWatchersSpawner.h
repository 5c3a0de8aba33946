#pragma once

#include "platform/space/Visual.h"

namespace client {

// One kind of spectator, and how many of them there are beside the others.
struct ViewerWatcherTypeSettings {
    std::string state;  // What the figure does while nobody scores.
    float SpawnWeight = 1;
    void Describe(Description& d) { d("state", state)("SpawnWeight", SpawnWeight); }
};

// The crowd: a card on nearly every seat, in the colours of the two clubs. The cards show the footballer's figure,
// photographed when the scene starts; one clock moves them all, and the flags too.
class ViewerWatchersSpawner : public Component {
public:
    void Describe(Description& d) override;
    void Start() override;
    void Update() override;

    void SetWatchersSpeed(float speed);                        // 1 is their usual pace.
    void SetJoy(vec2 homeAndGuests) { _joy = homeAndGuests; }  // The shares of them that jump.
    void Clear();

private:
    void Seat(std::span<const Color, 4> clubColors);  // First and second of the home side, then of the guests.

    std::vector<ViewerWatcherTypeSettings> Settings;
    Weak<Billboards> _stands, _nearStand;
    float _speed = 1, _clock = 0;
    vec2 _joy{0};
    bool _isMoving = true;
};

}  // namespace client
