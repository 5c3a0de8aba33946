#include "model/Formats.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/text/Localization.h"
#include "tables/Countries.h"

namespace client {

int64_t GetTovikTime() { return Game::Timer().UnixTimeS(); }
Moment GetTovikTimeMs() { return Game::Timer().UnixTimeMs(); }

// A second more, so that nothing is shown as over before the server says so.
int64_t GetTimeToServerEndTime(Moment endTime) {
    const int64_t end = endTime ? endTime / 1000 + 1 : 0;
    return end - GetTovikTime();
}

LocalizedText FormatTime(int64_t seconds, bool showZero) {
    struct Unit {
        const char* name;
        int64_t seconds, inNext;
    };
    constexpr Unit UNITS[] = {{"_Sec", 1, 60}, {"_Min", 60, 60}, {"_H", 3600, 24}, {"_D", 86400, 0}};

    int largest = 1;
    while (largest < 3 && seconds >= UNITS[largest + 1].seconds) ++largest;
    const Unit &small = UNITS[largest - 1], &large = UNITS[largest];
    const int64_t smallValue = seconds / small.seconds % small.inNext, largeValue = seconds / large.seconds;

    if (largeValue == 0) return {std::string("time") + small.name, {smallValue}};
    if (smallValue == 0 && !showZero) return {std::string("time") + large.name, {largeValue}};
    return {std::string("time") + small.name + large.name, {smallValue, largeValue}};
}

std::string ToTimeFormat(double seconds, bool days) {
    const auto all = static_cast<int64_t>(seconds);
    const std::string time = Format("{0:00}:{1:00}:{2:00}", all / 3600 % 24, all / 60 % 60, all % 60);
    return days ? Format("{0:00}:", all / 86400) + time : time;
}

int FullTimeForTimeNumber(engine::TimeNumber timeNumber) {
    switch (timeNumber) {
        case engine::TimeNumber::FIRST_TIME:
            return 45;
        case engine::TimeNumber::SECOND_TIME:
            return 90;
        default:
            return 120;
    }
}

std::string FormatEventTime(int seconds, engine::TimeNumber timeNumber) {
    const int end = FullTimeForTimeNumber(timeNumber);
    const int minute = seconds < end * 60 ? (seconds + 59) / 60 : seconds / 60;
    return minute <= end ? ToText(minute) + "`" : Format("{0}`+{1}`", end, minute - end);
}

std::string LocalizedName(const tables::Country& country) { return Localization::Get(country.alias).String; }

}  // namespace client
