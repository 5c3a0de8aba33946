#include "tables/HappyTime.h"

#include <algorithm>

namespace tables {

bool IsHappyTime(const PvPTournamentOptionsParameter& options, int64_t from, int64_t until) {
    constexpr int64_t DAY_MS = 24 * 60 * 60 * 1000, SEARCH_MS = 10 * 1000;
    from -= SEARCH_MS;  // Who joins in its last seconds is promised its prizes, and starts after it.
    const int64_t firstDay = from / DAY_MS * DAY_MS;
    return std::ranges::any_of(options.HappyTime, [&](const HappyTimeData& time) {
        const int64_t start = time.Start().count() * 1000, end = time.End().count() * 1000;
        if (start >= end) return false;
        return (from < firstDay + end && until > firstDay + start) || until > firstDay + DAY_MS + start;
    });
}

}  // namespace tables
