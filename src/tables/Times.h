#pragma once

#include "base/Namespaces.h"

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace tables {

// A length of time or a time of day: "22:00", "22:00:30", "2.12:00:00" for two and a half days, "" for none.
struct TimeSpan {
    std::chrono::seconds value{0};

    auto operator<=>(const TimeSpan&) const = default;
};
bool FromText(std::string_view text, TimeSpan& span);

// A moment in UTC: "2027-01-04", "2027-01-04 18:00" or whatever else base::ReadDate takes. 0 stands for none.
struct Moment {
    int64_t ms = 0;  // Since 1970.

    auto operator<=>(const Moment&) const = default;
};
bool FromText(std::string_view text, Moment& moment);

// Whether a time of day lies in a daily window, which may run over midnight. Equal ends make no window.
bool TimeInZone(std::chrono::seconds timeOfDay, TimeSpan start, TimeSpan finish);

// "18:00" in UTC as the clock on this machine's wall shows it today.
std::string ToLocalTimeOfDay(TimeSpan utc);

}  // namespace tables
