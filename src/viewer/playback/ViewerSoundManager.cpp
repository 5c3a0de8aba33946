#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "ui/sound/SoundManager.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// Plays the whistles, kicks and cheers that the engine has put on its frames.
class ViewerSoundManager : public Component {
public:
    void Start() override {
        ViewerController::AddListener(engine::GameEventType::PLAY_SOUND, this, &ViewerSoundManager::Play);
    }

private:
    void Play(const engine::AbstractGameEvent& event) {
        const auto* sound = dynamic_cast<const engine::PlaySound*>(&event);
        if (!sound || !IsEnabled() || !Game::SoundManager) return;
        const AudioClipRef clip = Game::AssetsManager().GetSound(ResourceNames::ViewerSounds, sound->SoundType);
        Game::SoundManager->PlayOneShot(clip, sound->Volume);
    }
};
const Registered<ViewerSoundManager> registeredViewerSoundManager("ViewerSoundManager");

}  // namespace
}  // namespace client
