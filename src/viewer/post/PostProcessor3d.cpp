#include "viewer/post/PostProcessor3d.h"

#include "viewer/post/Elbowroom.h"

namespace client {

namespace {
void FillEndAnimationsHash(Frames3d& frames) {
    constexpr int32_t STAND_IDLE = AnimatorHash("Stand Idle");
    UnitMap<const AnimationVamra*> latest;
    for (Frame3d& frame : frames)
        for (auto& [footballer, unit] : frame.FootballersInfo) {
            const AnimationVamra*& clip = latest[footballer];
            if (frame.IsFadeOut || unit.Animation) clip = unit.Animation.get();
            unit.EndAnimationHash = clip ? clip->CoreAnimation().EndAnimationHash() : STAND_IDLE;
        }
}

// While a sprinter's or an interceptor's perk shows, and a little longer.
void SetupFastRunFrames(Frames3d& frames) {
    constexpr int FRAMES_AFTER = 3;
    for (int frame = 0; frame <= LastFrame(frames); ++frame)
        for (const auto& [footballer, events] : FrameAt(frames, frame).PerksEvents) {
            const engine::Perk perk = events.back().GetSrcEvent<engine::PerkEvent>()->Perk.First;
            if (perk != engine::Perk::SPRINTER && perk != engine::Perk::INTERCEPTOR_MASTER) continue;
            for (int marked = frame; marked <= frame + FRAMES_AFTER; ++marked)
                if (UnitInfo3d* unit = GetUnitInfo(frames, marked, footballer); unit && !unit->Animation)
                    unit->IsFastRun = true;
        }
}
}  // namespace

std::vector<FramesSegment> FindFadeInFadeOutSegments(const Frames3d& frames) {
    std::vector<FramesSegment> stretches;
    for (int frame = 0, start = 0; frame <= LastFrame(frames); ++frame) {
        if (FrameAt(frames, frame).IsFadeIn) stretches.push_back({start, frame});
        if (FrameAt(frames, frame).IsFadeOut) start = frame;
    }
    return stretches;
}

Frames3d PostProcessor3d::PostProcess(std::vector<Frame2d> frames2d, int startFrameIndex) {
    Frames3d frames;
    frames.reserve(frames2d.size());
    for (Frame2d& frame : frames2d) frames.emplace_back(std::move(frame), startFrameIndex);
    for (const FramesSegment stretch : FindFadeInFadeOutSegments(frames)) {
        AddEventsAnimations(frames, stretch);
        KeepApart(frames, stretch);
        BallCorrections(frames, stretch, _engine).AddDribblingTouches();
        FindMovingSegmentsAndAddMotion(frames, stretch);
    }
    FillEndAnimationsHash(frames);
    SetupFastRunFrames(frames);
    return frames;
}

void PostProcessor3d::AddEventsAnimations(Frames3d& frames, FramesSegment stretch) {
    for (int frame = stretch.StartFrame; frame < stretch.EndFrame; ++frame)
        for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo)
            if (StateIsEvent(unit.State)) _animationAdder.AddAnimation({frames, footballer, frame, stretch});
}

// A substitute may come on in the middle of a stretch.
void PostProcessor3d::FindMovingSegmentsAndAddMotion(Frames3d& frames, FramesSegment stretch) {
    for (int frame = stretch.StartFrame; frame <= stretch.EndFrame; ++frame)
        for (const auto& [footballer, unit] : FrameAt(frames, frame).FootballersInfo)
            if (frame == stretch.StartFrame || !GetUnitInfo(frames, frame - 1, footballer))
                _locomotion.FindMovingSegmentsAndAddMotion({frames, footballer, frame, {frame, stretch.EndFrame}});
}

}  // namespace client
