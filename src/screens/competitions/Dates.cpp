#include "screens/competitions/Dates.h"

#include "app/text/Localization.h"
#include "base/Utf8.h"
#include "model/Formats.h"

namespace client {

int DaysFromToday(Moment moment) {
    constexpr int64_t DAY_MS = 24 * 3600 * 1000;
    const auto day = [](Moment when) { return FromUtc(LocalDate(when)) / DAY_MS; };
    return static_cast<int>(day(moment) - day(GetTovikTimeMs()));
}

std::string TimeOfDayText(Moment moment) { return FormatDate(LocalDate(moment), "HH:mm"); }

std::string DateText(Moment moment) {
    MonthNames months;
    const std::string names = Localization::Get("month_names").String;
    size_t month = 0;
    for (const auto& name : Split(names, ' '))
        if (month < months.size()) months[month++] = name;
    return FormatDate(LocalDate(moment), Localization::Get("moment_pattern").String, &months);
}

std::string WhenText(Moment moment) {
    const int days = DaysFromToday(moment);
    if (days != 0 && days != 1) return DateText(moment);
    return Localization::Format(days == 0 ? "when_today" : "when_tomorrow", TimeOfDayText(moment));
}

std::string WhenLine(Moment moment) {
    const std::string text = WhenText(moment), first = base::FirstCharacters(text, 1);
    return base::UpperCase(first) + text.substr(first.size());
}

}  // namespace client
