#include "viewer/stadium/ViewerWatchersHolder.h"

#include "base/Json.h"
#include "base/Random.h"
#include "platform/assets/Assets.h"
#include "viewer/stadium/scenery/Bowl.h"

#include <algorithm>

namespace client {

void ViewerWatchersHolder::Describe(Description& d) {
    d.FIELDS(StartLifeTimeMin, StartLifeTimeMax, CycleCount, Settings, Substitutes, Stewards);
}

ViewerWatchersHolder ViewerWatchersHolder::Load() {
    constexpr auto FILE_NAME = "settings/watchers.json";
    constexpr double EMPTY_SEATS = .05;
    auto holder = FromJson<ViewerWatchersHolder>(ReadAsset(FILE_NAME).value_or(""), FILE_NAME);
    std::erase_if(holder.Settings, [](const ViewerWatcherTypeSettings& type) { return type.SpawnWeight <= 0; });
    if (holder.Settings.empty()) throw std::runtime_error(std::string(FILE_NAME) + ": a type with a weight expected");

    for (const bowl::Sector& sector : bowl::Sectors())
        for (const bowl::Seat& seat : bowl::Seats(sector))
            if (RandomUnit() >= EMPTY_SEATS)
                holder.Watchers.push_back({seat.place + vec3(RandomNumber(-.06f, .06f), 0, 0), RandomNumber(.9f, 1.06f),
                                           seat.light * RandomNumber(.8f, 1.05f), sector.IsNear()});
    return holder;
}

}  // namespace client
