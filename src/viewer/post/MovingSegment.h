#pragma once

#include "viewer/post/AnimationBuilder.h"
#include "viewer/post/MovingCalculator.h"

namespace client {

// A piece of somebody's way between two key points: he stands, or goes on in one manner without a sharp turn.
// `way` is any moment of his in that stretch of play.
class MovingSegment {
public:
    MovingSegment(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end);

    bool IsStanding() const { return Distance < MovingCalculator::EPSILON; }
    UnitMoment At(int frame) const { return _way.Later(frame - _way.frame); }

    void BuildCues(AnimationBuilder& builder);  // Where it begins with a start, or ends with a stop.
    void AddSegmentStartAnimation() const;
    void AddSegmentEndAnimation() const;

    // Where he faces in that frame: along his way, or at the ball, eased in and out.
    void SetUnitAngle(int frame, UnitInfo3d& unit, float previousView) const;

    KeyPoint StartPoint, EndPoint;
    int StartFillFrame, EndFillFrame;
    float VelocityAvr = 0, Distance = 0;
    bool SegmentStrafe = false;
    float EndMoveAngle = 0;                              // Of his last step.
    AnimationPtr StartMoveAnimation, StopMoveAnimation;  // The cues; none without a start or a stop.

private:
    void CalcSegment();
    float CalcSegmentDistance() const;
    float MaxVelocity(int first, int last) const;
    void AddCue(const AnimationPtr& cue, int framesBeyond) const;

    UnitMoment _way;
};

// Where he starts, stops, turns sharply, or begins or ceases to strafe: all strictly between the two points.
// `loop` follows the clip before them.
std::vector<KeyPoint> FindNodalPoints(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end,
                                      LoopAnimation loop);
std::vector<MovingSegment> GetMovingSegments(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end,
                                             const std::vector<KeyPoint>& nodalPoints);

}  // namespace client
