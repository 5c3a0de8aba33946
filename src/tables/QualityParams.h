#pragma once

#include "base/Describe.h"

#include <map>
#include <string>
#include <vector>

namespace tables {

struct Preset {
    std::string PresetName;

    std::string ToString() const;
    void Describe(auto& d) { d("PresetName", PresetName); }
};

// A machine with at least so many processor cores and megabytes of memory runs this preset.
struct PresetSelector {
    int Cores = 0, Memory = 0;
    std::string PresetName;

    std::string ToString() const;
    void Describe(auto& d) { d("Cores", Cores)("Memory", Memory)("PresetName", PresetName); }
};

struct Quality {
    int TargetFramerate = 0;
    float TextureResolution = 0;  // So many of the largest sizes of a texture are left out.
    bool AnisotropicFiltering = false, AntiAliasing = false;
    bool Show3DGirl = false, Show3DMatch = false;

    std::string ToString() const;
    void Describe(auto& d) {
        d("TargetFramerate", TargetFramerate)("TextureResolution", TextureResolution);
        d("AnisotropicFiltering", AnisotropicFiltering)("AntiAliasing", AntiAliasing);
        d("Show3DGirl", Show3DGirl)("Show3DMatch", Show3DMatch);
    }
};

struct DeviceInfo {
    std::string model;
    int processors = 0, memory = 0;  // Megabytes.
};

struct QualityParams {
    std::map<std::string, Preset, std::less<>> Devices;  // By the model's name in lower case.
    std::map<std::string, tables::Quality, std::less<>> Quality;
    std::vector<PresetSelector> Selectors;  // From the weakest hardware to the strongest.

    const tables::Quality* GetPreset(std::string_view name) const;

    // The name of the preset that fits, empty for none.
    std::string GetDevicePreset(std::string_view modelName) const;
    std::string FindBestPreset(const DeviceInfo& device) const;
    static bool IsAppropriatePreset(const PresetSelector& selector, const DeviceInfo& device);

    // What to run: the saved choice as long as the table has it, else what is fixed for the model, else the best fit.
    std::string ChoosePreset(std::string_view saved, const DeviceInfo& device) const;

    std::string ToString() const;
    void Describe(auto& d) { d("Devices", Devices)("Quality", Quality)("Selectors", Selectors); }
};

}  // namespace tables
