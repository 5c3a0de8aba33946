/*
 * Shifts men sideways off their tracks where they would overlap each other or stand in the path of
 * a fast ball. The tracks are gathered once as ways, and the meetings and flybys are found once on
 * them, before anybody is shifted. Then come several rounds: Part and Dodge collect pushes from
 * the places shifted so far, and Swerve turns these into smooth shifts. Coords are written only at
 * the very end, so until then the frames show the old tracks.
 */
#include "viewer/post/Elbowroom.h"

#include "viewer/frames/AnimationVamra.h"
#include "viewer/frames/PostProcessorUtils.h"

#include <glm/geometric.hpp>

#include <optional>

namespace client {

using glm::vec2;

namespace {
// Pairs are gathered from 1.6 m, well beyond the .72 m they need, because a swerve away from one
// man can bring somebody close to another.
constexpr float ELBOWROOM = .72f, NEIGHBOURHOOD = 1.6f, FURTHEST_SWERVE = .8f;  // Metres.
constexpr int SWERVE_FRAMES = 4, SWERVE_ROUNDS = 4;
constexpr float CLEAR_OF_BALL = .5f, OVER_HIS_HEAD = 1.85f;  // Metres.

// One man's track; index 0 is the first frame of the stretch. It ends early if he is missing from
// a frame, so an index has to be checked against units.size(). The units point into the frames
// themselves.
struct Way {
    const engine::Footballer* footballer = nullptr;
    std::vector<UnitInfo3d*> units;  // For each frame of the stretch.
    std::vector<float> freedom;      // 0 where he must be exactly there.
    std::vector<vec2> shift, push;

    vec2 At(size_t i) const { return units[i]->Coords + shift[i]; }
    // From the frame before to the frame after, so it spans two frames except at the ends: at .5 m
    // a frame it gives 1 m. The shift is left out.
    vec2 Step(size_t i) const {
        return units[std::min(i + 1, units.size() - 1)]->Coords - units[i > 0 ? i - 1 : 0]->Coords;
    }
};
// Points into the vector of ways, as Flyby does, so that vector must not grow once these are
// found.
struct Meeting {
    Way *one, *other;
    size_t frame;
};
// The ball comes by a man who has nothing to do with it, between this frame and the next.
struct Flyby {
    Way* way;
    size_t frame;
    // How far the ball has got from this frame to the next, from 0 to below 1.
    float bias;
    // The second one is a unit vector across the ball's path relative to him, pointing to the side
    // on which he is.
    vec2 ball, aside;

