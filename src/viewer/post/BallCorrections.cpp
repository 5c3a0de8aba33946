#include "viewer/post/BallCorrections.h"

#include "engine/core/Generator.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>

namespace client {

using glm::vec2;
using glm::vec3;

namespace {
constexpr float ROLLING_DECAY = .86f, STRAIGHT_DEGREES = 3, SLIGHT_RISE = .05f, WITHIN_REACH = .9f, PASS_DECAY = .8f;
constexpr float AT_HIS_FEET = .6f, BEFORE_THE_GOAL = Pitch::GOAL_LINE - .5f;
constexpr int POINTS = 3;  // In a frame.

engine::Coords3d ToCoords(vec3 place) { return {place.x, place.y, place.z}; }

void SpinOnGrass(Frame3d& frame, vec2 step) {
    const vec3 spin = ToVector(engine::Generator::getBallSpinBySpeed(ToCoords({step, 0})));
    frame.BallSpin = {spin.x, -spin.z, spin.y};
}
}  // namespace

vec3 BallCorrections::At(int frame) const {
    return FrameAt(_frames, std::clamp(frame, _stretch.StartFrame, _stretch.EndFrame)).BallCoords3d;
}

// By the engine's own track, which no correction has bent: there it changes its direction, or gains speed.
bool BallCorrections::HasKinkAt(int frame) const {
    const vec2 before = FrameAt(_frames, frame - 1).BallCoords2d, here = FrameAt(_frames, frame).BallCoords2d;
    const vec2 after = FrameAt(_frames, frame + 1).BallCoords2d;
    const float in = glm::distance(before, here), out = glm::distance(here, after);
    return out > in + .05f || out < in / 2 ||
           std::abs(DeltaAngle(GetAngleNorm(before, here), GetAngleNorm(here, after))) >= STRAIGHT_DEGREES;
}

// In the engine.
bool BallCorrections::IsWithinReachAt(int frame) const {
    const Frame3d& at = FrameAt(_frames, frame);
    return std::ranges::any_of(at.Frame2d::FootballersInfo, [&at](const auto& entry) {
        return glm::distance(entry.second.Coords, vec2(at.BallCoords2d)) < WITHIN_REACH;
    });
}

// Untouched, it leaves its way here for the foot of the man who takes it in the next frame.
bool BallCorrections::IsDrawnToFootAt(int frame) const {
    return HasKinkAt(frame) && FrameAt(_frames, frame + 1).BallCoords2d.z == 0 && !IsWithinReachAt(frame) &&
           IsWithinReachAt(frame + 1);
}

bool BallCorrections::IsPlayedAt(int frame) const {
    return (HasKinkAt(frame) && !IsDrawnToFootAt(frame)) || IsBallMetInClip(FrameAt(_frames, frame), frame);
}

// One that swerves or slows down on its own has not been touched: somebody has to be there, or the goal.
bool BallCorrections::IsTurnedAt(int frame) const {
    return IsPlayedAt(frame) && (IsWithinReachAt(frame) || IsBallMetInClip(FrameAt(_frames, frame), frame) ||
                                 std::abs(At(frame).x) >= BEFORE_THE_GOAL);
}

// Backwards (-1) or forwards (1), up to where it is played or lies still.
int BallCorrections::EndOfWay(int frame, int direction) const {
    constexpr int FARTHEST = 8;
    int end = frame + direction;
    while (std::abs(end - frame) < FARTHEST && At(end + direction) != At(end) && !IsPlayedAt(end)) end += direction;
    return std::clamp(end, _stretch.StartFrame, _stretch.EndFrame);
}

void BallCorrections::StraightenArrivals() {
    for (int frame = _stretch.StartFrame + 2; frame < _stretch.EndFrame; ++frame) {
        if (!IsDrawnToFootAt(frame)) continue;
        const vec2 step = At(frame) - At(frame - 1);
        const vec3 foot = At(frame + 1);
        const int launch = EndOfWay(frame + 1, -1);
        Bend(frame, frame + 1, frame + 1, {vec2(At(frame)) + step * PASS_DECAY, 0});
        Bend(launch, frame + 1, frame + 1, foot);
    }
}

// It is given more arc between the kick and where it is next played, lands or crosses the goal line.
void BallCorrections::LiftOver(const UnitMoment& man, float height) {
    constexpr float HIS_BREADTH = .5f;
    constexpr int FARTHEST = 5;
    int before = man.frame;
    const auto isBefore = [&](int frame) {
        return glm::dot(man.Place() - vec2(At(frame)), vec2(At(frame + 1) - At(frame))) >= 0;
    };
    while (before < man.frame + FARTHEST && isBefore(before + 1)) ++before;
    const vec3 from = At(before), step = At(before + 1) - from;
    if (from.z == 0 || vec2(step) == vec2(0) || IsPlayedAt(before) || IsPlayedAt(before + 1)) return;
    const float share = glm::dot(man.Place() - vec2(from), vec2(step)) / glm::dot(vec2(step), vec2(step));
    const vec3 passing = from + step * share;
    if (glm::distance(vec2(passing), man.Place()) > HIS_BREADTH || passing.z >= height) return;

    const int launch = EndOfWay(before, -1);
    int end = before + 2;
    while (end < _stretch.EndFrame && At(end).z > 0 && std::abs(At(end).x) < BEFORE_THE_GOAL && !IsPlayedAt(end)) ++end;
    const auto arc = [&](float time) { return (time - static_cast<float>(launch)) * (static_cast<float>(end) - time); };
    const float scale = (height - passing.z) / arc(static_cast<float>(before) + std::clamp(share, 0.f, 1.f));
    for (int i = 0; i < (end - launch) * POINTS; ++i) {
        Frame3d& frame = FrameAt(_frames, launch + 1 + i / POINTS);
        frame.BallAdditionalCoords[i % POINTS].z += scale * arc(static_cast<float>(launch) + float(i + 1) / POINTS);
        frame.BallCoords3d = frame.BallAdditionalCoords.back();
    }
}

// It comes off a head here and is dead until the cut: all the rest of its way is turned, by as little as it takes.
void BallCorrections::DropBeside(const UnitMoment& one, const UnitMoment& other) {
    constexpr float HIS_BREADTH = .45f, OVER_HIS_HEAD = 1.7f, SLOW = 1;
    constexpr int FRAMES_TOGETHER = 6;
    if (!HasKinkAt(one.frame) || one.KickSpeed() > SLOW) return;
    for (int frame = one.frame + 1; frame <= _stretch.EndFrame; ++frame)
        if (FrameAt(_frames, frame).FrameSource->isMatchRunning) return;
    const auto turned = [pivot = one.BallPlace()](vec3 point, float degrees) {
        const vec2 way = vec2(point) - pivot;
        return vec3(pivot + Direction(GetAngleNorm(pivot, point) + degrees) * glm::length(way), point.z);
    };
    const auto roomAt = [&](float degrees) {
        float room = HIS_BREADTH;
        for (int offset = 1; offset <= FRAMES_TOGETHER; ++offset)
            if (const vec3 ball = turned(one.Ball(offset), degrees); ball.z < OVER_HIS_HEAD)
                for (const UnitMoment* man : {&one, &other})
                    room = std::min(room, glm::distance(vec2(ball), man->Place(offset)));
        return room;
    };
    const float turn = std::ranges::max(std::array{0.f, 25.f, -25.f, 50.f, -50.f, 75.f, -75.f}, {}, roomAt);
    for (int number = one.frame + 1; turn != 0 && number <= _stretch.EndFrame; ++number) {
        Frame3d& frame = FrameAt(_frames, number);
        for (vec3& point : frame.BallAdditionalCoords) point = turned(point, turn);
        frame.BallCoords3d = frame.BallAdditionalCoords.back();
    }
}

// The point at `frame` goes there, and the way is bent by ever less towards both ends.
void BallCorrections::Bend(int from, int frame, int to, vec3 place) {
    const vec3 shift = place - At(frame);
    const int top = (frame - from) * POINTS, points = (to - from) * POINTS;
    for (int i = 1; i <= points; ++i) {
        const float share = i <= top ? float(i) / float(top) : float(points - i) / float(points - top);
        Frame3d& bent = FrameAt(_frames, from + 1 + (i - 1) / POINTS);
        vec3& point = bent.BallAdditionalCoords[(i - 1) % POINTS];
        point += shift * share;
        point.z = std::max(point.z, 0.f);
        if (i % POINTS == 0) bent.BallCoords3d = point;
    }
    FrameAt(_frames, frame).BallCoords3d = place;
}

// It is turned a little all along its way: turned in its last step, it would swerve by itself.
void BallCorrections::Put(int frame, vec3 place) {
    const bool keepsHeight = std::abs(place.z - At(frame).z) < SLIGHT_RISE;
    const auto reach = [&](int direction) {
        return keepsHeight ? EndOfWay(frame, direction)
                           : std::clamp(frame + direction, _stretch.StartFrame, _stretch.EndFrame);
    };
    Bend(reach(-1), frame, reach(1), place);
}

// Just before or after. Off somebody's body it may sink within one frame, and rise from there.
bool BallCorrections::BouncesAround(int frame) const {
    constexpr float JUST_OFF_THE_GRASS = .2f;
    const auto bouncesAt = [this](int number) {
        return std::ranges::any_of(FrameAt(_frames, number).BallAdditionalCoords,
                                   [](vec3 point) { return point.z < JUST_OFF_THE_GRASS; });
    };
    return bouncesAt(frame) || bouncesAt(frame + 1);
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
    // One that comes off somebody may find its speed and height only a frame later.
    const bool findsItsWayLate = HasKinkAt(frame + 1) && !IsTurnedAt(frame + 1);
    int landing = std::min(frame + findsItsWayLate, _stretch.EndFrame);
    for (bool hasSunk = At(landing).z >= At(landing + 1).z; landing < _stretch.EndFrame;) {
        if (hasSunk && At(landing).z <= At(landing + 1).z && BouncesAround(landing)) break;
        if (IsTurnedAt(++landing)) break;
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

void BallCorrections::RollTo(int frame, vec3 place) {
    Bend(frame, frame, std::min(frame + 1, _stretch.EndFrame), place);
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
        SpinOnGrass(FrameAt(_frames, frame), step);
    }
}

// nullptr: the ball is dead.
const engine::Footballer* BallCorrections::LastToucherAt(int frame) const {
    return FrameAt(_frames, frame).FrameSource->FootballerWithBall;
}

// By the engine's own track: it goes wherever he goes, in his hands too.
bool BallCorrections::IsHeldFrom(int frame) const {
    return std::ranges::all_of(std::array{frame, frame + 1}, [this](int number) {
        const Frame3d& at = FrameAt(_frames, number);
        const UnitInfo2d* man = at.Frame2d::FootballersInfo.Find(LastToucherAt(number));
        return man && glm::distance(man->Coords, vec2(at.BallCoords2d)) < AT_HIS_FEET;
    });
}

void BallCorrections::EvenOutSpeeds() {
    const auto isFree = [this](int frame) {
        return LastToucherAt(frame) == LastToucherAt(frame - 1) && !IsPlayedAt(frame) && !IsHeldFrom(frame - 1) &&
               !IsHeldFrom(frame);
    };
    for (int from = _stretch.StartFrame, to = from; from < _stretch.EndFrame; from = to) {
        for (++to; to < _stretch.EndFrame && isFree(to);) ++to;
        if (LastToucherAt(from + 1)) EvenOutSpeed(from, to);
    }
}

// How much faster than on average it starts, and how much slower it ends, as a share of that average.
float BallCorrections::SpeedLoss(int to, float points, float average, float last) const {
    constexpr float BRAKING = 20 / 900.f;               // Metres a point, lost in each point.
    constexpr float MOST_LOSS = .38f;                   // It arrives with 45 % of its first speed.
    if (!LastToucherAt(to)) return 1 - last / average;  // Once dead it rolls on as in the engine.
    return std::min(MOST_LOSS, BRAKING * points / average / 2);
}

// Its height stays as it was at every moment, so it bounces when it did.
void BallCorrections::EvenOutSpeed(int from, int to) {
    const int points = (to - from) * POINTS;
    const auto point = [&](int number) -> vec3& {  // From 1.
        return FrameAt(_frames, from + 1 + (number - 1) / POINTS).BallAdditionalCoords[(number - 1) % POINTS];
    };
    std::vector<vec2> way{At(from)};
    std::vector<float> covered{0};
    for (int i = 1; i <= points; ++i) {
        way.emplace_back(point(i));
        covered.push_back(covered.back() + glm::distance(way[i - 1], way[i]));
    }
    const float length = covered.back(), time = static_cast<float>(points);
    if (length < .1f) return;
    const float loss = SpeedLoss(to, time, length / time, length - covered[points - 1]);
    const auto due = [&](int number) {
        const float share = static_cast<float>(number) / time;
        return length * (share + loss * share * (1 - share));
    };
    if (covered[POINTS] <= due(POINTS)) return;  // It doesn't rush off.

    for (int i = 1, next = 1; i <= points; ++i) {
        while (next < points && covered[next] < due(i)) ++next;
        const float step = covered[next] - covered[next - 1];
        const float bias = step > 0 ? std::min((due(i) - covered[next - 1]) / step, 1.f) : 1;
        point(i) = {glm::mix(way[next - 1], way[next], bias), point(i).z};
    }
    for (int number = from + 1; number <= to; ++number) {
        Frame3d& frame = FrameAt(_frames, number);
        if (frame.Focus == frame.BallCoords2d) frame.Focus = frame.BallAdditionalCoords.back();
        frame.BallCoords3d = frame.BallAdditionalCoords.back();
        if (At(number).z == 0) SpinOnGrass(frame, vec2(At(number) - At(number - 1)) / float(POINTS));
    }
}

bool BallCorrections::IsCarriedFrom(int frame) const {
    constexpr float SLOWEST_STEP = .2f;
    const engine::Footballer* carrier = FrameAt(_frames, frame).FrameSource->FootballerWithBall;
    const UnitInfo3d *here = GetUnitInfo(_frames, frame, carrier), *next = GetUnitInfo(_frames, frame + 1, carrier);
    return here && next && !here->Animation && !next->Animation && At(frame).z == 0 && At(frame + 1).z == 0 &&
           !IsBallMetInClip(FrameAt(_frames, frame + 1), frame + 1) &&  // Somebody gets a foot to it.
           glm::distance(here->Coords, next->Coords) > SLOWEST_STEP &&
           glm::distance(here->Coords, vec2(At(frame))) < AT_HIS_FEET &&
           glm::distance(next->Coords, vec2(At(frame + 1))) < AT_HIS_FEET;
}

void BallCorrections::AddDribblingTouches() {
    constexpr int SHORTEST_TOUCH = 3, USUAL_TOUCH = 6;  // Frames.
    constexpr float ON_HIS_TOES = .55f;                 // Metres ahead of him.
    for (int first = _stretch.StartFrame, end = first; first < _stretch.EndFrame; first = end + 1) {
        for (end = first; end < _stretch.EndFrame && IsCarriedFrom(end);) ++end;
        const int length = end - first, touches = (length + USUAL_TOUCH - SHORTEST_TOUCH) / USUAL_TOUCH;
        for (int touch = 0; touch < touches; ++touch) {
            const int from = first + length * touch / touches, to = first + length * (touch + 1) / touches;
            const UnitMoment carrier(_frames, FrameAt(_frames, from).FrameSource->FootballerWithBall, from, _stretch);
            const UnitMoment next = carrier.Later(to - from);
            if (to < end)
                FrameAt(_frames, to).BallCoords3d = {next.Place() + Direction(next.StepDir(-1)) * ON_HIS_TOES, 0};
            carrier.Unit().TouchesBall = true;
            KnockAhead(from, to);
        }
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
