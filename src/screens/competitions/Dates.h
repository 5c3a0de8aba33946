#pragma once

#include "base/Date.h"
#include "base/Namespaces.h"

#include <string>

// When things happen, in the player's language and local time.
namespace client {

int DaysFromToday(Moment moment);
std::string TimeOfDayText(Moment moment);  // "18:00"
std::string DateText(Moment moment);       // "03 May, 18:00"
std::string WhenText(Moment moment);       // The same, or "today, 18:00" and "tomorrow, 18:00".
std::string WhenLine(Moment moment);       // With a capital, for a line of its own.

}  // namespace client
