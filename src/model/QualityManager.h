#pragma once

#include "tables/QualityParams.h"

#include <optional>

namespace client {

// The graphics preset of this machine. The first choice is saved and holds for as long as the table has it. The frame
// rate is set here; whoever draws the 3D scenes reads the rest.
class QualityManager {
public:
    const tables::Quality* CurrentPreset() const { return _currentPreset ? &*_currentPreset : nullptr; }

    void UpdateCurrentPreset();  // Whenever the tables have been read.
    void ApplyPreset();          // Chooses one.
    void ApplyPreset(const std::string& presetName);
    void Clear() { _currentPreset.reset(); }

private:
    std::optional<tables::Quality> _currentPreset;
    std::string _currentPresetName;  // Outlasts Clear.
};

}  // namespace client
