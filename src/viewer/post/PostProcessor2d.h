/*
 * Declares the maker of 2D frames, which works through one record per call of PostProcess; the
 * private steps share the frames and the occasion through members, so one object must not run two
 * calls at once.
 */
#pragma once

#include "viewer/frames/ViewerTimings.h"

namespace engine {
class TimeRecord;
}

namespace client {

// Makes a time's playback frames: clock, fades, the crowd's noise and pace, and the plates, each spread over its
// frames.
class PostProcessor2d {
public:
    struct Occasion {
        engine::TeamType userTeam = engine::TeamType::HOME;
        bool isLastTime = false;
    };

    PostProcessor2d(const ViewerTimings& timings, int fps) : _eventTimings(timings), _fps(static_cast<float>(fps)) {}

    std::vector<Frame2d> PostProcess(const engine::TimeRecord& record, Occasion occasion);

private:
    void PostProcessFrames(const engine::TimeRecord& record);
    void PostProcessEvent(int frame, const engine::GameEventPtr& event);
    void PostProcessSound(int frame, const engine::PlaySound& sound);
    void PostProcessFadeInOut(int frame);
    void StayWithFoul(int frame);
    void PostProcessWatcherSpeed(int frame);
    std::optional<GameFrameEvent> CreateGameFrameEvent(const engine::GameEventPtr& event);
    void AddEvent(int frame, GameFrameEvent event);
    template <class Apply>
    void Ramp(int fullFrom, int inOut, int plato, Apply apply);
    // Rounds up: at 10 frames a second, 0.25 s are three frames.
    int Frames(float seconds) const;
    int Count() const { return static_cast<int>(_frames.size()); }

    // Kept by reference, so the timings have to outlive this object.
    const ViewerTimings& _eventTimings;
    float _fps;
    engine::TimeNumber _timeNumber = engine::TimeNumber::FIRST_TIME;
    Occasion _occasion;
    int _eventIdCounter = 0;
    // Filled during PostProcess and empty again once it has returned.
    std::vector<Frame2d> _frames;
};

}  // namespace client
