#pragma once

#include "platform/animation/figure/FigureAnimator.h"
#include "platform/animation/figure/FootPlanter.h"
#include "viewer/frames/PostProcessorUtils.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/stadium/Balance.h"
#include "viewer/stadium/Gait.h"

namespace client {

inline vec3 ConvertBallCoords(vec3 onPitch) { return {onPitch.x, onPitch.z + BALL_HEIGHT, onPitch.y}; }

// Turns one unit's track into a moving body; it needs no scene. The clip that is placed on the track plays over his
// gait: wherever the match moves him and the clip can spare his legs, they run. Its clock is the playback's, and after
// a jump it lives through the last seconds again, so that pausing and rewinding leave no wrong pose.
class FootballerMover {
public:
    FootballerMover();
    void Update(const Playhead& at, const engine::Footballer* unit);  // He is in both of its frames.

    const BonePlace& Place() const { return _place; }  // In the scene, on the grass.
    const Pose& GetPose() const { return _pose; }      // From there.
    BonePlace InScene(size_t bone) const { return _place * _pose[bone]; }
    vec3 Contact() const;                  // In the scene: where the ball would touch what his clip plays it with.
    std::optional<vec3> BallBone() const;  // In the scene, while he has the ball in his hands or on a string.
    float OpenMouth() const { return _stance[Stance::MOUTH].x; }

    const AnimationVamra* Clip() const { return _clip; }  // nullptr between clips.
    const FigureAnimator& Animator() const { return _animator; }
    bool HeadControl() const { return !_clip; }
    float GaitShare() const { return _gaitShare; }  // How much of his legs is the gait's, from 0 to 1.

private:
    struct Moment;
    void Restart(const Playhead& at, const engine::Footballer* unit);
    void Step(const Moment& now, float seconds);
    void ChooseState(const Moment& now, float seconds);
    void MoveFootballerWithAnimation(const Moment& now, const AnimationVamra& clip, float seconds);
    void FindTouch(const Moment& now, const AnimationVamra& clip);
    void WatchDog(const Moment& now, int32_t resting);
    bool IsLying() const;
    int32_t RestingState(const Moment& now) const;
    void SetupMovement(const Moment& now, float seconds);
    void Turn(const Moment& now, float seconds);
    void FindStance(const Moment& now);
    void WatchBall(const Moment& now, float seconds);
    void MeetBall(const Moment& now);

    FigureAnimator _animator;
    Gait _gait;
    Balance _balance;
    FootPlanter _planter;
    const AnimationVamra* _clip = nullptr;
    int _frame = -1;
    float _bias = 0;

    BonePlace _place;
    Sprung<float> _facing;  // Degrees in the scene: 0 along z, 90 along x.
    float _chestTurn = 0, _headTurn = 0, _gaitShare = 0;
    float _touchTime = 0;  // When his clip meets the ball; and where the two are then, from his place:
    vec3 _ballAtTouch{0};  // in the scene's directions,
    vec3 _boneAtTouch{0};  // and in his own.
    bool _runsForward = true, _holdsBall = false, _leadsBall = false;
    Stance _stance;
    Pose _pose;
};

}  // namespace client
