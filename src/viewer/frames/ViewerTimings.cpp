#include "viewer/frames/ViewerTimings.h"

#include "base/Json.h"
#include "platform/assets/Assets.h"

#include <algorithm>

namespace client {

ViewerTimings ViewerTimings::Load() {
    constexpr auto FILE_NAME = "settings/viewer-timings.json";
    return FromJson<ViewerTimings>(ReadAsset(FILE_NAME).value_or(""), FILE_NAME);
}

void ViewerTimings::Describe(Description& d) {
    d("Events", _eventList)("Sounds", _soundList)("Fade", _fadeTiming)("WatcherSpeed", _watcherSpeed);
    d.FIELDS(StatisticsShowOffset);
}

float ViewerTimings::GetEventTime(GameFrameEventType type) const {
    const auto found = std::ranges::find(_eventList, type, &ViewerEventTiming::Type);
    return found == _eventList.end() ? 0 : found->Seconds;
}

float ViewerTimings::GetEventOffset(GameFrameEventType type) const {
    const auto found = std::ranges::find(_eventList, type, &ViewerEventTiming::Type);
    return found == _eventList.end() ? 0 : found->Offset;
}

const ViewerSoundTiming* ViewerTimings::GetSoundTiming(std::string_view type) const {
    for (const ViewerSoundTiming& timing : _soundList)
        if (type.starts_with(timing.TypePrefix)) return &timing;
    return nullptr;
}

}  // namespace client
