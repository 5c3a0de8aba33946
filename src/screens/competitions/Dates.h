#pragma once

#include "base/Date.h"
#include "base/Namespaces.h"

#include <string>

// When things happen, in the player's language and local time.
namespace client {

int DaysFromToday(Moment moment);
std::string TimeOfDayText(Moment moment);  // "18:00"
std::string DateText(Moment moment);       // "03 May, 18:00"
std::string WhenText(Moment moment);       // The same, or "Today, 18:00" and "Tomorrow, 18:00".

}  // namespace client
