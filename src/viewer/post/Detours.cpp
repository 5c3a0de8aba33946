/*
 * Rewrites a man's Coords in the frames around a moment and leaves his states and clips as they
 * are. FreeFrames counts how long he may be off his track before he plays the ball, and ArriveAt
 * and SlideOn fit their detours into that; HoldBack and LimitSteps do not ask it. Changes go
 * straight into the frames, so a later call starts from what an earlier one has left.
 */
#include "viewer/post/Detours.h"

#include "viewer/frames/AnimationVamra.h"

#include <glm/common.hpp>

namespace client {

namespace {
// Metres in a frame.
constexpr float LONGEST_STEP = 1.25f, RUNNING_STEP = .75f, EXTRA_STEP = .2f;
constexpr int LONGEST_DETOUR = 40;  // Frames.

// Before the event its clip is placed already; afterwards there are only the engine's states.
bool PlaysBall(const UnitMoment& at, int offset) {
    const UnitInfo3d& unit = at.Unit(offset);
    if (offset < 0)
        return unit.Animation && unit.Animation->HasContact() &&
               at.Time(static_cast<float>(offset)) <= unit.Animation->EventTime();
    const bool runsOn = FrameAt(at.frames, at.Number(offset)).FrameSource->isMatchRunning;
    // Unless his state is an event, the ball's height counts too: one that flies well over him
    // does not bind him.
    return runsOn && at.OwnsBall(offset) &&
           (StateIsEvent(unit.State) || glm::distance(glm::vec3(unit.Coords, 0), at.Ball(offset)) < 1);
}

// Until he plays the ball, forwards (1) or backwards (-1). What lies beyond a cut is free.
int FreeFrames(const UnitMoment& at, int direction) {
    for (int count = 1; count < LONGEST_DETOUR && at.Number(count * direction) == at.frame + count * direction; ++count)
        if (PlaysBall(at, count * direction)) return count;
    // SlideOn compares with this value to learn that no touch is waiting for him.
    return LONGEST_DETOUR;
}

// The shift that he has in that frame dwindles to nothing.
void EaseOff(const UnitMoment& at, glm::vec2 shift, int direction, int frames) {
    for (int count = 1; count < frames && at.Number(count * direction) == at.frame + count * direction; ++count)
        if (UnitInfo3d* unit = GetUnitInfo(at.frames, at.frame + count * direction, at.footballer))
            unit->Coords += shift * (1 - glm::smoothstep(0.f, static_cast<float>(frames), static_cast<float>(count)));
}

// Smoothstep is steepest in the middle, at 1.5 times its average, hence the factor. A shift of 1 m
// gets 3 + 8 = 11 frames.
int FramesToCover(glm::vec2 shift) { return 3 + Ceil(1.5f * glm::length(shift) / EXTRA_STEP); }
}  // namespace

glm::vec2 StepTowards(glm::vec2 from, glm::vec2 to, float most) {
    const float way = glm::distance(from, to);
    // In reach, he gets the target itself: callers compare with == to see that he is back on his
    // track. It also keeps two equal places from dividing by zero.
    return way <= most ? to : glm::mix(from, to, most / way);
}

void ArriveAt(const UnitMoment& at, glm::vec2 place) {
    if (const auto& clip = at.Unit().Animation; clip && clip->HasContact() && clip->EventTime() == at.Time()) return;
    const int before = FreeFrames(at, -1), after = FreeFrames(at, 1);
    // With 5 free frames on the shorter side he comes at most 1 m nearer.
    const glm::vec2 reached = StepTowards(at.Place(), place, EXTRA_STEP * static_cast<float>(std::min(before, after)));
    const glm::vec2 shift = reached - std::exchange(at.Unit().Coords, reached);
    EaseOff(at, shift, -1, std::min(FramesToCover(shift), before));
    EaseOff(at, shift, 1, std::min(FramesToCover(shift), after));
}

void SlideOn(const UnitMoment& at, glm::vec2 step, int frames, float decay) {
    const int free = FreeFrames(at, 1), last = at.stretch.EndFrame - at.frame;
    const glm::vec2 dueAt = at.Place(free);
    // After the step he must still be able to run to his next touch at .75 m a frame: 4 frames
    // before it he may be 3 m away.
    const auto canStillMakeIt = [&](glm::vec2 place, int offset) {
        return free == LONGEST_DETOUR ||
               glm::distance(place, dueAt) <= RUNNING_STEP * static_cast<float>(free - offset);
    };
    int offset = 1;
    for (; offset <= std::min(frames, last) && canStillMakeIt(at.Place(offset - 1) + step, offset); ++offset) {
        at.Unit(offset).Coords = at.Place(offset - 1) + step;
        step *= decay;
    }
    // The way back begins with .2 m and quickens to .95 m a frame; from the touch on, 1.25 m is
    // allowed. Once he meets his track, the frames after that stay as they are.
    for (float stride = EXTRA_STEP; offset <= last; ++offset, stride += EXTRA_STEP) {
        const float most = offset < free ? std::min(stride, RUNNING_STEP + EXTRA_STEP) : LONGEST_STEP;
        const glm::vec2 place = StepTowards(at.Place(offset - 1), at.Place(offset), most);
        if (std::exchange(at.Unit(offset).Coords, place) == place) break;
    }
}

void HoldBack(const UnitMoment& at, int frames) {
    constexpr int FRAMES_LATE = 12, FRAMES_TO_MAKE_UP = 4;  // For each frame. In fewer he would race through his clip.
    const int onTime = FRAMES_LATE + (1 + FRAMES_TO_MAKE_UP) * frames;
    // Goes backwards because each frame reads earlier places, which must still be the old ones.
    // For 4 frames onTime is 32: up to offset 16 he is 4 late, at 20 he is 3 late and stands where
    // he was at 17, and at 32 he is on time.
    for (int offset = std::min(onTime, at.stretch.EndFrame - at.frame); offset > 0; --offset) {
        const float late = std::min(float(frames), float(onTime - offset) / FRAMES_TO_MAKE_UP);
        const float due = std::max(float(offset) - late, 0.f);
        const int before = Floor(due);
        at.Unit(offset).Coords = glm::mix(at.Place(before), at.Place(before + 1), due - std::floor(due));
    }
}

void LimitSteps(const UnitMoment& way) {
    glm::vec2 place = way.Place();
    for (int offset = 1; way.frame + offset <= way.stretch.EndFrame; ++offset) {
        UnitInfo3d& unit = way.Unit(offset);
        // Measured from the shortened step before, so a lag carries over: a leap of 3 m becomes
        // 1.25, 2.5 and then 3.
        place = unit.Coords = StepTowards(place, unit.Coords, LONGEST_STEP);
    }
}

}  // namespace client