    vec2 FromBall() const { return glm::mix(way->At(frame), way->At(frame + 1), bias) - ball; }
};

bool KeepsHisPlace(const Frame3d& frame, const engine::Footballer* footballer, const UnitInfo3d& unit) {
    const AnimationVamra* clip = unit.Animation.get();
    // A clip with a contact holds him in every frame that carries it, not just at the touch.
    if (clip && (clip->KeepsHisPlace || clip->HasContact())) return true;
    return frame.FrameSource->FootballerWithBall == footballer &&
           glm::distance(unit.Coords, vec2(frame.BallCoords3d)) < 1;
}

std::vector<Way> FindWays(Frames3d& frames, FramesSegment stretch) {
    std::vector<Way> ways;
    for (const auto& entry : FrameAt(frames, stretch.StartFrame).FootballersInfo) {
        Way& way = ways.emplace_back();
        way.footballer = entry.first;
        for (int frame = stretch.StartFrame; frame <= stretch.EndFrame; ++frame) {
            UnitInfo3d* unit = GetUnitInfo(frames, frame, entry.first);
            if (!unit) break;
            way.units.push_back(unit);
            way.freedom.push_back(KeepsHisPlace(FrameAt(frames, frame), entry.first, *unit) ? 0 : 1);
        }
        const size_t count = way.units.size();
        // The two passes let freedom rise by a quarter for each frame away from a fixed one, on
        // both sides. If he is fixed in frame 10, he has .25 in 9 and 11, .5 in 8 and 12, and 1
        // from four frames away. So a swerve fades out before he has to be exact.
        for (size_t i = 1; i < count; ++i)
            way.freedom[i] = std::min(way.freedom[i], way.freedom[i - 1] + 1.f / SWERVE_FRAMES);
        for (size_t i = count - 1; i-- > 0;)
            way.freedom[i] = std::min(way.freedom[i], way.freedom[i + 1] + 1.f / SWERVE_FRAMES);
        way.shift = way.push = std::vector(count, vec2(0));
    }
    return ways;
}

std::vector<Meeting> FindMeetings(std::vector<Way>& ways) {
    std::vector<Meeting> meetings;
    for (auto one = ways.begin(); one != ways.end(); ++one)
        for (auto other = one + 1; other != ways.end(); ++other)
            for (size_t frame = 0, count = std::min(one->units.size(), other->units.size()); frame < count;) {
                constexpr float FASTEST_APPROACH = 2.2f;
                const float gap = glm::distance(one->units[frame]->Coords, other->units[frame]->Coords) - NEIGHBOURHOOD;
                if (gap < 0) meetings.push_back({&*one, &*other, frame});
                // Skips frames in which they cannot meet yet, given that two men close in by no
                // more than 2.2 m a frame. At 10 m the gap is 8.4, which is good for 3 frames, so
                // the next look is 4 frames on.
                frame += 1 + static_cast<size_t>(std::max(gap, 0.f) / FASTEST_APPROACH);
            }
    return meetings;
}

// Men who pass each other give way sideways, and the faster one does most of it.
void Part(const Meeting& meeting) {
    Way &one = *meeting.one, &other = *meeting.other;
    const size_t frame = meeting.frame;
    // Taken with the shifts so far, so each round only works on the overlap that the earlier ones
    // have left.
    vec2 apart = one.At(frame) - other.At(frame);
    const float overlap = ELBOWROOM - glm::length(apart);
    if (overlap <= 0) return;
    const vec2 passing = one.Step(frame) - other.Step(frame);
    if (glm::length(passing) > .3f) {
        const vec2 across = glm::normalize(vec2(-passing.y, passing.x));
        // Each keeps to the side on which he already is; otherwise they would have to cross.
        apart = glm::dot(apart, across) < 0 ? -across : across;
    }
    // Two men on the very same spot have no direction between them, so one is chosen for them.
    apart = glm::length(apart) > .001f ? glm::normalize(apart) : vec2(0, 1);
    const auto readiness = [frame](const Way& way) {
        // The .05 lets standing men move too. If one has a step of 1 m, the other stands and both
        // are free, an overlap of .22 m is split into .21 and .01.
        return way.freedom[frame] * (.05f + glm::length(way.Step(frame)));
    };
    const float both = readiness(one) + readiness(other);
    // Both are fixed: the overlap stays, and there is nothing to divide by.
    if (both == 0) return;
    one.push[frame] += apart * overlap * readiness(one) / both;
    other.push[frame] -= apart * overlap * readiness(other) / both;
}

// Where it is nearest to him, of all the places at which it is low enough to hit him.
std::optional<Flyby> FindFlyby(Way& way, size_t frame, const Frame3d& from, const Frame3d& to) {
    constexpr int SAMPLES = 12;
    const vec2 passing = vec2(to.BallCoords3d - from.BallCoords3d) - (way.At(frame + 1) - way.At(frame));
    // Without relative movement there is no direction across it. In the other case the ball is too
    // far off to come within 1 m of him before the next frame.
    if (passing == vec2(0) || glm::distance(way.At(frame), vec2(from.BallCoords3d)) > glm::length(passing) + 1)
        return {};
    const vec2 across = glm::normalize(vec2(-passing.y, passing.x));
    std::optional<Flyby> nearest;
    for (int sample = 0; sample < SAMPLES; ++sample) {
        const float bias = static_cast<float>(sample) / SAMPLES;
        const glm::vec3 ball = BallBetween(from, to, bias);
        const Flyby flyby{&way, frame, bias, ball, across};
        // Anything nearer than 1 m is kept, though Dodge acts only below .5 m: his swerves for
        // others may yet bring him closer.
        if (ball.z < OVER_HIS_HEAD && glm::length(flyby.FromBall()) < (nearest ? glm::length(nearest->FromBall()) : 1))
            nearest = flyby;
    }
    if (nearest && glm::dot(nearest->FromBall(), across) < 0) nearest->aside = -across;
    return nearest;
}

// He goes for it, takes it, or it glances off him: not all of that has a clip with a contact.
bool IsHisBall(const Way& way, size_t frame, const Frames3d& frames, int number) {
    constexpr float GLANCING = 10;  // Degrees.
    const auto ball = [&](int offset) { return vec2(FrameAt(frames, number + offset).BallCoords3d); };
    // The ball changes direction right beside him, and no clip accounts for that.
    const auto glancesOff = [&](int at) {
        const float turn = DeltaAngle(GetAngleNorm(ball(at - 1), ball(at)), GetAngleNorm(ball(at), ball(at + 1)));
        return std::abs(turn) > GLANCING && glm::distance(way.At(frame + at), ball(at)) < CLEAR_OF_BALL &&
               !IsBallMetInClip(FrameAt(frames, number + at), number + at);
    };
    const auto touches = [&](int at) { return StateIsEvent(way.units[frame + at]->State) || glancesOff(at); };
    // Looks two frames ahead for whoever will have the ball. It also reads his unit in the next
    // frame, which the caller has made sure exists.
    return FrameAt(frames, number + 2).FrameSource->FootballerWithBall == way.footballer || touches(0) || touches(1);
}

std::vector<Flyby> FindFlybys(std::vector<Way>& ways, const Frames3d& frames, FramesSegment stretch) {
    constexpr float FAST_ON_GRASS = 1, FAST_IN_THE_AIR = .3f;  // Metres a frame.
    std::vector<Flyby> flybys;
    for (int number = stretch.StartFrame; number < stretch.EndFrame; ++number) {
        const Frame3d &from = FrameAt(frames, number), &to = FrameAt(frames, number + 1);
        // On the ground means a height of exactly 0 in both frames. A rolling ball has to be much
        // faster than a flying one before anybody gets out of its way.
        const bool rolls = from.BallCoords3d.z == 0 && to.BallCoords3d.z == 0;
        if (glm::distance(from.BallCoords3d, to.BallCoords3d) < (rolls ? FAST_ON_GRASS : FAST_IN_THE_AIR)) continue;
        const auto frame = static_cast<size_t>(number - stretch.StartFrame);
        for (Way& way : ways) {
            if (frame + 1 >= way.units.size() || way.freedom[frame] == 0 || way.freedom[frame + 1] == 0) continue;
            const auto flyby = FindFlyby(way, frame, from, to);
            if (flyby && !IsHisBall(way, frame, frames, number)) flybys.push_back(*flyby);
        }
    }
    return flybys;
}

void Dodge(const Flyby& flyby) {
    const float overlap = CLEAR_OF_BALL - glm::length(flyby.FromBall());
    if (overlap <= 0) return;
    // The ball passes between the two frames, so both are pushed.
    for (const size_t frame : {flyby.frame, flyby.frame + 1}) flyby.way->push[frame] += flyby.aside * overlap;
}

// A push is spread over the frames around it.
void Swerve(Way& way) {
    const auto count = static_cast<int>(way.units.size());
    for (int frame = 0; frame < count; ++frame) {
        // Emptied here, so that the next round collects its pushes afresh.
        const vec2 push = std::exchange(way.push[frame], vec2(0));
        if (push == vec2(0)) continue;
        // The weights form a triangle: about .31 of the push in its own frame, then .23, .16 and
        // .08 on either side. Together they make 1.25, so one push alone does not close an
        // overlap, but those of neighbouring frames add up. Freedom keeps the shift at 0 where he
        // is fixed.
        for (int i = std::max(frame - SWERVE_FRAMES + 1, 0); i < std::min(frame + SWERVE_FRAMES, count); ++i)
            way.shift[i] += push * way.freedom[i] * float(SWERVE_FRAMES - std::abs(i - frame)) /
                            (SWERVE_FRAMES * SWERVE_FRAMES * .8f);
    }
}
}  // namespace

void KeepApart(Frames3d& frames, FramesSegment stretch) {
    std::vector<Way> ways = FindWays(frames, stretch);
    const std::vector<Meeting> meetings = FindMeetings(ways);
    const std::vector<Flyby> flybys = FindFlybys(ways, frames, stretch);
    for (int round = 0; round < SWERVE_ROUNDS; ++round) {
        for (const Meeting& meeting : meetings) Part(meeting);
        for (const Flyby& flyby : flybys) Dodge(flyby);
        for (Way& way : ways) Swerve(way);
    }
    // The limit comes last and keeps the direction: a shift of 1.6 m is halved to .8. Where there
    // is no shift, the place is not touched at all.
    for (Way& way : ways)
        for (size_t i = 0; i < way.units.size(); ++i)
            if (const float length = glm::length(way.shift[i]); length > 0)
                way.units[i]->Coords += way.shift[i] * std::min(FURTHEST_SWERVE / length, 1.f);
}

}  // namespace client
