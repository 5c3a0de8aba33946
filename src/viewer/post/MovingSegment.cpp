#include "viewer/post/MovingSegment.h"

#include <glm/gtc/constants.hpp>

#include <optional>

namespace client {

namespace {
constexpr float RUNNERS_TURN = 14, STRAFERS_TURN = 35;  // Degrees in a frame.
constexpr float EASE_FRAMES = 18, BUMP_FRAMES = 14;
constexpr float BALL_AT_HIS_FEET = .6f;  // Metres: nearer than this it lies in no direction.

float Eased(float share) { return std::sin(std::clamp(share, 0.f, 1.f) * glm::half_pi<float>()); }

// The engine lets a man who stands creep by a centimetre or two. That is no way.
float WayBetween(glm::vec2 from, glm::vec2 to) { return Vec2Equals(from, to) ? 0 : glm::distance(from, to); }

std::optional<KeyPoint> NodalPointAt(const UnitMoment& at, bool isBeginning) {
    using enum UnitMovingState;
    const UnitInfo3d &unit = at.Unit(), &next = at.Unit(1);
    const glm::vec2 before = at.Place(-1), here = unit.Coords, after = next.Coords;
    const auto point = [&](UnitMovingState state, float move, bool strafes) {
        return KeyPoint{at.Time(), here, move, strafes ? at.DirToBall(0, 0) : move, state, strafes};
    };
    if (IsUnitStanding(before, here, after)) return {};
    if (IsUnitStarting(before, here, after, isBeginning))
        return point(START_MOVE, GetAngleNorm(here, after), next.IsStrafing());
    if (IsUnitStopping(before, here, after)) return point(STOP_MOVE, GetAngleNorm(before, here), unit.IsStrafing());
    if (unit.IsStrafing())
        return next.IsStrafing() ? std::nullopt : std::optional(point(MOVE, at.DirToBall(0, 0), true));
    const float outgoing = GetAngleNorm(here, after);
    if (!next.IsStrafing() && IsAnglesSimilarDeg(GetAngleNorm(before, here), outgoing)) return {};
    return point(MOVE, outgoing, false);
}
}  // namespace

std::vector<KeyPoint> FindNodalPoints(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end,
                                      LoopAnimation loop) {
    std::vector<KeyPoint> points;
    bool isBeginning = loop != LoopAnimation::Run && loop != LoopAnimation::Walk && loop != LoopAnimation::Self;
    for (int frame = Floor(start.TimeInFrames) + 1; frame < Floor(end.TimeInFrames); ++frame)
        if (const auto point = NodalPointAt(way.Later(frame - way.frame), std::exchange(isBeginning, false)))
            points.push_back(*point);
    return points;
}

std::vector<MovingSegment> GetMovingSegments(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end,
                                             const std::vector<KeyPoint>& nodalPoints) {
    std::vector<MovingSegment> segments;
    segments.reserve(nodalPoints.size() + 1);
    const KeyPoint* from = &start;
    for (const KeyPoint& point : nodalPoints) segments.emplace_back(way, *std::exchange(from, &point), point);
    segments.emplace_back(way, *from, end);
    return segments;
}

MovingSegment::MovingSegment(const UnitMoment& way, const KeyPoint& start, const KeyPoint& end)
    : StartPoint(start), EndPoint(end), StartFillFrame(Floor(start.TimeInFrames)),
      EndFillFrame(Floor(end.TimeInFrames)), _way(way) {
    CalcSegment();
}

void MovingSegment::CalcSegment() {
    SegmentStrafe = At(std::min(EndFillFrame, StartFillFrame + 1)).Unit().IsStrafing();
    EndMoveAngle = EndPoint.MoveAngle;
    if (EndFillFrame - 1 > StartFillFrame)
        EndMoveAngle = GetMoveAngleNorm(_way.frames, EndFillFrame - 1, _way.footballer, EndMoveAngle);
    Distance = CalcSegmentDistance();
    VelocityAvr = MovingCalculator::GetRunningVelocity(EndPoint.TimeInFrames - StartPoint.TimeInFrames, Distance);
}

float MovingSegment::CalcSegmentDistance() const {
    const glm::vec2 first = At(StartFillFrame).Place();
    glm::vec2 place = first;
    float distance = 0;
    for (int frame = StartFillFrame + 1; frame <= EndFillFrame; ++frame) {
        const glm::vec2 next = At(frame).Place();
        distance += WayBetween(std::exchange(place, next), next);
    }
    // One who sets off only within the last frame has stood all the while.
    if (distance == 0 && EndFillFrame > StartFillFrame) return 0;
    if (StartPoint.TimeInFrames > static_cast<float>(StartFillFrame)) distance += WayBetween(StartPoint.Coords, first);
    if (EndPoint.TimeInFrames > static_cast<float>(EndFillFrame)) distance += WayBetween(EndPoint.Coords, place);
    return distance;
}

void MovingSegment::BuildCues(AnimationBuilder& builder) {
    const auto cue = [&](const char* name, const KeyPoint& point, float offset, float move) {
        BlendParams blend{{"Velocity", VelocityAvr}, {"StrafeAngle", NormalizeAngle(point.ViewAngle - move)}};
        AnimationPtr clip =
            builder.BuildAnimation(name, At(Floor(point.TimeInFrames)), offset, point.ViewAngle, std::move(blend));
        clip->EndAt(clip->StartTime() + 1, clip->StartFillFrame + 1);
        clip->Cue = point.MovingState;
        return clip;
    };
    if (IsStanding()) return;
    if (StartPoint.MovingState == UnitMovingState::START_MOVE)
        StartMoveAnimation =
            cue(MovingCalculator::GetStartMotionName(VelocityAvr), StartPoint, 0, StartPoint.MoveAngle);
    if (EndPoint.MovingState == UnitMovingState::STOP_MOVE) {
        const bool prepares = At(EndFillFrame).Unit().State == engine::InstantUnitState::GK_PREPARE;
        StopMoveAnimation = cue(prepares ? "Gk Prepare" : "Stand Idle", EndPoint, -1, EndMoveAngle);
    }
}

void MovingSegment::AddSegmentStartAnimation() const { AddCue(StartMoveAnimation, 1); }
void MovingSegment::AddSegmentEndAnimation() const { AddCue(StopMoveAnimation, 0); }

void MovingSegment::AddCue(const AnimationPtr& cue, int framesBeyond) const {
    const int first = std::max(cue->StartFillFrame, StartFillFrame), last = std::min(cue->EndFillFrame, EndFillFrame);
    const float velocity = MaxVelocity(first, last + framesBeyond);
    float move = cue->StartPoint.ViewAngle;
    for (int frame = first; frame <= last; ++frame) {
        UnitInfo3d& unit = At(frame).Unit();
        if (unit.Deed()) continue;  // A clip that begins or ends within this frame keeps it.
        unit.MoveAngle = move = GetMoveAngleNorm(_way.frames, frame, _way.footballer, move);
        unit.ViewAngle = cue->StartPoint.ViewAngle;
        unit.Velocity = velocity;
        unit.Animation = cue;
    }
}

float MovingSegment::MaxVelocity(int first, int last) const {
    float most = std::max(MovingCalculator::V_WALKING, VelocityAvr);
    for (int frame = first; frame <= last; ++frame)
        most = std::max(most, MovingCalculator::GetRunningVelocity(1, At(frame).StepLength(0)));
    return most;
}

void MovingSegment::SetUnitAngle(int frame, UnitInfo3d& unit, float previousView) const {
    const float length = EndPoint.TimeInFrames - StartPoint.TimeInFrames;
    if (length < MovingCalculator::EPSILON) return;
    const float progress = (static_cast<float>(frame) - StartPoint.TimeInFrames) / length;
    const float bump = Eased((length / BUMP_FRAMES + 1) * (1 - std::abs(2 * progress - 1)));
    const float atStart =
        StartPoint.IsStrafe || std::abs(StartPoint.MoveAngle - StartPoint.ViewAngle) > MovingCalculator::EPSILON;
    const float within = SegmentStrafe, atEnd = EndPoint.IsStrafe;
    const float strafe = std::lerp(progress < .5f ? atStart : atEnd, within, bump);

    float target = unit.MoveAngle;
    if (strafe > 0) {
        float view = LerpAngle(StartPoint.ViewAngle, EndPoint.ViewAngle, Eased((length / EASE_FRAMES + 1) * progress));
        const glm::vec3 ball = FrameAt(_way.frames, frame).BallCoords3d;
        const bool isAtHisFeet = glm::distance(unit.Coords, glm::vec2(ball)) < BALL_AT_HIS_FEET;
        view = LerpAngle(view, isAtHisFeet ? unit.MoveAngle : GetAngleToBallNorm(unit.Coords, ball), strafe);
        target = LerpAngle(target, view, strafe);
    }
    unit.ViewAngle = MoveTowardsAngle(previousView, target, std::lerp(RUNNERS_TURN, STRAFERS_TURN, strafe));
}

}  // namespace client
