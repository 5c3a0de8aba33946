#pragma once

#include "viewer/post/UnitMoment.h"

namespace client {

class AnimationAdder;

// Fills the gaps between somebody's clips: where he goes, how fast, and where he faces. He faces his way when he runs,
// the ball when he tracks it, and what he watches when he stands; he turns at a body's pace, and in time for his next
// clip. One who stands long turns on the spot, and does something to pass the time.
class Locomotion {
public:
    static constexpr float V_WALKING = 1.6f, V_RUNNING_MAX = 8.8f;
    static float GetRunningVelocity(float distance);  // Metres a second for a frame's step: 0, or between those two.

    explicit Locomotion(AnimationAdder& clips) : _clips(clips) {}

    void FindMovingSegmentsAndAddMotion(const UnitMoment& start);  // From there to the end of the stretch.

private:
    void HandleMoving(const UnitMoment& first, int frames);
    void AddStandingLineToFrames(const UnitMoment& first, int frames);

    AnimationAdder& _clips;
    int _lastIdleInsID = -1, _lastIdleOffset = -2;
};

}  // namespace client
