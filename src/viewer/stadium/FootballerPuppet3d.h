#pragma once

#include "viewer/playback/FootballerPuppet.h"
#include "viewer/stadium/FootballerMover.h"

namespace client {

class PlayerRenderer;

// A footballer or the referee in the stadium: the template FootballerLow.
class FootballerPuppet3d : public FootballerPuppet {
public:
    void Describe(Description& d) override;
    void SetPlayer(const Player* player) override;

    void Move(const Playhead& at, const engine::Footballer* footballer);
    const FootballerMover& Mover() const { return _mover; }

private:
    Weak<PlayerRenderer> _renderer;
    FootballerMover _mover;
    float _plateHeight = 0;
};

}  // namespace client
