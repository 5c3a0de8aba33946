#pragma once

#include "model/Formats.h"
#include "ui/text/Localization.h"
#include "ui/text/TovikUIText.h"

// Seconds as the player reads them, in their two largest units; what is over reads as 0.
namespace client {

inline std::string DurationText(int64_t seconds) {
    const LocalizedText time = FormatTime(std::max<int64_t>(seconds, 0));
    return Localization::FormatValues(time.Key, time.Values);
}

inline void ShowDuration(TovikUIText& label, int64_t seconds) { label.SetText(DurationText(seconds)); }

}  // namespace client
