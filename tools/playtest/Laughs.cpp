/*
 * Goes through the frames of whole matches and counts moments that look absurd: a ball too fast or
 * too slow, keepers diving early, lonely or hidden scorers, balls passing through blockers.
 * AddMatch calls a watcher for each kind at every inner frame. They add to public ratios and a
 * counter, which go on growing from match to match. Single cases, except those of the ball's
 * speed, are also passed to the callback with a value and the frame.
 */
#include "playtest/Laughs.h"

#include "viewer/frames/AnimationVamra.h"
#include "viewer/frames/PostProcessorUtils.h"
#include "viewer/playback/CloseUp.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace client::playtest {

using glm::vec2;
using State = engine::InstantUnitState;

namespace {
float ToBall(const UnitInfo3d& unit, const Frame3d& frame) {
    // Measured on the ground: a ball high above his head is at distance 0.
    return glm::distance(unit.Coords, vec2(frame.BallCoords3d));
}
}  // namespace

void Laughs::AddMatch(const std::deque<Frame3d>& frames) {
    // The watchers look one frame back and one ahead, so the first and last are left out. Written
    // as a sum, the condition also holds for an empty match, where size() - 1 would wrap around.
    for (size_t at = 1; at + 1 < frames.size(); ++at) {
        if (frames[at].FrameSource->isMatchRunning && !frames[at].IsFadeOut && !frames[at + 1].IsFadeOut)
            WatchBall(frames, at);
        WatchKeepers(frames, at);
        WatchScorer(frames, at);
        WatchCloseUp(frames, at);
        WatchBlockers(frames, at);
    }
}

// In metres a second.
void Laughs::WatchBall(Frames frames, size_t at) {
    constexpr float RUSH = 40, CREEP = 4;
    const Frame3d& frame = frames[at];
    // With a footballer less than a metre away the ball isn't free, and the frame counts in
    // neither ratio. The referee doesn't matter.
    for (const auto& [footballer, unit] : frame.FootballersInfo)
        if (ToBall(unit, frame) < 1 && footballer != RefereePlayer()) return;
    const float speed = glm::distance(frame.BallCoords3d, frames[at + 1].BallCoords3d) * FRAMES_PER_SECOND;
    rushingBall.Add(speed > RUSH);
    creepingBall.Add(speed < CREEP);
}

// He goes down, and the ball is not there yet, or nowhere near him.
void Laughs::WatchKeepers(Frames frames, size_t at) {
    constexpr float NEAR = 5;  // Metres.
    constexpr size_t LEEWAY = 3;
    const Frame3d& frame = frames[at];
    for (const auto& [footballer, unit] : frame.FootballersInfo) {
        const AnimationVamra* clip = unit.Deed();
        // Picks the one frame in which the clip has its event, so a dive is measured once. With a
        // start at frame 100 and an event at 12.4, that is frame 112.
        if (!clip || Floor(clip->EventTime()) != static_cast<int>(at) - frame.StartFrameIndex) continue;
        const bool dives = clip->Name() == "Gk Jump Left" || clip->Name() == "Gk Jump Right" ||
                           clip->Name() == "Gk Fail" || clip->Name() == "Gk Parry Front Jump";
        if (!dives) continue;
        float nearest = 1e6f;
        // The ball may still arrive in this frame or the two after it, unless a fade comes first.
        for (size_t i = at; i < std::min(at + LEEWAY, frames.size()) && !frames[i].IsFadeOut; ++i)
            if (const UnitInfo3d* then = frames[i].FootballersInfo.Find(footballer))
                nearest = std::min(nearest, ToBall(*then, frames[i]));
        earlyDives.Add(nearest > NEAR);
        if (nearest > NEAR) _tell(("early " + clip->Name()).c_str(), nearest, static_cast<int>(at));
    }
}

// From the goal to the cut no friend comes to him.
void Laughs::WatchScorer(Frames frames, size_t at) {
    constexpr float TOGETHER = 3;  // Metres.
    // Every frame in which he celebrates adds a measurement of its own, which looks from there to
    // the next fade.
    for (const auto& [scorer, unit] : frames[at].FootballersInfo) {
        if (unit.State != State::GOAL_HAPPY) continue;
        // Remains this large if no teammate is found, which then counts as alone.
        float nearest = 1e6f;
        for (size_t i = at; i < frames.size() && !frames[i].IsFadeOut; ++i)
            for (const auto& [other, there] : frames[i].FootballersInfo)
                if (const UnitInfo3d* his = frames[i].FootballersInfo.Find(scorer);
                    his && other != scorer && other != RefereePlayer() && other->TeamType() == scorer->TeamType())
                    nearest = std::min(nearest, glm::distance(his->Coords, there.Coords));
        lonelyScorers.Add(nearest > TOGETHER);
        if (nearest > TOGETHER) _tell("scorer alone", nearest, static_cast<int>(at));
    }
}

// Somebody stands before him, seen from where his close-up is taken.
void Laughs::WatchCloseUp(Frames frames, size_t at) {
    using enum engine::CameraMode;
    const engine::Frame& frame = *frames[at].FrameSource;
    // Only the first frame of a close-up goes on, so each one is counted once, as a whole.
    if (frame.cameraMode != SCORED_PLAYER || frames[at - 1].FrameSource->cameraMode == SCORED_PLAYER) return;
    const engine::Footballer* scorer = frame.unitFollowedByCamera;
    // Taken once for the whole shot, and each of its frames is tested from this same side.
    const float direction = DirectionOfCloseUp({frames, static_cast<int>(at)}, scorer);
    int covered = 0, whole = 0;
    for (size_t i = at; i < frames.size() && frames[i].FrameSource->cameraMode == SCORED_PLAYER; ++i, ++whole)
        covered += IsCovered(frames[i], scorer, direction);
    coveredScorers.Add(covered, whole);
    // Whole numbers: of 50 frames a quarter is 12, so it is told from 13 covered ones on. The
    // ratio gets the covered frames in either case.
    if (covered > whole / 4) _tell("scorer covered", static_cast<float>(covered) / whole, static_cast<int>(at));
}

// One who gets in its way, alone or in a wall, is no ghost.
void Laughs::WatchBlockers(Frames frames, size_t at) {
    constexpr float HIS_BREADTH = .22f, HIS_HEIGHT = 1.75f;
    constexpr int SAMPLES = 12;
    // Over a cut the positions don't belong together, and what lies between them means nothing.
    if (IsCut(frames[at], frames[at + 1])) return;
    for (const auto& [footballer, unit] : frames[at].FootballersInfo) {
        const AnimationVamra* clip = unit.Deed();
        const UnitInfo3d* next = frames[at + 1].FootballersInfo.Find(footballer);
        if (!clip || !next || (!clip->Name().starts_with("Wall") && clip->Name() != "Block")) continue;
        // The ball can jump past a man from one frame to the next. If it moves 1.2 metres, it is
        // tested every 10 centimetres. The end point is left to the next pair of frames, where it
        // is the first sample.
        for (int sample = 0; sample < SAMPLES; ++sample) {
            const float bias = static_cast<float>(sample) / SAMPLES;
            const glm::vec3 ball = BallBetween(frames[at], frames[at + 1], bias);
            const float gap = glm::distance(vec2(ball), glm::mix(unit.Coords, next->Coords, bias));
            if (ball.z > HIS_HEIGHT || gap > HIS_BREADTH) continue;
            ++throughBlockers;
            _tell(("through " + clip->Name()).c_str(), gap, static_cast<int>(at));
            // One hit is enough: a blocker counts at most once for each pair of frames.
            break;
        }
    }
}

}  // namespace client::playtest
