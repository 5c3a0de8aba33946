#pragma once

#include "platform/scene/Object.h"

namespace client {

// The camera of one view. It eases towards a place behind its target, along the touchline; for a scorer, the referee or
// a penalty it goes close.
class CameraManager : public Component {
public:
    void Describe(Description& d) override;
    void Update() override;

    enum class Shot { PLAY, CLOSE_UP, SET_PIECE, TEAM };  // The last two are wide enough for a goal.
    Shot GetShot() const { return _shot; }
    void SetShot(Shot shot, float direction);  // Where it looks, as an angle on the pitch; not during play.
    bool CutsAndTurns() const { return _cutsAndTurns; }
    void Snap();  // At once where it would come to rest: after a cut or a rewind.

    float PlateScale(vec3 place) const;  // For a world canvas there to be as large as the screen's own.

    Weak<RectTransform> Target;
    vec3 Lead{0};           // From the target to where play is going.
    float ForwardCoff = 0;  // The zoom: each unit brings it 12.5 m nearer.

private:
    void Follow(float share);

    float CameraHeight = 14, SpecialCameraHeight = 3;
    float TargetZDist = 28, SpecialZDist = 10;
    float TargetXRotation = 26, SpecialXRotation = 10;
    float MinXRight = 35, MaxXRight = 38, MinXLeft = -35, MaxXLeft = -38;  // Min: at 16:9 and wider; Max: at 4:3.
    float MinZ = -60, MaxZ = 0;
    float UIScale = 1;
    float _followShare = 1;    // Below 1 it goes only that part of the target's way from the centre spot.
    float _leanToGoal = 0;     // Metres by which it looks ahead of the ball near a goal, to have the keeper in sight.
    float _leanInwards = 0;    // The share of the ball's way to a touchline that it stays behind, with the players.
    float _specialReach = 45;  // How far along the pitch it goes in the special mode.
    float _penaltyHeight = 3.8f, _penaltyDist = 14.5f, _penaltyXRotation = 6.5f;
    float _farthestZ = 1000;    // There a stand begins: the camera then comes nearer, and lower.
    float _closeUpDepth = 0;    // Above 0: what lies so far behind a close-up's target is blurred.
    bool _cutsAndTurns = true;  // As television does. Otherwise it glides, and keeps to the touchline.

    Shot _shot = Shot::PLAY;
    float _yaw = 0;
};

// A figure beside the pitch that turns after the ball.
class CameraManController : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_minAngle, _maxAngle); }
    void LookAt(const RectTransform& target);

private:
    float _minAngle = 0, _maxAngle = 360;
};

// Of all those below its object.
class CameraManManager : public Component {
public:
    void Start() override;
    void LookAt(const RectTransform& target);

private:
    std::vector<Weak<CameraManController>> _cameraMans;
};

}  // namespace client
