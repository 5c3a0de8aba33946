#include "viewer/post/BallCorrections.h"

#include "engine/core/Generator.h"
#include "viewer/frames/PostProcessorUtils.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace client {

using glm::vec2;
using glm::vec3;

namespace {
constexpr float ROLLING_DECAY = .86f, STRAIGHT_DEGREES = 3;
constexpr int POINTS = 3;  // In a frame.

engine::Coords3d ToCoords(vec3 place) { return {place.x, place.y, place.z}; }
}  // namespace

vec3 BallCorrections::At(int frame) const {
    return FrameAt(_frames, std::clamp(frame, _stretch.StartFrame, _stretch.EndFrame)).BallCoords3d;
}

// By the engine's own track, which no correction has bent: there it changes its direction, or gains speed.
bool BallCorrections::IsPlayedAt(int frame) const {
    const vec2 before = FrameAt(_frames, frame - 1).BallCoords2d, here = FrameAt(_frames, frame).BallCoords2d;
    const vec2 after = FrameAt(_frames, frame + 1).BallCoords2d;
    const float in = glm::distance(before, here), out = glm::distance(here, after);
    return out > in + .05f || out < in / 2 ||
           std::abs(DeltaAngle(GetAngleNorm(before, here), GetAngleNorm(here, after))) >= STRAIGHT_DEGREES;
}

void BallCorrections::CorrectBallFlightBefore(int frame, vec3 contact) {
    int launch = frame;
    if (At(frame).z != At(frame - 1).z) {
        bool sinking = At(frame).z < At(frame - 1).z;
        for (launch = frame - 1; launch > _stretch.StartFrame && !IsPlayedAt(launch); --launch) {
            sinking = sinking && At(launch).z <= At(launch - 1).z;
            if (!sinking && At(launch).z <= At(launch - 1).z) break;
        }
    }
    Put(frame, contact);
    Fly(launch, frame);
}

void BallCorrections::CorrectBallFlightAfter(int frame, vec3 contact) {
    int landing = frame;
    for (bool hasSunk = At(frame).z >= At(frame + 1).z; landing < _stretch.EndFrame;) {
        if (hasSunk && At(landing).z <= At(landing + 1).z) break;
        if (IsPlayedAt(++landing)) break;
        hasSunk = hasSunk || At(landing).z > At(landing + 1).z;
    }
    Put(frame, contact);
    Fly(frame, landing);
}

void BallCorrections::Fly(int from, int to) {
    if (to <= from) return;
    const vec3 end = At(to);
    const std::vector<engine::Coords3d> points =
        _engine.getBallTrajectory(ToCoords(At(from)), ToCoords(end), to - from);
    if (points.size() != static_cast<size_t>(POINTS * (to - from))) return;
    const vec3 miss = end - ToVector(points.back());
    for (size_t i = 0; i < points.size(); ++i) {
        Frame3d& frame = FrameAt(_frames, from + 1 + static_cast<int>(i / POINTS));
        vec3 point = ToVector(points[i]) + miss * static_cast<float>(i + 1) / static_cast<float>(points.size());
        point.z = std::max(point.z, 0.f);
        frame.BallCoords3d = frame.BallAdditionalCoords[i % POINTS] = point;
    }
}

// The ways to and from there are bent with it.
void BallCorrections::Put(int frame, vec3 place) {
    const vec3 shift = place - At(frame);
    const auto bend = [](vec3& point, vec3 by) { point = glm::max(point + by, vec3(-1e6f, -1e6f, 0)); };
    for (size_t i = 0; i < POINTS; ++i) {
        const float share = static_cast<float>(i + 1) / POINTS;
        bend(FrameAt(_frames, frame).BallAdditionalCoords[i], shift * share);
        if (frame < _stretch.EndFrame) bend(FrameAt(_frames, frame + 1).BallAdditionalCoords[i], shift * (1 - share));
    }
    FrameAt(_frames, frame).BallCoords3d = place;
}

void BallCorrections::RollTo(int frame, vec3 place) {
    Put(frame, place);
    for (size_t i = 0; i < POINTS; ++i)
        FrameAt(_frames, frame).BallAdditionalCoords[i] =
            glm::mix(At(frame - 1), place, static_cast<float>(i + 1) / POINTS);
}

