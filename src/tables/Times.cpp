#include "tables/Times.h"

#include "base/Text.h"

#include <array>
#include <cstdio>
#include <ctime>

namespace tables {

namespace {
constexpr int64_t DAY = 24 * 60 * 60;

// All numbers of a text that is cut at `separator`; false when one of them is no number or there are more.
template <size_t N>
bool ReadNumbers(std::string_view text, char separator, std::array<int64_t, N>& numbers, size_t least) {
    const auto parts = base::Split(text, separator);
    if (parts.size() < least || parts.size() > N) return false;
    for (size_t i = 0; i < parts.size(); ++i) {
        const auto number = base::ReadInteger(parts[i]);
        if (!number || *number < 0) return false;
        numbers[i] = *number;
    }
    return true;
}
}  // namespace

bool FromText(std::string_view text, TimeSpan& span) {
    text = base::Trim(text);
    const bool negative = text.starts_with('-');
    text.remove_prefix(negative);
    int64_t days = 0;
    if (const auto dot = text.find('.'); dot != text.npos) {
        const auto number = base::ReadInteger(text.substr(0, dot));
        if (!number || *number < 0) return false;
        days = *number;
        text.remove_prefix(dot + 1);
    }
    std::array<int64_t, 3> clock{};
    if (!text.empty() && (!ReadNumbers(text, ':', clock, 2) || clock[0] > 23 || clock[1] > 59 || clock[2] > 59))
        return false;
    const int64_t seconds = days * DAY + clock[0] * 3600 + clock[1] * 60 + clock[2];
    span.value = std::chrono::seconds(negative ? -seconds : seconds);
    return true;
}

bool FromText(std::string_view text, Moment& moment) {
    using namespace std::chrono;
    text = base::Trim(text);
    if (text.ends_with('Z')) text.remove_suffix(1);
    const auto gap = text.find_first_of(" T");
    std::array<int64_t, 3> date{};
    if (!ReadNumbers(text.substr(0, gap), '-', date, 3) || date[0] > 9999) return false;
    const year_month_day day(year(static_cast<int>(date[0])), month(static_cast<unsigned>(date[1])),
                             std::chrono::day(static_cast<unsigned>(date[2])));
    TimeSpan time;
    if (!day.ok() ||
        (gap != text.npos && (text.substr(gap).find('.') != text.npos || !FromText(text.substr(gap + 1), time))))
        return false;
    moment.ms = duration_cast<milliseconds>(sys_days(day).time_since_epoch() + time.value).count();
    return true;
}

bool TimeInZone(std::chrono::seconds timeOfDay, TimeSpan start, TimeSpan finish) {
    if (start == finish) return false;
    if (finish < start) return timeOfDay < finish.value || timeOfDay >= start.value;
    return start.value <= timeOfDay && timeOfDay < finish.value;
}

std::string ToLocalTimeOfDay(TimeSpan utc) {
    const std::time_t now = std::time(nullptr);
    const std::time_t today = now - now % DAY + utc.value.count();
    std::tm local{};
    localtime_r(&today, &local);
    char text[16];
    std::strftime(text, sizeof text, "%H:%M", &local);
    return text;
}

}  // namespace tables
