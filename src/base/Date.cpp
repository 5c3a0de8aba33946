#include "base/Date.h"

#include "base/Text.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <utility>

namespace base {

namespace {
constexpr int64_t SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

TimeSource timeSource;

const MonthNames ENGLISH = {"January", "February", "March",     "April",   "May",      "June",
                            "July",    "August",   "September", "October", "November", "December"};

std::string AtLeast(int digits, int value) { return Format("{0:D" + std::to_string(digits) + "}", value); }

std::string DatePart(const Date& date, char letter, int count, const MonthNames& months) {
    switch (letter) {
        case 'y':
            return count <= 2 ? AtLeast(count, date.year % 100) : AtLeast(count, date.year);
        case 'M':
            if (count <= 2) return AtLeast(count, date.month);
            return count == 3 ? months[date.month - 1].substr(0, 3) : months[date.month - 1];
        case 'd':
            return AtLeast(count, date.day);
        case 'H':
            return AtLeast(count, date.hour);
        case 'h':
            return AtLeast(count, (date.hour + 11) % 12 + 1);
        case 'm':
            return AtLeast(count, date.minute);
        case 's':
            return AtLeast(count, date.second);
        case 'f':
            return AtLeast(3, date.millisecond).substr(0, count);
        default:
            return std::string(count, letter);
    }
}

// Whole numbers with the signs between them: "18:30" gives 18, 30 and ":".
struct Numbers {
    std::vector<int> values;
    std::string signs;
};
std::optional<Numbers> ReadNumbers(std::string_view text) {
    Numbers numbers;
    for (size_t i = 0; i < text.size();) {
        const auto end = std::min(text.find_first_not_of("0123456789", i), text.size());
        const auto value = ReadInteger(text.substr(i, end - i));
        if (end == i || !value || *value > 99999999) return std::nullopt;
        numbers.values.push_back(static_cast<int>(*value));
        if (end == text.size()) return numbers;
        numbers.signs += text[end];
        i = end + 1;
    }
    return std::nullopt;  // Empty, or a sign at the end.
}
}  // namespace

Moment Now() {
    if (timeSource) return timeSource();
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}
TimeSource SetTimeSource(TimeSource source) { return std::exchange(timeSource, std::move(source)); }

Date UtcDate(Moment moment) {
    using namespace std::chrono;
    const sys_time<milliseconds> time{milliseconds(moment)};
    const auto midnight = floor<days>(time);
    const year_month_day day{midnight};
    const auto inDay = static_cast<int>((time - midnight).count());
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            static_cast<int>(inDay / HOUR),
            static_cast<int>(inDay / MINUTE % 60),
            static_cast<int>(inDay / SECOND % 60),
            static_cast<int>(inDay % SECOND)};
}
Moment FromUtc(const Date& d) {
    using namespace std::chrono;
    const int months = d.year * 12 + d.month - 1;
    const int year = months >= 0 ? months / 12 : (months - 11) / 12;
    const sys_days first = std::chrono::year(year) / (months - year * 12 + 1) / 1;
    return (first.time_since_epoch().count() + d.day - 1) * DAY + d.hour * HOUR + d.minute * MINUTE +
           d.second * SECOND + d.millisecond;
}
Date LocalDate(Moment moment) {
    const auto milliseconds = static_cast<int>((moment % SECOND + SECOND) % SECOND);
    const time_t seconds = (moment - milliseconds) / SECOND;
    std::tm local{};
    if (!localtime_r(&seconds, &local)) return UtcDate(moment);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour,
            local.tm_min,         local.tm_sec,     milliseconds};
}
Moment FromLocal(const Date& d) {
    std::tm local{};
    local.tm_year = d.year - 1900;
    local.tm_mon = d.month - 1;
    local.tm_mday = d.day;
    local.tm_hour = d.hour;
    local.tm_min = d.minute;
    local.tm_sec = d.second;
    local.tm_isdst = -1;
    return static_cast<Moment>(std::mktime(&local)) * SECOND + d.millisecond;
}

std::string FormatDate(const Date& date, std::string_view pattern, const MonthNames* months) {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        const size_t end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
        text += DatePart(date, pattern[i], static_cast<int>(end - i), months ? *months : ENGLISH);
        i = end;
    }
    return text;
}

std::optional<Date> ReadDate(std::string_view text) {
    text = Trim(text);
    if (text.ends_with('Z')) text.remove_suffix(1);
    const auto numbers = ReadNumbers(text);
    if (!numbers || numbers->values.size() < 3 || numbers->values.size() > 7) return std::nullopt;
    const auto& v = numbers->values;
    const std::string& signs = numbers->signs;
    const auto at = [&v](size_t i) { return i < v.size() ? v[i] : 0; };

    const bool monthFirst = signs.starts_with("//");
    if (!monthFirst && !signs.starts_with("--")) return std::nullopt;
    const std::string_view time = std::string_view(signs).substr(2);
    if (!time.empty() && time != " :" && time != "T:" && time != " ::" && time != "T::" && time != " ::." &&
        time != "T::.")
        return std::nullopt;
    Date date{monthFirst ? v[2] : v[0], monthFirst ? v[0] : v[1], monthFirst ? v[1] : v[2], at(3), at(4), at(5), 0};
    if (v.size() == 7) {
        const auto digits = text.substr(text.rfind('.') + 1);
        date.millisecond = static_cast<int>(v[6] * std::pow(10.0, 3.0 - static_cast<double>(digits.size())));
    }
    // A date that doesn't exist would come back as another.
    if (date.year < 1 || date.year > 9999 || UtcDate(FromUtc(date)) != date) return std::nullopt;
    return date;
}

std::optional<int64_t> ReadTimeSpan(std::string_view text) {
    text = Trim(text);
    const bool back = text.starts_with('-');
    text.remove_prefix(back);
    int64_t days = 0, fraction = 0;
    if (const auto dot = text.find('.'); dot != text.npos && dot < text.find(':')) {
        const auto number = ReadNumbers(text.substr(0, dot));
        if (!number) return std::nullopt;
        days = number->values[0];
        text.remove_prefix(dot + 1);
    }
    if (const auto dot = text.find('.'); dot != text.npos) {
        const auto seconds = ReadNumber("0" + std::string(text.substr(dot)));
        if (!seconds) return std::nullopt;
        fraction = std::llround(*seconds * SECOND);
        text = text.substr(0, dot);
    }
    const auto numbers = ReadNumbers(text);
    if (!numbers) return std::nullopt;
    const auto& v = numbers->values;
    int64_t span = 0;
    if (v.size() == 1 && !days && !fraction)
        span = v[0] * DAY;
    else if ((numbers->signs == ":" || numbers->signs == "::") && v[0] < 24 && v[1] < 60 && (v.size() < 3 || v[2] < 60))
        span = days * DAY + v[0] * HOUR + v[1] * MINUTE + (v.size() < 3 ? 0 : v[2]) * SECOND + fraction;
    else
        return std::nullopt;
    return back ? -span : span;
}

}  // namespace base
