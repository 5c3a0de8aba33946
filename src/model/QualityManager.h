#pragma once

#include "base/Weak.h"
#include "tables/QualityParams.h"

#include <optional>
#include <vector>

namespace platform {
class World;
}

namespace client {

// The graphics preset of this machine. The first choice is saved and holds for as long as the table has it. Frame rate,
// edges and textures are set here; the match and the tutorial's guide read whether they are to be 3D.
// Cores and memory say little about the graphics card, so the first seconds of each 3D scene are measured, and a weaker
// preset is chosen, for good, where frames take too long.
class QualityManager : public Target {
public:
    explicit QualityManager(platform::World& world);

    const tables::Quality* CurrentPreset() const { return _currentPreset ? &*_currentPreset : nullptr; }

    void UpdateCurrentPreset();  // Whenever the tables have been read.
    void ApplyPreset();          // Chooses one.
    void ApplyPreset(const std::string& presetName);
    void Clear() { _currentPreset.reset(); }

private:
    void StartMeasuring() { _frameSeconds.clear(); }
    void MeasureFrame();

    platform::World& _world;
    std::vector<float> _frameSeconds;  // Of those in which the 3D picture moved.
    std::optional<tables::Quality> _currentPreset;
    std::string _currentPresetName;  // Outlasts Clear.
};

}  // namespace client
