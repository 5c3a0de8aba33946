#pragma once

#include "model/Formats.h"
#include "ui/text/TovikUIText.h"

// Seconds as the player reads them, in their two largest units: "2 h 5 min". What is over reads as 0.
namespace client {

std::string DurationText(int64_t seconds, bool showZero = false);
void ShowTime(TovikUIText& label, int64_t seconds, bool showZero = false);  // As the label's whole text.

}  // namespace client
