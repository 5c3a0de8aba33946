#pragma once

#include "platform/space/Visual.h"

namespace client {

// The crowd: a card on nearly every seat, in the colours of the two clubs, and substitutes and stewards beside the
// pitch. There is no object for any of them: one clock moves them all, and the flags too.
class ViewerWatchersSpawner : public Component {
public:
    void Describe(Description& d) override;
    void Start() override;
    void Update() override;

    void SetWatchersSpeed(float speed);                        // 1 is their usual pace.
    void SetJoy(vec2 homeAndGuests) { _joy = homeAndGuests; }  // The shares of them that jump.

private:
    Weak<Billboards> _stands, _nearStand;
    float _speed = 1, _clock = 0;
    vec2 _joy{0};
    bool _isMoving = true;
};

}  // namespace client
