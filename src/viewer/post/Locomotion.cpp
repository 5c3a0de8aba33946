#include "viewer/post/Locomotion.h"

namespace client {

namespace {
constexpr float SLIGHT_TURN = 10;  // Degrees.
constexpr int FRAMES_TO_TURN = 6, FRAMES_TO_IDLE = 20, FRAMES_OF_AN_IDLE = 12;

void Stand(UnitInfo3d& unit, float view) {
    unit.MoveAngle = unit.ViewAngle = NormalizeAngle(view);
    unit.Velocity = 0;
}

bool IsOnGuard(const UnitInfo3d& unit) {
    return unit.IsStrafing() || unit.State == engine::InstantUnitState::GK_PREPARE;
}

// It never takes a frame from the clip that follows.
void AddWhileStanding(const AnimationPtr& clip, const UnitMoment& at) {
    for (int frame = clip->StartFillFrame; frame <= clip->EndFillFrame; ++frame)
        if (UnitInfo3d& unit = at.Unit(frame - at.frame); !unit.Deed()) unit.Animation = clip;
}
}  // namespace

void Locomotion::FindMovingSegmentsAndAddMotion(const UnitMoment& way) {
    const auto [first, last] = way.stretch;
    KeyPoint from = CreateKeyPointAtFrame(way.frames, first, way.footballer);
    LoopAnimation loop = LoopAnimation::IDLE;
    for (int frame = first; frame < last; ++frame) {
        const AnimationPtr clip = way.Unit(frame - way.frame).Animation;
        if (!clip) continue;
        if (clip->StartTime() > from.TimeInFrames)
            HandleMoving(way, from, clip->StartPoint, loop);
        else if (clip->EndTime() <= from.TimeInFrames)
            continue;
        from = clip->EndPoint;
        loop = clip->CoreAnimation().EndAnimation();
    }
    const KeyPoint end = CreateKeyPointBeforeFadeIn(way.frames, last, way.footballer);
    if (end.TimeInFrames <= from.TimeInFrames) return;
    HandleMoving(way, from, end, loop);

    // No segment fills its last frame, and the last one of a time stays in sight.
    const UnitMoment cut = way.Later(last - way.frame);
    cut.Unit().MoveAngle = cut.Unit(-1).MoveAngle;
    cut.Unit().ViewAngle = cut.Unit(-1).ViewAngle;
}

void Locomotion::HandleMoving(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end, LoopAnimation loop) {
    AddSegmentsToFrames(GetMovingSegments(way, start, end, FindNodalPoints(way, start, end, loop)),
                        loop == LoopAnimation::BallIdle);
}

// Any clip, even a cue, would make a keeper let go of the ball.
void Locomotion::AddSegmentsToFrames(std::vector<MovingSegment> segments, bool holdsBall) {
    for (MovingSegment& segment : segments) {
        if (!holdsBall) segment.BuildCues(_builder);
        if (segment.IsStanding())
            AddStandingLineToFrames(segment, holdsBall);
        else
            AddMovingLineToFrames(segment);
    }
}

void Locomotion::AddMovingLineToFrames(const MovingSegment& segment) {
    if (segment.StartMoveAnimation) segment.AddSegmentStartAnimation();
    if (segment.StopMoveAnimation) segment.AddSegmentEndAnimation();
    float move = segment.StartPoint.MoveAngle, view = segment.StartPoint.ViewAngle;
    for (int frame = Ceil(segment.StartPoint.TimeInFrames); frame < segment.EndFillFrame; ++frame) {
        const UnitMoment at = segment.At(frame);
        UnitInfo3d& unit = at.Unit();
        unit.MoveAngle = move = GetMoveAngleNorm(at.frames, frame, at.footballer, move);
        segment.SetUnitAngle(frame, unit, view);
        view = unit.ViewAngle;
        unit.Velocity = MovingCalculator::GetRunningVelocity(1, at.StepLength(0));
    }
}

void Locomotion::AddStandingLineToFrames(const MovingSegment& segment, bool holdsBall) {
    const KeyPoint &from = segment.StartPoint, &to = segment.EndPoint;
    const int start = Ceil(from.TimeInFrames), end = Ceil(to.TimeInFrames);
    for (int frame = start; frame < end; ++frame) {
        const UnitMoment at = segment.At(frame);
        const float progress = (at.Time() - from.TimeInFrames) / (to.TimeInFrames - from.TimeInFrames);
        Stand(at.Unit(),
              end - start < FRAMES_TO_TURN ? LerpAngle(from.ViewAngle, to.ViewAngle, progress) : at.SightDir());
    }
    if (end - start < FRAMES_TO_TURN || holdsBall) return;
    const int free = AddTurningAnimation(segment);
    if (end - free >= FRAMES_TO_IDLE && !IsOnGuard(segment.At(end - 1).Unit()))
        AddIdleInsertsAnimations(segment.At(free + 1), end);
}

// Returns the frame from which he just stands. He keeps following what he watches from then on.
int Locomotion::AddTurningAnimation(const MovingSegment& segment) {
    const KeyPoint& from = segment.StartPoint;
    const UnitMoment start = segment.At(Ceil(from.TimeInFrames));
    const float turn = DeltaAngle(from.ViewAngle, start.SightDir(1));
    if (IsOnGuard(start.Unit(1)) || from.Type == KeyPointType::AnimationEnd ||
        from.MovingState == UnitMovingState::FADEOUT || std::abs(turn) <= SLIGHT_TURN)
        return start.frame;
    const AnimationPtr clip = _builder.BuildAnimation("Turning Stand", start, 0, from.ViewAngle,
                                                      {{"StrafeAngle", -turn}, {"TurnAngle", turn}});
    AddWhileStanding(clip, start);
    for (int frame = clip->StartFillFrame; frame <= clip->EndFillFrame; ++frame)
        segment.At(frame).Unit().ViewAngle = from.ViewAngle;
    return clip->EndFillFrame + 2;
}

void Locomotion::AddIdleInsertsAnimations(const UnitMoment& start, int endFrame) {
    constexpr float BESIDE_THE_BALL = 6;
    constexpr int CALM_IDLES = 3;
    const UnitMoment at = start.Later(RandomUnique(endFrame - start.frame - FRAMES_OF_AN_IDLE, _lastIdleOffset, 2));
    // The later ones call for the ball and bounce: not the referee, nor one who stands over it.
    const bool isCalm = at.footballer == RefereePlayer() || glm::distance(at.Place(), at.BallPlace()) < BESIDE_THE_BALL;
    const std::string name = isCalm ? _builder.DrawVariant("Idle Ins", CALM_IDLES) : _builder.DrawVariant("Idle Ins");
    AddWhileStanding(_builder.BuildAnimation(name, at, 0, at.Unit().ViewAngle), at);
}

}  // namespace client
