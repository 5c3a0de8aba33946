#pragma once

#include "base/Date.h"
#include "base/Text.h"
#include "engine/core/Enumerations.h"
#include "tables/Rounding.h"

#include <cstdint>
#include <string>
#include <vector>

namespace tables {
struct Country;
}

// Times, amounts, prices and countries as the player reads them.
namespace client {

// A text by its key in the translations, with the values to put into it.
struct LocalizedText {
    std::string Key;
    std::vector<FormatValue> Values;
};

// The server's time, and how long it is until one of its deadlines: below 0 when it is over or was never set.
int64_t GetTovikTime();  // Seconds.
Moment GetTovikTimeMs();
int64_t GetTimeToServerEndTime(Moment endTime);

// A duration in its two largest units, the smaller one first: time_Min_H {5, 2}. Its zero is left out unless asked for.
LocalizedText FormatTime(int64_t seconds, bool showZero = false);

// "02:05:09", or with the days before it.
std::string ToTimeFormat(double seconds, bool days = false);

// The minute of a match in which something happened, such as 45`+2`, and that in which a time of it ends.
std::string FormatEventTime(int seconds, engine::TimeNumber timeNumber);
int FullTimeForTimeNumber(engine::TimeNumber timeNumber);

using tables::NumberWithSpaces;
using tables::ToStringNumber;

std::string LocalizedName(const tables::Country& country);

}  // namespace client
