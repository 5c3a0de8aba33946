/*
 * Turns the engine's record of one time into playback frames. PostProcessFrames first makes a
 * frame for each recorded one, with its clock; then the events are walked in order and spread over
 * the frames around them. Sounds, goals and fades go through Ramp, which reaches back as well as
 * forward, so the frames must all exist before the first event is handled. What is to be shown as
 * a plate becomes a GameFrameEvent, which AddEvent copies into its frames with a growing progress.
 * The frames are built up in a member and handed over at the end.
 */
#include "viewer/post/PostProcessor2d.h"

#include "engine/core/TimeRecord.h"
#include "model/Formats.h"

#include <algorithm>
#include <cmath>

namespace client {

using engine::GameEventType;
using engine::TimeNumber;

namespace {
bool Contains(const engine::Frame& frame, GameEventType type) {
    return std::ranges::count(frame.GameEvents, type, &engine::AbstractGameEvent::EventType) > 0;
}

// -1: there is none.
int FirstFrameWith(const engine::TimeRecord& record, GameEventType type) {
    for (size_t i = 0; i < record.Frames.size(); ++i)
        if (Contains(*record.Frames[i], type)) return static_cast<int>(i);
    return -1;
}
}  // namespace

std::vector<Frame2d> PostProcessor2d::PostProcess(const engine::TimeRecord& record, Occasion occasion) {
    _timeNumber = record.TimeNumber();
    _occasion = occasion;
    // Numbers start anew with each record, so an id is unique within one time but not across a
    // match.
    _eventIdCounter = 0;
    PostProcessFrames(record);
    for (int frame = 0; frame < Count(); ++frame)
        for (const engine::GameEventPtr& event : _frames[frame].FrameSource->GameEvents) PostProcessEvent(frame, event);
    // Only the winners are put somewhere after the last whistle.
    const int whistle = FirstFrameWith(record, GameEventType::END_TIME);
    for (int frame = whistle + 1; whistle >= 0 && frame < Count(); ++frame)
        _frames[frame].IsTeamPicture = _frames[frame].IsFadeOut || _frames[frame - 1].IsTeamPicture;
    // Leaves the member empty for the next call, where Count() must start at 0 to serve as the
    // frame's index.
    return std::exchange(_frames, {});
}

void PostProcessor2d::PostProcessFrames(const engine::TimeRecord& record) {
    const bool isHalf = _timeNumber == TimeNumber::FIRST_TIME || _timeNumber == TimeNumber::SECOND_TIME;
    const int start = isHalf ? FirstFrameWith(record, GameEventType::START_TIME) : -1;
    const int end = isHalf ? FirstFrameWith(record, GameEventType::END_TIME) : -1;
    const int fullTime = FullTimeForTimeNumber(_timeNumber) * 60;
    _frames.reserve(record.Frames.size());
    for (const auto& source : record.Frames) {
        const int index = Count();
        Frame2d& frame = _frames.emplace_back(source);
        // The clock stops at full time and the added minutes are told apart from it. With a full
        // time of 2700 s and 3 added minutes, second 2730 gives 2700 and 180.
        frame.CurrentTime = std::min(source->currentGameSeconds, fullTime);
        frame.AdditionalTime = source->currentGameSeconds > fullTime ? record.AddedMinutes() * 60 : 0;
        // Both whistles' frames count as playable. If either is not found, or the time is not a
        // half, every frame does.
        frame.IsPlayableFrame = start < 0 || end < 0 || (index >= start && index <= end);
    }
}

void PostProcessor2d::PostProcessEvent(int frame, const engine::GameEventPtr& event) {
    switch (event->EventType) {
        case GameEventType::PLAY_SOUND:
            if (const auto* sound = dynamic_cast<const engine::PlaySound*>(event.get()))
                PostProcessSound(frame, *sound);
            return;
        case GameEventType::FADE_IN:
            PostProcessFadeInOut(frame);
            // Of fade-ins in neighbouring frames just the last keeps the flag. It ends a stretch
            // in FindFadeInFadeOutSegments, which would otherwise end two.
            if (frame > 0) _frames[frame - 1].IsFadeIn = false;
            _frames[frame].IsFadeIn = true;
            return;
        case GameEventType::FADE_OUT:
            _frames[frame].IsFadeOut = true;
            return;
        case GameEventType::FOUL:
            return StayWithFoul(frame);
        case GameEventType::GOAL:
        case GameEventType::AUTOGOAL:
        case GameEventType::PENALTY_GOAL:
            // All three goals hurry the watchers, but CreateGameFrameEvent has a plate for GOAL
            // alone.
            PostProcessWatcherSpeed(frame);
            break;
        default:
            break;
    }
    if (std::optional<GameFrameEvent> shown = CreateGameFrameEvent(event)) AddEvent(frame, std::move(*shown));
}

// Rises from 0 to 1 until `fullFrom`, stays for `plato` frames and sinks again.
template <class Apply>
void PostProcessor2d::Ramp(int fullFrom, int inOut, int plato, Apply apply) {
    // With fullFrom 10, inOut 4 and plato 3 this is 6 to 17: 0 at frame 6, 0.25 at 7, 1 from 10 to
    // 13, 0.75 at 14 and 0 at 17. A ramp that starts before the first frame or ends after the last
    // is cut off there.
    const int first = fullFrom - inOut, last = fullFrom + plato + inOut;
    for (int frame = std::max(first, 0); frame <= std::min(last, Count() - 1); ++frame) {
        const int fromEdge = std::min(frame - first, last - frame);
        // An inOut of 0 takes the first branch, so there is no division by 0.
        apply(_frames[frame], fromEdge >= inOut ? 1 : static_cast<float>(fromEdge) / static_cast<float>(inOut));
    }
}

void PostProcessor2d::PostProcessSound(int frame, const engine::PlaySound& sound) {
    const ViewerSoundTiming* timing = _eventTimings.GetSoundTiming(sound.SoundType);
    if (!timing) return;
    Ramp(frame, Frames(timing->InOut), Frames(timing->Plato), [timing](Frame2d& within, float share) {
        // Where sounds overlap, the lowest volume wins and they do not add up. A volume of 0.4 at
        // a share of 0.5 gives 0.7.
        within.AmbientVolume = std::min(within.AmbientVolume, std::lerp(1.f, timing->Volume, share));
    });
}

void PostProcessor2d::PostProcessWatcherSpeed(int frame) {
    const ViewerWatcherSpeed& timing = _eventTimings.GetWatcherSpeed();
    Ramp(frame, Frames(timing.InOut), Frames(timing.Plato), [&timing](Frame2d& within, float share) {
        within.WatchersSpeed = std::max(within.WatchersSpeed, std::lerp(1.f, timing.Speed, share));
    });
}

void PostProcessor2d::StayWithFoul(int frame) {
    const glm::vec3 place(glm::vec2(_frames[frame].BallCoords2d), 0);
    for (++frame; frame < Count() && !_frames[frame].FrameSource->isMatchRunning; ++frame) {
        // Asks the engine's events and not IsFadeOut, which is not yet set for later frames while
        // events are handled in order.
        if (Contains(*_frames[frame].FrameSource, GameEventType::FADE_OUT)) return;
        _frames[frame].Focus = place;
    }
}

void PostProcessor2d::PostProcessFadeInOut(int frame) {
    const ViewerFadeTiming& timing = _eventTimings.GetFadeTiming();
    const int dark = frame - Frames(timing.Shift), inOut = Frames(timing.InOut), plato = Frames(timing.Plato);
    // The stadium stays in sight behind the statistics.
    if (dark + plato + inOut >= Count() && _timeNumber != TimeNumber::EXTRA_TIME) return;
    Ramp(dark, inOut, plato,
         [](Frame2d& within, float share) { within.FadeAlpha = std::max(within.FadeAlpha, share); });
}

std::optional<GameFrameEvent> PostProcessor2d::CreateGameFrameEvent(const engine::GameEventPtr& event) {
    const auto make = [&](GameFrameEventType type, decltype(GameFrameEvent::Data) data) {
        return GameFrameEvent{type, _eventIdCounter++, std::move(data), 0, event};
    };
    const auto timeInfo = [&](std::string key) { return make(GameFrameEventType::TIME_INFO, std::move(key)); };
    switch (event->EventType) {
        case GameEventType::START_TIME:
            return timeInfo(ToText(_timeNumber));
        case GameEventType::END_TIME:
            return timeInfo(_occasion.isLastTime ? "end_match" : "half_time_in_match");
        case GameEventType::END_FIRST_EXTRA:
            return timeInfo("end_first_extra_time");
        case GameEventType::START_SECOND_EXTRA:
            return timeInfo("start_second_extra_time");
        case GameEventType::PERK:
            return make(GameFrameEventType::PERK, {});
        case GameEventType::GOAL: {
            const auto* goal = dynamic_cast<const engine::GameEvent*>(event.get());
            const auto* params = goal ? goal->As<engine::TeamEventParams>() : nullptr;
            if (!params) return std::nullopt;
            return make(GameFrameEventType::GOAL, params->InitiatorTeam == _occasion.userTeam);
        }
        default:
            return std::nullopt;
    }
}

void PostProcessor2d::AddEvent(int frame, GameFrameEvent event) {
    // An offset may point before the first frame or past the last. The length is then counted from
    // the clamped start, so a plate moved to frame 0 keeps its full time if there are frames
    // enough.
    const int start = std::clamp(frame + Frames(_eventTimings.GetEventOffset(event.Type)), 0, Count() - 1);
    const int length = std::min(Frames(_eventTimings.GetEventTime(event.Type)), Count() - 1 - start);
    // In the last frame there is no room for a plate, and Progress would divide by 0.
    if (length <= 0) return;
    const auto* perk = event.GetSrcEvent<engine::PerkEvent>();
    // Both ends are included: a length of 4 fills five frames, with 0, 0.25, 0.5, 0.75 and 1.
    for (int k = 0; k <= length; ++k) {
        Frame2d& within = _frames[start + k];
        event.Progress = static_cast<float>(k) / static_cast<float>(length);
        (perk ? within.PerksEvents[perk->Footballer.get()] : within.Events).push_back(event);
    }
}

// 0.3 s are three frames, although the float is a little more than that.
int PostProcessor2d::Frames(float seconds) const { return static_cast<int>(std::ceil(seconds * _fps - 1e-4f)); }

}  // namespace client
