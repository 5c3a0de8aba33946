#pragma once

#include "platform/space/Visual.h"
#include "viewer/frames/Frame2d.h"

namespace client {

// One kind of spectator, and how many of them there are beside the others.
struct ViewerWatcherTypeSettings {
    std::string state;  // What the figure does while nobody scores.
    float SpawnWeight = 1;
    void Describe(Description& d) { d("state", state)("SpawnWeight", SpawnWeight); }
};

// The crowd: a card on nearly every seat, in the colours of the two clubs. The cards show the footballer's figure,
// photographed when the scene starts; one clock moves them all, and the flags too. It needs Billboards beside it.
class ViewerWatchersSpawner : public Component {
public:
    void Describe(Description& d) override;
    void Start() override;
    void Update() override;

    void SetWatchersSpeed(float speed);  // 1 is their usual pace; above it, those of the side that scored jump.
    void SetScorers(engine::TeamType team) { _scorers = team; }
    void Clear();

private:
    void Seat(const Color& home, const Color& homeTrim, const Color& guest, const Color& guestTrim);

    std::vector<ViewerWatcherTypeSettings> Settings;
    float _speed = 1, _clock = 0;
    engine::TeamType _scorers = engine::TeamType::HOME;
    bool _isMoving = true;
};

}  // namespace client
