#pragma once

#include "viewer/post/MovingSegment.h"

namespace client {

// Fills the gaps between somebody's clips: where he goes, how fast, and where he faces. Each gap is cut into segments
// where his movement changes. Starts and stops get a cue; one who stands long turns on the spot, and does something to
// pass the time. At a segment's start the angles may jump: the body that follows them has its own pace.
class Locomotion {
public:
    explicit Locomotion(AnimationBuilder& builder) : _builder(builder) {}

    void FindMovingSegmentsAndAddMotion(const UnitMoment& way);  // He is on the pitch in all of its stretch.

private:
    void HandleMoving(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end, LoopAnimation loop);
    void AddSegmentsToFrames(std::vector<MovingSegment> segments, bool holdsBall);
    void AddMovingLineToFrames(const MovingSegment& segment);
    void AddStandingLineToFrames(const MovingSegment& segment, bool holdsBall);
    int AddTurningAnimation(const MovingSegment& segment);
    void AddIdleInsertsAnimations(const UnitMoment& start, int endFrame);

    AnimationBuilder& _builder;
    int _lastIdleOffset = -2;
};

}  // namespace client
