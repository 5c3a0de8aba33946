#include "model/QualityManager.h"

#include "app/Game.h"
#include "model/Settings.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Application.h"
#include "platform/scene/Scenes.h"
#include "platform/space/Space.h"
#include "platform/system/Device.h"
#include "tables/Parameters.h"

#include <algorithm>

namespace client {

namespace {
constexpr int SETTLING_FRAMES = 30;  // They wait for shaders and textures.
constexpr int MEASURED_FRAMES = 90;
}  // namespace

QualityManager::QualityManager(World& world) : _world(world) {
    world.Shared<Scenes>().OnLoaded.Add(this, &QualityManager::StartMeasuring);
    const Weak<QualityManager> self = this;
    world.At(World::Step::END, [self] {
        if (self) self->MeasureFrame();
    });
}

std::string QualityManager::Relieve(const tables::QualityParams& params, const std::string& preset,
                                    double frameSeconds, double shownSeconds) {
    constexpr double TOLERANCE = 1.5;  // Half way to a frame that the screen shows twice as long.
    const auto row = std::ranges::find(params.Selectors, preset, &tables::PresetSelector::PresetName);
    if (row == params.Selectors.begin() || row == params.Selectors.end()) return preset;
    const std::string& weaker = std::prev(row)->PresetName;
    const tables::Quality* quality = params.GetPreset(weaker);
    const bool isLate = frameSeconds > TOLERANCE * shownSeconds;
    return quality && isLate && frameSeconds * quality->TargetFramerate > TOLERANCE ? weaker : preset;
}

void QualityManager::MeasureFrame() {
    // Desktops may hold back a window that others cover, so only frames that have the focus count.
    const Application& application = _world.Shared<Application>();
    if (!application.ShownFor() || !application.HasFocus() || !Renderer::Of(_world)->LastFrame().movedSpace ||
        !CurrentPreset() || _frameSeconds.size() == SETTLING_FRAMES + MEASURED_FRAMES)
        return;
    _frameSeconds.push_back(_world.clock.RealDelta());
    if (_frameSeconds.size() < SETTLING_FRAMES + MEASURED_FRAMES) return;
    std::vector<float> measured(_frameSeconds.begin() + SETTLING_FRAMES, _frameSeconds.end());
    const auto median = measured.begin() + MEASURED_FRAMES / 2;
    std::ranges::nth_element(measured, median);
    const std::string preset =
        Relieve(Game::Parameters().QualityParams, _currentPresetName, *median, *application.ShownFor());
    if (preset == _currentPresetName) return;
    Log(LogLevel::Info,
        Format("Frames take {0:0.0} ms: from preset {1} to {2}", *median * 1000, _currentPresetName, preset));
    ApplyPreset(preset);
    StartMeasuring();
}

void QualityManager::UpdateCurrentPreset() {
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
    if (!preset) return Log(LogLevel::Error, Format("No quality preset with name : [{0}] found", presetName));
    _currentPresetName = presetName;
    _currentPreset = *preset;
    if (preset->TargetFramerate > 0) Game::World().Shared<Application>().SetFrameRate(preset->TargetFramerate);
    Game::World().Shared<Space>().quality = {.multisampling = preset->AntiAliasing,
                                             .anisotropicFiltering = preset->AnisotropicFiltering,
                                             .droppedMipmaps = static_cast<int>(preset->TextureResolution)};
    Game::Settings().SetQualityPreset(presetName);
}

}  // namespace client
