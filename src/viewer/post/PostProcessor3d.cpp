/*
 * Turns 2D frames into 3D ones and corrects them stretch by stretch, a stretch being what lies
 * between two cuts. Within a stretch the referee is led aside first, then clips are set for what
 * the units do, the ball's flight is fitted to them, and locomotion follows. Moving units apart
 * and limiting their steps come last. The steps hand nothing to one another but the frames, which
 * they change in place, so their order matters. A final pass over the whole time notes each unit's
 * latest clip.
 */
#include "viewer/post/PostProcessor3d.h"

#include "platform/animation/figure/MotionSet.h"
#include "viewer/post/Detours.h"
#include "viewer/post/Elbowroom.h"
#include "viewer/post/RefereeWay.h"

namespace client {

namespace {
Frames3d CreateFrames3d(int startFrameIndex, std::vector<Frame2d> frames2d) {
    Frames3d frames;
    frames.reserve(frames2d.size());
    for (Frame2d& frame : frames2d) frames.emplace_back(std::move(frame), startFrameIndex);
    return frames;
}

// Everybody's first frame of the stretch, and for how long he stays: substitutes come and go in the middle of one.
std::vector<UnitMoment> FindWaysOfUnits(Frames3d& frames, FramesSegment stretch) {
    std::vector<UnitMoment> ways;
    for (int first = stretch.StartFrame; first <= stretch.EndFrame; ++first)
        for (const auto& [footballer, unit] : FrameAt(frames, first).FootballersInfo) {
            // He was there a frame ago, so his way is already listed. One who leaves and comes
            // back gets two ways.
            if (first > stretch.StartFrame && GetUnitInfo(frames, first - 1, footballer)) continue;
            int last = first;
            while (last < stretch.EndFrame && GetUnitInfo(frames, last + 1, footballer)) ++last;
            // The stretch is narrowed to his own presence, so looking ahead or back along his way
            // is clamped to frames that he is in.
            ways.emplace_back(frames, footballer, first, FramesSegment{first, last});
        }
    return ways;
}

// After the clips: a save gives the whole flight a new shape.
void LiftOverWalls(BallCorrections& ball, Frames3d& frames, FramesSegment stretch) {
    constexpr float OVER_JUMPING_HEADS = 2.3f;
    for (int frame = stretch.StartFrame; frame < stretch.EndFrame; ++frame)
        for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo)
            if (unit.State == engine::InstantUnitState::WALL_JUMP)
                ball.LiftOver({frames, footballer, frame, stretch}, OVER_JUMPING_HEADS);
}

// Neither plays the ball that they have fouled for, and both have to stay where their clips need them.
void DropBesideStruggles(BallCorrections& ball, Frames3d& frames, FramesSegment stretch) {
    for (int frame = stretch.StartFrame + 1; frame < stretch.EndFrame; ++frame)
        for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo) {
            if (unit.State != engine::InstantUnitState::STRUGGLE_FOUL_SUFFERER) continue;
            const UnitMoment sufferer(frames, footballer, frame, stretch);
            // Both must show their states in the same frame; a sufferer without a violator leaves
            // the ball alone.
            if (const auto violator = sufferer.FindOther(engine::InstantUnitState::STRUGGLE_FOUL_VIOLATOR))
                ball.DropBeside(sufferer, *violator);
        }
}

// While a sprinter's or an interceptor's perk shows, and a little longer.
void SetupFastRunFrame(const engine::Footballer* footballer, Frames3d& frames, int frame) {
    constexpr int FRAMES_AFTER = 3;
    const GameFrameEvents* events = FrameAt(frames, frame).PerksEvents.Find(footballer);
    if (!events) return;
    // AddEvent files just events with a PerkEvent as their source here, and adds one as soon as it
    // makes an entry, so neither back() nor the pointer fails. Of several perks the latest added
    // counts.
    const engine::Perk perk = events->back().GetSrcEvent<engine::PerkEvent>()->Perk.First;
    if (perk != engine::Perk::SPRINTER && perk != engine::Perk::INTERCEPTOR_MASTER) return;
    // Repeated from each frame that shows the perk, so the marks overlap and reach three frames
    // past the last one. Frames with a clip are passed over, which needs the clips to be set
    // already.
    for (int marked = frame; marked <= frame + FRAMES_AFTER; ++marked)
        if (UnitInfo3d* unit = GetUnitInfo(frames, marked, footballer); unit && !unit->Animation)
            unit->IsFastRun = true;
}