void BallCorrections::CorrectBallRollingBefore(const AnimationVamra& clip) {
    const int touch = Floor(clip.EventTime());
    if (touch <= _stretch.StartFrame) return;
    int first = touch - 1;
    while (first > _stretch.StartFrame && At(first).z == 0 && !IsPlayedAt(first)) --first;
    const vec2 from = At(first), to = clip.BoneTargetEventCoords();
    for (int frame = first + 1; frame <= touch; ++frame)
        RollTo(frame, {glm::mix(from, to, static_cast<float>(frame - first) / static_cast<float>(touch - first)), 0});
}

// The engine turns the ball a frame or two after the clip's touch: that is not yet the next one.
void BallCorrections::CorrectBallRollingAfter(const AnimationVamra& clip) {
    constexpr int SHORTEST_ROLL = 3;
    const int touch = std::max(Floor(clip.EventTime()), _stretch.StartFrame);
    int last = std::min(touch + SHORTEST_ROLL, _stretch.EndFrame);
    while (last < _stretch.EndFrame && At(last).z == 0 && !IsPlayedAt(last)) ++last;
    CorrectBallRollingFromTo(touch, last);
}

void BallCorrections::CorrectBallRollingFromTo(int frameFrom, int frameTo) {
    if (frameTo <= frameFrom) return;
    const auto whole = static_cast<float>(1 - std::pow(ROLLING_DECAY, frameTo - frameFrom));
    vec2 step = vec2(At(frameTo) - At(frameFrom)) * (1 - ROLLING_DECAY) / whole;
    for (int frame = frameFrom + 1; frame <= frameTo; ++frame, step *= ROLLING_DECAY) {
        RollTo(frame, {vec2(At(frame - 1)) + step, At(frame).z});
        const vec3 spin = ToVector(engine::Generator::getBallSpinBySpeed(ToCoords({step, 0})));
        FrameAt(_frames, frame).BallSpin = {spin.x, -spin.z, spin.y};
    }
}

bool BallCorrections::IsCarriedFrom(int frame) const {
    constexpr float AT_HIS_FEET = .6f, SLOWEST_STEP = .2f;
    const engine::Footballer* carrier = FrameAt(_frames, frame).FrameSource->FootballerWithBall;
    const UnitInfo3d *here = GetUnitInfo(_frames, frame, carrier), *next = GetUnitInfo(_frames, frame + 1, carrier);
    return here && next && !here->Animation && !next->Animation && At(frame).z == 0 && At(frame + 1).z == 0 &&
           glm::distance(here->Coords, next->Coords) > SLOWEST_STEP &&
           glm::distance(here->Coords, vec2(At(frame))) < AT_HIS_FEET &&
           glm::distance(next->Coords, vec2(At(frame + 1))) < AT_HIS_FEET;
}

void BallCorrections::AddDribblingTouches() {
    constexpr int SHORTEST_TOUCH = 3, USUAL_TOUCH = 6;  // Frames.
    for (int first = _stretch.StartFrame, end = first; first < _stretch.EndFrame; first = end + 1) {
        for (end = first; end < _stretch.EndFrame && IsCarriedFrom(end);) ++end;
        const int length = end - first, touches = (length + USUAL_TOUCH - SHORTEST_TOUCH) / USUAL_TOUCH;
        for (int touch = 0; touch < touches; ++touch)
            KnockAhead(first + length * touch / touches, first + length * (touch + 1) / touches);
    }
}

// It leaves faster than he runs and slows down, in a straight line to where he next touches it.
void BallCorrections::KnockAhead(int from, int to) {
    constexpr float HEAD_START = .6f;
    const vec3 start = At(from), end = At(to);
    const int points = (to - from) * POINTS;
    for (int i = 0; i < points; ++i) {
        const float share = static_cast<float>(i + 1) / static_cast<float>(points);
        Frame3d& frame = FrameAt(_frames, from + 1 + i / POINTS);
        frame.BallCoords3d = frame.BallAdditionalCoords[i % POINTS] =
            glm::mix(start, end, share + HEAD_START * share * (1 - share));
    }
}

}  // namespace client
