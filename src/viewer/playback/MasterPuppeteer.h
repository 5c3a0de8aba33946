#pragma once

#include "platform/scene/Object.h"
#include "viewer/frames/Frame3d.h"
#include "viewer/playback/CameraManager.h"

#include <deque>
#include <map>

namespace engine {
class TimeRecord;
}

namespace client {

class FootballerPuppet;

// The moment that is shown: between two of the match's frames.
struct Playhead {
    const std::deque<Frame3d>& frames;  // All so far.
    int frameIndex = 0;
    float bias = 0;
    bool hasJumped = false;  // It did not come here by playing: the first picture, a rewind, a change of the view.

    const Frame3d& Ahead(int count) const;  // Or the last one before the next cut.
    const Frame3d& From() const { return frames[static_cast<size_t>(frameIndex)]; }
    const Frame3d& To() const { return frames[std::min(static_cast<size_t>(frameIndex) + 1, frames.size() - 1)]; }
};

// Turns frames into the moving scene of one view, and stands on the object that holds all of that view. It keeps a
// figure for each unit, shows the plate of the man on the ball, and aims the camera.
// A pitch point (x, y) lies at (x, 0, y).
class MasterPuppeteer : public Component {
public:
    void Describe(Description& d) override;  // "_camera"
    void Awake() override;

    void InitPlayers(const engine::TimeRecord& time);  // The referee and all who play in it, if they are new.
    void ParseEvents(const std::vector<std::shared_ptr<const engine::GameEvent>>& events);  // Of the match so far.

    void Show(const Playhead& at);  // In every frame that plays, and once after each jump while it is paused.

    virtual bool IsReady() const { return true; }  // Until its view can be seen, playback waits.
    CameraManager& GetCamera() const { return *_camera; }
    RectTransform* Ball() const { return _ball.Get(); }
    const UnitMap<Weak<FootballerPuppet>>& Puppets() const { return _players; }

protected:
    // Both as children of its object.
    virtual Object& AddBall() = 0;
    virtual FootballerPuppet& AddPuppet() = 0;

    // Figures first, so that one may take the ball into his hands. Those who are not on the pitch are inactive.
    virtual void MoveFootballer(FootballerPuppet& puppet, const engine::Footballer* footballer, const Playhead& at) = 0;
    virtual void MoveBall(const Playhead& at) = 0;

private:
    void AddPlayer(const engine::Footballer* footballer);
    void ShowHolder(const Playhead& at);
    void SetCameraMode(const Playhead& at);
    FootballerPuppet* PuppetOf(const engine::Footballer* footballer) const;

    UnitMap<Weak<FootballerPuppet>> _players;
    std::map<const engine::Footballer*, std::vector<const engine::GameEvent*>> _playersEvents;
    const engine::Footballer* _lastFootballerWithBall = nullptr;
    engine::CameraMode _cameraMode = engine::CameraMode::BALL;
    Weak<CameraManager> _camera;
    Weak<RectTransform> _ball;
};

}  // namespace client
