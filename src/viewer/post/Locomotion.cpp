#include "viewer/post/Locomotion.h"

#include "viewer/post/AnimationAdder.h"

#include <glm/common.hpp>

namespace client {

namespace {
constexpr float LONGEST_STEP = 1.25f;                       // Metres in a frame.
constexpr float GENTLE_TURN = 14, SHARPEST_TURN = 60;       // Degrees in a frame.
constexpr float SLIGHT_TURN = 10;                           // Degrees.
constexpr float FASTEST_STRAFE = 4.2f, SLOWEST_SPRINT = 6;  // Metres a second.
constexpr int FRAMES_TO_TURN = 6, FRAMES_TO_IDLE = 20, FRAMES_OF_AN_IDLE = 12;

float TurnTowards(float from, float to, float most) {
    return NormalizeAngle(from + std::clamp(DeltaAngle(from, to), -most, most));
}

// Nobody sprints sideways: the faster he tracks the ball, the less he turns from his way.
float WantedView(const UnitMoment& at, int offset) {
    const UnitInfo3d& unit = at.Unit(offset);
    const bool strafes = at.Unit(offset + 1).State == engine::InstantUnitState::RUN_STRAFE_FOR_BALL;
    if (at.IsStill(offset, offset + 1)) return strafes ? at.DirToBall(offset, offset) : at.SightDir(offset);
    if (!strafes) return unit.MoveAngle;
    const float haste = glm::smoothstep(FASTEST_STRAFE, SLOWEST_SPRINT, unit.Velocity);
    const float toBall = at.DirToBall(offset, offset);
    if (std::abs(DeltaAngle(unit.MoveAngle, toBall)) > 120) return haste < .5f ? toBall : unit.MoveAngle;
    return TurnTowards(unit.MoveAngle, toBall, std::lerp(120.f, 15.f, haste));
}

bool HoldsBall(const UnitMoment& at) {
    const AnimationVamra* last = GetPrevAnimation(at.frame, at.frames, at.footballer);
    return last && last->CoreAnimation().EndAnimation() == LoopAnimation::BallIdle;
}
}  // namespace

float Locomotion::GetRunningVelocity(float distance) {
    return distance > .0001f ? std::clamp(distance * FRAMES_PER_SECOND, V_WALKING, V_RUNNING_MAX) : 0;
}

void Locomotion::FindMovingSegmentsAndAddMotion(const UnitMoment& start) {
    int count = 1;
    while (start.frame + count <= start.stretch.EndFrame &&
           GetUnitInfo(start.frames, start.frame + count, start.footballer))
        ++count;

    float move = start.SightDir();
    for (int offset = 0; offset < count; ++offset) {
        UnitInfo3d &unit = start.Unit(offset), &next = start.Unit(offset + 1);
        float step = glm::distance(unit.Coords, next.Coords);
        if (step > LONGEST_STEP) {  // Whom a clip has held back catches up on foot.
            next.Coords = glm::mix(unit.Coords, next.Coords, LONGEST_STEP / step);
            step = LONGEST_STEP;
        }
        if (step > 0) move = GetAngleNorm(unit.Coords, next.Coords);
        unit.MoveAngle = move;
        unit.Velocity = &unit == &next ? start.Unit(offset - 1).Velocity : GetRunningVelocity(step);
    }

    const FramesSegment present{start.frame, start.frame + count - 1};
    for (int first = 0, end = 0; first < count; first = end + 1) {
        for (end = first; end < count && !start.Unit(end).Animation;) ++end;
        if (end > first) HandleMoving({start.frames, start.footballer, start.frame + first, present}, end - first);
    }
}

void Locomotion::HandleMoving(const UnitMoment& first, int frames) {
    const AnimationVamra *before = first.Unit(-1).Animation.get(), *after = first.Unit(frames).Animation.get();
    float view = before ? before->EndPoint.ViewAngle : WantedView(first, 0);
    for (int offset = 0; offset < frames; ++offset) {
        const float wanted = first.frame + offset == first.stretch.EndFrame ? view : WantedView(first, offset);
        const float pace = std::clamp(std::abs(DeltaAngle(view, wanted)) * .55f, GENTLE_TURN, SHARPEST_TURN);
        first.Unit(offset).ViewAngle = view = TurnTowards(view, wanted, pace);
    }
    if (after) {
        view = after->StartPoint.ViewAngle;
        for (int offset = frames - 1; offset >= 0; --offset)
            first.Unit(offset).ViewAngle = view = TurnTowards(view, first.Unit(offset).ViewAngle, SHARPEST_TURN * .75f);
    }

    for (int from = 0, end = 0; from < frames; from = end + 1) {
        for (end = from; end < frames && first.IsStill(end, end + 1);) ++end;
        if (end - from >= FRAMES_TO_TURN && !(before && HoldsBall(first)))
            AddStandingLineToFrames({first.frames, first.footballer, first.frame + from, first.stretch}, end - from);
    }
}

void Locomotion::AddStandingLineToFrames(const UnitMoment& first, int frames) {
    using enum engine::InstantUnitState;
    const auto isBusy = [&first](int offset) {
        return first.Unit(offset).State == RUN_STRAFE_FOR_BALL || first.Unit(offset).State == GK_PREPARE;
    };
    const auto place = [&first](const AnimationPtr& clip) {
        AddAnimation(clip, first.frames, first.footballer, first.stretch);
    };

    // Slight turns need no clip. This one ends facing where he would have faced by then.
    int free = 1;
    const float from = first.Unit(-1).ViewAngle, turn = DeltaAngle(from, first.Unit(FRAMES_TO_TURN - 1).ViewAngle);
    if (std::abs(turn) > SLIGHT_TURN && first.Number(-1) < first.frame && !first.Unit(-1).Animation && !isBusy(1)) {
        const AnimationPtr clip = _clips.Build("Turning Stand", first, 0, from, {{"TurnAngle", turn}});
        place(clip);
        free = clip->EndFillFrame - first.frame + 3;
    }

    // Those who face a penalty or a free kick have other things on their mind.
    if (frames - free < FRAMES_TO_IDLE - 1 || isBusy(frames - 1)) return;
    if (glm::distance(first.Place(), first.BallPlace()) < 6) return;
    const int offset = free + RandomUnique(frames - free - FRAMES_OF_AN_IDLE - 3, _lastIdleOffset, 2);
    const int kinds = first.footballer == RefereePlayer() ? 3 : 5;  // He neither calls for the ball nor bounces.
    const std::string name = "Idle Ins " + std::to_string(RandomUnique(kinds, _lastIdleInsID, 1));
    const AnimationPtr clip = _clips.Build(name, first, static_cast<float>(offset), first.Unit(offset).ViewAngle);
    for (int frame = clip->StartFillFrame; frame <= std::min(clip->EndFillFrame, first.frame + frames - 1); ++frame)
        first.Unit(frame - first.frame).Animation = clip;
}

}  // namespace client
