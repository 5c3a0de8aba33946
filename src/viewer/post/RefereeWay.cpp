/*
 * Leads the referee round the places that play needs, one frame after another. Intrusion measures
 * how far a place lies inside such room; NextStep weighs a set of possible steps by Cost, which
 * adds up intrusion, distance from the engine's track and unsteadiness over the next frames. Lead
 * writes the chosen places into the frames, while planning reads the engine's own track, so his
 * detours do not shift his goal.
 */
#include "viewer/post/RefereeWay.h"

#include "viewer/post/Detours.h"

#include <glm/geometric.hpp>

#include <algorithm>

namespace client {

using glm::vec2;

namespace {
constexpr float STRIDE = .72f;  // Metres a frame.
constexpr int FORESIGHT = 10;   // Frames.

// How far he is inside the room that play needs: round the ball, and from there to a near goal. In a scorer's close-up
// it is round him, as far as the camera stands.
float Intrusion(const Frame3d& frame, vec2 place) {
    constexpr float ROUND_THE_BALL = 4.5f, BESIDE_THE_SHOT = 6, SHOOTING_RANGE = 28, ROUND_A_SCORER = 9;
    if (frame.FrameSource->cameraMode == engine::CameraMode::SCORED_PLAYER)
        if (const UnitInfo3d* scorer = frame.FootballersInfo.Find(frame.FrameSource->unitFollowedByCamera))
            return std::max(ROUND_A_SCORER - glm::distance(place, scorer->Coords), 0.f);
    if (!frame.FrameSource->isMatchRunning) return 0;
    // From the ball to the middle of the goal on its own half.
    const vec2 ball = frame.BallCoords2d, way = vec2(std::copysign(Pitch::GOAL_LINE, ball.x), 0) - ball;
    const float intrusion = std::max(ROUND_THE_BALL - glm::distance(place, ball), 0.f);
    const float length = glm::length(way);
    // Too far for a shot, or so near that the division below would be by almost nothing.
    if (length > SHOOTING_RANGE || length < 1) return intrusion;
    // Clamped, so this is the nearest point of the line between ball and goal. With the ball 20 m
    // out and him 10 m along and 2 m beside the line, the result is 6 - 2 = 4.
    const float along = std::clamp(glm::dot(place - ball, way) / (length * length), 0.f, 1.f);
    return std::max(intrusion, BESIDE_THE_SHOT - glm::distance(place, ball + way * along));
}

class RefereeWay {
public:
    RefereeWay(Frames3d& frames, FramesSegment stretch) : _at(frames, RefereePlayer(), stretch.StartFrame, stretch) {}

    void Lead() {
        vec2 place = _at.Place(), step(0);
        for (int offset = 1; _at.frame + offset <= _at.stretch.EndFrame; ++offset) {
            step = NextStep(place, step, offset);
            _at.Unit(offset).Coords = place += step;
        }
    }

private:
    float IntrusionAt(int offset, vec2 place) const {
        return Intrusion(FrameAt(_at.frames, _at.Number(offset)), place);
    }

    vec2 NextStep(vec2 place, vec2 last, int offset) const {
        constexpr int DIRECTIONS = 16;
        const vec2 due = _at.EnginePlace(offset);
        // Back on his track and with nothing ahead, he follows the engine exactly, without the
        // limits below.
        if (glm::distance(place, _at.EnginePlace(offset - 1)) < .01f && IsTrackClear(offset)) return due - place;

        vec2 best = StepTowards(place, due, STRIDE) - place;
        float least = Cost(place, best, last, offset);
        const auto consider = [&](vec2 step) {
            // On equal cost the earlier candidate stays, so going straight for his track comes
            // first.
            if (const float cost = Cost(place, step, last, offset); cost < least) best = step, least = cost;
        };
        consider({0, 0});
        for (int i = 0; i < DIRECTIONS; ++i)
            for (const float speed : {.3f, .65f, 1.f})
                consider(Direction(360.f * static_cast<float>(i) / DIRECTIONS) * STRIDE * speed);
        constexpr float CHANGE = .22f;  // Of his speed from one frame to the next.
        // The best step is approached and not taken at once: from standing to a full stride of .72
        // he needs four frames, .22, .44, .66 and .72.
        return StepTowards(last, best, CHANGE);
    }

    bool IsTrackClear(int offset) const {
        // Six samples, the present frame and every second one up to the tenth. Past the stretch's
        // end they repeat its last frame.
        for (int ahead = 0; ahead <= FORESIGHT; ahead += 2)
            if (IntrusionAt(offset + ahead, _at.EnginePlace(offset + ahead)) > 0) return false;
        return true;
    }

    // Of going on like that for a while.
    float Cost(vec2 place, vec2 step, vec2 last, int offset) const {
        constexpr float IN_THE_WAY = 3, UNSTEADY = 3;
        float cost = glm::distance(step, last) * UNSTEADY;
        for (int ahead = 0; ahead <= FORESIGHT; ahead += 2) {
            // One more than `ahead`, because the first step already leads to the frame at
            // `offset`.
            const vec2 then = place + step * static_cast<float>(ahead + 1);
            cost += IntrusionAt(offset + ahead, then) * IN_THE_WAY;
            // A metre of intrusion costs 3 and a metre off the track .3, so he accepts up to ten
            // metres of detour to avoid one metre in the way.
            cost += glm::distance(then, _at.EnginePlace(offset + ahead)) * .3f;
        }
        return cost;
    }

    UnitMoment _at;
};
}  // namespace

void KeepRefereeClear(Frames3d& frames, FramesSegment stretch) {
    // If he is not there in the first frame, he keeps the engine's track for the whole stretch.
    // UnitMoment throws for a unit that it finds nowhere in the stretch.
    if (GetUnitInfo(frames, stretch.StartFrame, RefereePlayer())) RefereeWay(frames, stretch).Lead();
}

}  // namespace client
