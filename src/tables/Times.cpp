/*
 * Reads time spans and moments from table text, and tests and shows times of day. Both readers
 * leave their target unchanged when the text can't be read.
 */
#include "tables/Times.h"

#include "base/Date.h"
#include "base/Text.h"

namespace tables {

bool FromText(std::string_view text, TimeSpan& span) {
    // Blank text counts as a successful read of zero, not as a failure.
    const auto milliseconds = base::Trim(text).empty() ? 0 : base::ReadTimeSpan(text);
    if (milliseconds) span.value = std::chrono::seconds(*milliseconds / 1000);
    return milliseconds.has_value();
}

bool FromText(std::string_view text, Moment& moment) {
    const auto date = base::ReadDate(text);
    if (date) moment.ms = base::FromUtc(*date);
    return date.has_value();
}

bool TimeInZone(std::chrono::seconds timeOfDay, TimeSpan start, TimeSpan finish) {
    if (start == finish) return false;
    // From 22:00 to 02:00, both 23:00 and 01:00 are inside, while 02:00 itself is already outside.
    if (finish < start) return timeOfDay < finish.value || timeOfDay >= start.value;
    return start.value <= timeOfDay && timeOfDay < finish.value;
}

std::string ToLocalTimeOfDay(TimeSpan utc) {
    constexpr int64_t DAY_MS = 24 * 60 * 60 * 1000;
    // Whole-number division drops the time since midnight UTC. Starting from today's date makes
    // the local clock's present offset count.
    const base::Moment midnight = base::Now() / DAY_MS * DAY_MS;
    return base::FormatDate(base::LocalDate(midnight + 1000 * utc.value.count()), "HH:mm");
}

}  // namespace tables
