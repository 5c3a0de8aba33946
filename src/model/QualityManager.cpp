/*
 * Chooses a graphics preset and puts it into effect. ApplyPreset without a name lets the table
 * choose by the saved preset and the device, then hands the name to the other ApplyPreset, which
 * sets the frame rate and the rendering quality and saves the name.
 */
#include "model/QualityManager.h"

#include "app/Game.h"
#include "model/Settings.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Application.h"
#include "platform/space/Space.h"
#include "platform/system/Device.h"
#include "tables/Parameters.h"

namespace client {

void QualityManager::UpdateCurrentPreset() {
    // A preset found again only renews the copy; frame rate and rendering quality stay as last
    // applied.
    if (const tables::Quality* preset = Game::Parameters().QualityParams.GetPreset(_currentPresetName))
        _currentPreset = *preset;
    else
        ApplyPreset();
}

void QualityManager::ApplyPreset() {
    const Device& device = ThisDevice();
    // Without a graphics card it doesn't matter what the machine is called.
    const Renderer* renderer = Renderer::Of(Game::World());
    const std::string model = renderer && renderer->IsSoftware() ? "software renderer" : device.model;
    ApplyPreset(Game::Parameters().QualityParams.ChoosePreset(Game::Settings().QualityPreset(),
                                                              {model, device.cores, device.memory}));
}

void QualityManager::ApplyPreset(const std::string& presetName) {
    const tables::Quality* preset = Game::Parameters().QualityParams.GetPreset(presetName);
    // An unknown name leaves the current preset and the saved choice as they were.
    if (!preset) return Log(LogLevel::Error, Format("No quality preset with name : [{0}] found", presetName));
    _currentPresetName = presetName;
    _currentPreset = *preset;
    // A target of 0 or less leaves the frame rate alone.
    if (preset->TargetFramerate > 0) Game::World().Shared<Application>().SetFrameRate(preset->TargetFramerate);
    Game::World().Shared<Space>().quality = {.multisampling = preset->AntiAliasing,
                                             .anisotropicFiltering = preset->AnisotropicFiltering,
                                             .droppedMipmaps = static_cast<int>(preset->TextureResolution)};
    Game::Settings().SetQualityPreset(presetName);
}

}  // namespace client
