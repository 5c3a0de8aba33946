#pragma once

#include "tables/QualityParams.h"

#include <optional>

namespace client {

// The graphics preset of this machine. The first choice is saved and holds for as long as the table has it. Frame rate,
// edges and textures are set here; the match and the tutorial's guide read whether they are to be 3D.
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