void FillEndAnimationsHash(Frames3d& frames) {
    constexpr int32_t STAND_IDLE = FigureHash("Stand Idle");
    UnitMap<const AnimationVamra*> latest;
    for (int number = 0; Frame3d & frame : frames) {
        for (auto& [footballer, unit] : frame.FootballersInfo) {
            const AnimationVamra*& clip = latest[footballer];
            // A clip is remembered after it has ended: one in frames 10 to 20 still gives its
            // hashes in 21 and later, until another clip starts. A fade-out without a clip forgets
            // it, and he is back to the idle stand.
            if (frame.IsFadeOut || unit.Animation) clip = unit.Animation.get();
            unit.LastAnimationHash = clip ? clip->HashName() : STAND_IDLE;
            unit.EndAnimationHash = clip ? clip->CoreAnimation().EndAnimationHash() : STAND_IDLE;
            SetupFastRunFrame(footballer, frames, number);
        }
        ++number;
    }
}
}  // namespace

// A stretch runs from the latest fade-out, or from frame 0, to the next fade-in. Fade-ins at 120
// and 300 with a fade-out at 125 give 0 to 120 and 125 to 300; 121 to 124 belong to neither. The
// fade-in is tested first, so a frame with both flags ends one stretch and starts the next. Frames
// after the last fade-in are in none.
std::vector<FramesSegment> FindFadeInFadeOutSegments(const Frames3d& frames) {
    std::vector<FramesSegment> stretches;
    for (int frame = 0, start = 0; frame <= LastFrame(frames); ++frame) {
        if (FrameAt(frames, frame).IsFadeIn) stretches.push_back({start, frame});
        if (FrameAt(frames, frame).IsFadeOut) start = frame;
    }
    return stretches;
}

Frames3d PostProcessor3d::PostProcess(std::vector<Frame2d> frames2d, int startFrameIndex) {
    Frames3d frames = CreateFrames3d(startFrameIndex, std::move(frames2d));
    for (const FramesSegment stretch : FindFadeInFadeOutSegments(frames)) {
        // These hold references to `frames`, which must not be replaced while they are in use.
        const std::vector<UnitMoment> ways = FindWaysOfUnits(frames, stretch);
        BallCorrections ball(frames, stretch, _engine);
        KeepRefereeClear(frames, stretch);
        ball.StraightenArrivals();
        AddEventsAnimations(frames, stretch);
        ball.EvenOutSpeeds();
        LiftOverWalls(ball, frames, stretch);
        DropBesideStruggles(ball, frames, stretch);
        ball.AddDribblingTouches();
        for (const UnitMoment& way : ways) _locomotion.FindMovingSegmentsAndAddMotion(way);
        // Last of all, so that a step aside is neither a start nor a turn.
        KeepApart(frames, stretch);
        // After KeepApart, so that the steps it has changed are limited too.
        for (const UnitMoment& way : ways) LimitSteps(way);
    }
    // Outside the loop, as frames between stretches need their hashes too, and after it, as it
    // reads the finished clips.
    FillEndAnimationsHash(frames);
    return frames;
}

void PostProcessor3d::AddEventsAnimations(Frames3d& frames, FramesSegment stretch) {
    // The end frame is left out: UnitMoment clamps the frame after it to itself, so a kick there
    // would have a speed of 0.
    for (int frame = stretch.StartFrame; frame < stretch.EndFrame; ++frame) {
        for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo)
            if (StateIsEvent(unit.State)) _animationAdder.AddAnimation({frames, footballer, frame, stretch});
        _animationAdder.AddUntoldTouch(frames, frame, stretch);
    }
}

}  // namespace client
