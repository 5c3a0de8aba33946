/*
 * Turns the quality tables into log text and picks the graphics preset for a machine. ChoosePreset
 * ties the lookups together: GetPreset tests a name against Quality, GetDevicePreset reads the
 * entry fixed for a model, and FindBestPreset falls back on the hardware selectors. Names travel
 * as strings, and an empty one means that nothing fitted.
 */
#include "tables/QualityParams.h"

#include "base/Text.h"

#include <algorithm>
#include <cctype>

namespace tables {

std::string Preset::ToString() const { return base::Format("PresetName: [{0}]", PresetName); }

std::string PresetSelector::ToString() const {
    return base::Format("Cores: [{0}], Memory: {1}, PresetName: [{2}]", Cores, Memory, PresetName);
}

std::string Quality::ToString() const {
    return base::Format(
        "TargetFramerate: [{0}], TextureResolution: {1}, AnisotropicFiltering: [{2}], AntiAliasing: [{3}], "
        "Show3DGirl: [{4}], Show3DMatch: [{5}]",
        TargetFramerate, TextureResolution, AnisotropicFiltering, AntiAliasing, Show3DGirl, Show3DMatch);
}

std::string QualityParams::ToString() const {
    std::string text = "Devices:\n";
    for (const auto& [model, preset] : Devices) text += model + " - " + preset.ToString() + "\n";
    text += "Quality:\n";
    for (const auto& [name, quality] : Quality) text += name + " - " + quality.ToString() + "\n";
    text += "Selectors:\n";
    for (const auto& selector : Selectors) text += selector.ToString() + "\n";
    return text;
}

// The pointer leads into the map, so it holds only as long as that entry of Quality does.
const tables::Quality* QualityParams::GetPreset(std::string_view name) const {
    const auto found = Quality.find(name);
    return found == Quality.end() ? nullptr : &found->second;
}

std::string QualityParams::GetDevicePreset(std::string_view modelName) const {
    // Keys of Devices are lower case, so "ABC-1" is looked up as "abc-1"; the cast to unsigned
    // char keeps tolower defined for bytes above 127.
    std::string lower(modelName);
    for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    const auto found = Devices.find(lower);
    return found == Devices.end() ? std::string() : found->second.PresetName;
}

std::string QualityParams::FindBestPreset(const DeviceInfo& device) const {
    // Searching from the back returns the strongest row that fits, which relies on the ascending
    // order of Selectors.
    const auto best = std::find_if(Selectors.rbegin(), Selectors.rend(),
                                   [&](const PresetSelector& row) { return IsAppropriatePreset(row, device); });
    return best == Selectors.rend() ? std::string() : best->PresetName;
}

bool QualityParams::IsAppropriatePreset(const PresetSelector& selector, const DeviceInfo& device) {
    return device.processors >= selector.Cores && device.memory >= selector.Memory;
}

std::string QualityParams::ChoosePreset(std::string_view saved, const DeviceInfo& device) const {
    // A name that a newer table no longer has must not leave the device without a preset for good.
    if (GetPreset(saved)) return std::string(saved);
    const std::string fixed = GetDevicePreset(device.model);
    // A fixed name that Quality lacks, the empty one included, gives way to the hardware search.
    return GetPreset(fixed) ? fixed : FindBestPreset(device);
}

}  // namespace tables
