#pragma once

#include "base/Namespaces.h"

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace base {

// A moment is counted in milliseconds since 1970 in UTC; a calendar date is what a person reads, here or in UTC.
using Moment = int64_t;

struct Date {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
    bool operator==(const Date&) const = default;
};

Moment Now();
// For tests: whoever knows the time. Returns the former one; an empty one means the system's clock.
using TimeSource = std::function<Moment()>;
TimeSource SetTimeSource(TimeSource source);

Date UtcDate(Moment moment);
Date LocalDate(Moment moment);
Moment FromUtc(const Date& date);  // A month 14 or an hour -1 counts on into the next year or the day before.
Moment FromLocal(const Date& date);

// Fills a pattern such as "dd.MM.yy HH:mm" or "dd MMMM, HH:mm"; \n, blanks and signs stay. Names of months are
// English unless others are given.
using MonthNames = std::array<std::string, 12>;
std::string FormatDate(const Date& date, std::string_view pattern, const MonthNames* months = nullptr);

// "2026-03-01", "2026-03-01 18:00:30", with "T" and "Z" too, and "03/01/2026 18:00" (month first).
std::optional<Date> ReadDate(std::string_view text);

// "18:30", "18:30:05.25" or with days "2.18:30", in milliseconds; "-" before it counts back. A plain "2" means days.
std::optional<int64_t> ReadTimeSpan(std::string_view text);

}  // namespace base
