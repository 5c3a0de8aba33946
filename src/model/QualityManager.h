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

    // What to go on with when frames take that long: the next weaker preset if even its rate can't be kept, else the
    // same. One that no selector names stays. A slow screen, which shows each frame for so many seconds, is no reason.
    static std::string Relieve(const tables::QualityParams& params, const std::string& preset, double frameSeconds,
                               double shownSeconds);

private:
    void StartMeasuring() { _frameSeconds.clear(); }
    void MeasureFrame();

    platform::World& _world;
    std::vector<float> _frameSeconds;  // Of those in which the 3D picture moved before the player's eyes.
    std::optional<tables::Quality> _currentPreset;
    std::string _currentPresetName;  // Outlasts Clear.
};

}  // namespace client
