#include "model/QualityManager.h"

#include "app/Game.h"
#include "model/Settings.h"
#include "platform/scene/Application.h"
#include "platform/system/Device.h"
#include "tables/Parameters.h"

namespace client {

void QualityManager::UpdateCurrentPreset() {
    if (const tables::Quality* preset = Game::Parameters().QualityParams.GetPreset(_currentPresetName))
        _currentPreset = *preset;
    else
        ApplyPreset();
}

void QualityManager::ApplyPreset() {
    const Device& device = ThisDevice();
    ApplyPreset(Game::Parameters().QualityParams.ChoosePreset(Game::Settings().QualityPreset(),
                                                              {device.model, device.cores, device.memory}));
}

void QualityManager::ApplyPreset(const std::string& presetName) {
    const tables::Quality* preset = Game::Parameters().QualityParams.GetPreset(presetName);
    if (!preset) return Log(LogLevel::Error, Format("No quality preset with name : [{0}] found", presetName));
    _currentPresetName = presetName;
    _currentPreset = *preset;
    if (preset->TargetFramerate > 0) Game::World().Shared<Application>().SetFrameRate(preset->TargetFramerate);
    Game::Settings().SetQualityPreset(presetName);
}

}  // namespace client
