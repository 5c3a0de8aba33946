#pragma once

#include "model/Formats.h"
#include "ui/text/TovikUIText.h"

namespace client {

// A duration as the whole text of a label, in its two largest units.
inline void ShowTime(TovikUIText& label, int64_t seconds, bool showZero = false) {
    const LocalizedText time = FormatTime(seconds, showZero);
    label.SetAlias(time.Key);
    label.FormatWith({time.Values.begin(), time.Values.end()});
}

}  // namespace client
