#include "viewer/frames/AnimationVamra.h"

#include "base/Random.h"
#include "viewer/frames/PostProcessorUtils.h"

#include <algorithm>

namespace client {

namespace {
int ClampToNearestFadeIn(const Frames3d& frames, const engine::Footballer* footballer, int start, int end) {
    const int last = std::min(end, LastFrame(frames));
    for (int frame = start + 1; frame <= last; ++frame) {
        if (!GetUnitInfo(frames, frame, footballer)) return frame - 1;
        if (FrameAt(frames, frame).IsFadeIn) return frame;
    }
    return last;
}

// A clip that would begin before the last cut is joined in its course, so that its event stays where it belongs.
int ClampToNearestFadeOut(const Frames3d& frames, const engine::Footballer* footballer, int start, int event) {
    int frame = std::min(event, LastFrame(frames));
    while (frame > std::max(start, 0) && !FrameAt(frames, frame).IsFadeOut &&
           GetUnitInfo(frames, frame - 1, footballer))
        --frame;
    return std::max(frame, 0);
}

// Two deeds in quick succession share the time between them, each by what it needs: neither loses its moment.
void GiveWay(AnimationVamra& clip, const Frames3d& frames, const engine::Footballer* footballer) {
    const float event = clip.EventTime();
    for (int frame = Ceil(event) - 1; frame >= clip.StartFillFrame; --frame) {
        const UnitInfo3d* unit = GetUnitInfo(frames, frame, footballer);
        const AnimationVamra* older = unit ? unit->Animation.get() : nullptr;
        if (!older || older->EventTime() <= older->StartTime() || older->EventTime() >= event) continue;
        const float tail = older->EndTime() - older->EventTime(), lead = event - clip.StartTime();
        float start = std::lerp(older->EventTime(), event, tail / (tail + lead));
        if (older->EndBallAnimationTime() < older->EndTime() - 1)
            start = std::max(start, older->EndBallAnimationTime() + .5f);
        if (start <= clip.StartTime() || std::floor(start) > event - 1) return;
        clip.StartFillFrame = std::max(Floor(start), Floor(older->EventTime()) + 1);
        clip.StartPoint.TimeInFrames = std::max(static_cast<float>(clip.StartFillFrame), clip.StartTime());
        return;
    }
}
}  // namespace

AnimationVamra::AnimationVamra(std::shared_ptr<const CoreAnimationVamra> core, const Frames3d& frames,
                               const engine::Footballer* footballer, float eventTime, float angle,
                               client::BlendParams blend)
    : _coreAnimation(std::move(core)), _blendParams(std::move(blend)), _measures(_coreAnimation->At(_blendParams)) {
    const float velocity = GetBlendParam("Velocity");
    const float speed = velocity > 0 ? velocity / TABLE_VELOCITY_DEFAULT : 1;
    _duration = std::max(_measures.Duration * FRAMES_PER_SECOND / speed, .001f);
    _zeroTime = eventTime - _measures.TimeToEvent / speed * FRAMES_PER_SECOND;

    StartFillFrame = ClampToNearestFadeOut(frames, footballer, Floor(_zeroTime), Floor(eventTime));
    const float start = std::max(_zeroTime, static_cast<float>(StartFillFrame));
    const float wholeEnd = std::max(_zeroTime + _duration, start);
    const int cut = ClampToNearestFadeIn(frames, footballer, StartFillFrame, Ceil(wholeEnd));
    const float end = std::min(wholeEnd, static_cast<float>(cut));
    EndFillFrame = Floor(end);

    const float facing = NormalizeAngle(angle - _measures.FixAngle);
    const auto calcPoint = [&](float time) {
        const glm::vec2 place = CoordsAt(frames, std::clamp(time, start, std::max(start, end)), footballer);
        return KeyPoint{time, place, facing, facing};
    };
    const AnimationListData& data = _coreAnimation->Data();
    StartPoint = calcPoint(start);
    StartPoint.Type = KeyPointType::AnimationStart;
    EndPoint = calcPoint(end);
    EndPoint.Type = KeyPointType::AnimationEnd;
    EndPoint.ViewAngle = NormalizeAngle(facing + _measures.EndAngle);
    EventPoint = calcPoint(eventTime);
    StartBallAnimPoint = calcPoint(_zeroTime + data.StartBallAnimationNormalizedTime * _duration);
    EndBallAnimPoint = calcPoint(_zeroTime + data.StopBallAnimationNormalizedTime * _duration);
}

float AnimationVamra::GetBlendParam(std::string_view name) const {
    const auto found = std::ranges::find(_blendParams, name, &BlendParam::Name);
    return found == _blendParams.end() ? 0 : found->Value;
}

float AnimationVamra::GetNormalizedTime(float time) const { return (time - _zeroTime) / _duration; }

bool AnimationVamra::IsBallAnimatedAtFrame(int frame, float bias) const {
    const float time = static_cast<float>(frame) + bias;
    return StartBallAnimPoint.TimeInFrames < EndBallAnimationTime() && StartBallAnimPoint.TimeInFrames - .01f < time &&
           time < EndBallAnimPoint.TimeInFrames;
}

glm::vec3 AnimationVamra::OnPitch(const KeyPoint& from, glm::vec3 offset) const {
    const glm::vec2 ahead = Direction(StartPoint.ViewAngle), left(-ahead.y, ahead.x);
    return {from.Coords + ahead * offset.x + left * offset.y, std::max(offset.z - BALL_HEIGHT, 0.f)};
}

float RandomAnimationVamra::DrawShift() { return static_cast<float>(RandomUnit()); }

float RandomAnimationVamra::GetNormalizedTime(float time) const {
    constexpr float NOT_RUNNING = 1.3f;
    if (time < StartTime() || time > EndTime()) return NOT_RUNNING;
    return std::fmod(_shift + (time - StartTime()) / Duration(), 1.f);
}

void AddAnimation(const AnimationPtr& clip, Frames3d& frames, const engine::Footballer* footballer,
                  FramesSegment limits) {
    GiveWay(*clip, frames, footballer);
    const int first = std::max(clip->StartFillFrame, limits.StartFrame);
    const int last = std::min(clip->EndFillFrame, limits.EndFrame);
    if (last < first) return;

    float move = clip->StartPoint.ViewAngle;
    for (int frame = first; frame <= limits.EndFrame; ++frame) {
        UnitInfo3d* unit = GetUnitInfo(frames, frame, footballer);
        if (!unit) break;
        if (frame > last) {  // What is left of an older clip.
            if (!unit->Animation || unit->Animation->StartTime() >= clip->StartTime()) break;
            unit->Animation = nullptr;
            continue;
        }
        if (AnimationVamra* older = unit->Animation.get(); older && older->EndTime() > clip->StartTime()) {
            older->EndFillFrame = first - 1;
            older->EndPoint = clip->StartPoint;
        }
        unit->MoveAngle = move = GetMoveAngleNorm(frames, frame, footballer, move);
        unit->ViewAngle = clip->StartPoint.ViewAngle;
        unit->Animation = clip;
        if (frame == first) clip->StartPoint.MoveAngle = move;
        clip->EndPoint.MoveAngle = move;
    }
}

const AnimationVamra* GetPrevAnimation(int frame, const Frames3d& frames, const engine::Footballer* footballer) {
    for (; frame > 0; --frame) {
        const UnitInfo3d* unit = GetUnitInfo(frames, frame, footballer);
        if (!unit || FrameAt(frames, frame).IsFadeIn) return nullptr;
        if (const AnimationVamra* clip = unit->GetAnimation(static_cast<float>(frame))) return clip;
    }
    return nullptr;
}

}  // namespace client
