#pragma once

#include "base/Describe.h"
#include "viewer/frames/Frame2d.h"

// How long things are shown and heard in a match: content/settings/viewer-timings.json. All times are seconds.
namespace client {

struct ViewerEventTiming {
    GameFrameEventType Type = GameFrameEventType::TIME_INFO;
    float Seconds = 0, Offset = 0;  // A negative offset: it begins before the engine's event.
    void Describe(Description& d) { d.FIELDS(Type, Seconds, Offset); }
};

// The crowd's murmur sinks to Volume around every sound whose name begins so.
struct ViewerSoundTiming {
    std::string TypePrefix;
    float InOut = 0, Plato = 0, Volume = 1;
    void Describe(Description& d) { d.FIELDS(TypePrefix, InOut, Plato, Volume); }
};

// The picture is dark from Shift before a cut. Plato must be longer than that by a frame, or the cut is seen.
struct ViewerFadeTiming {
    float Shift = 0, InOut = 0, Plato = 0;
    void Describe(Description& d) { d.FIELDS(Shift, InOut, Plato); }
};

struct ViewerWatcherSpeed {
    float Speed = 1, InOut = 0, Plato = 0;
    void Describe(Description& d) { d.FIELDS(Speed, InOut, Plato); }
};

// Of several entries that fit, the first counts.
class ViewerTimings {
public:
    static ViewerTimings Load();
    void Describe(Description& d);

    float GetEventTime(GameFrameEventType type) const;  // Both 0 without an entry.
    float GetEventOffset(GameFrameEventType type) const;
    const ViewerSoundTiming* GetSoundTiming(std::string_view type) const;  // nullptr: none.
    const ViewerFadeTiming& GetFadeTiming() const { return _fadeTiming; }
    const ViewerWatcherSpeed& GetWatcherSpeed() const { return _watcherSpeed; }

    float StatisticsShowOffset = 0;  // Before the last frame of a time.

private:
    std::vector<ViewerEventTiming> _eventList;
    std::vector<ViewerSoundTiming> _soundList;
    ViewerFadeTiming _fadeTiming;
    ViewerWatcherSpeed _watcherSpeed;
};

}  // namespace client
