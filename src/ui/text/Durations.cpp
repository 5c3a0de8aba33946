#include "ui/text/Durations.h"

#include "app/text/Localization.h"

namespace client {

std::string DurationText(int64_t seconds, bool showZero) {
    const LocalizedText time = FormatTime(std::max<int64_t>(seconds, 0), showZero);
    return Localization::FormatValues(time.Key, time.Values);
}

void ShowTime(TovikUIText& label, int64_t seconds, bool showZero) {
    const LocalizedText time = FormatTime(std::max<int64_t>(seconds, 0), showZero);
    label.SetAlias(time.Key);
    label.FormatWith({time.Values.begin(), time.Values.end()});
}

}  // namespace client
