#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "ui/sound/SoundManager.h"

namespace client {
namespace {

// The main scene's sounds begin with it. Constructions are heard to begin and end only while the base is in sight.
class MainSceneSoundManager : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_constructionStartSound, _constructionCompleteSound); }

    void Awake() override {
        using Self = MainSceneSoundManager;
        EventManager::AddEventListener({InGameEvent::MainScreenShown, InGameEvent::MainScreenHide}, this,
                                       &Self::OnSight);
        ServerEventSystem& server = Game::ServerEventSystem();
        server.Add({ServerCmd::BuildingLevelChangeEvent, ServerCmd::ComplexLevelChangeEvent}, this, &Self::OnComplete);
        server.Add(ServerCmd::BuildBuilding, this, &Self::OnBuildBuilding);
        server.Add(ServerCmd::BuildComplex, this, &Self::OnBuildComplex);
        if (!Game::SoundManager) return;
        Game::SoundManager->PlayBgSound(true);
        Game::SoundManager->SetAmbientVolume(1);
        Game::SoundManager->PlayMusic();
    }

private:
    void OnSight(const CallEventArgs& args) { _isInSight = args.Event == InGameEvent::MainScreenShown; }

    void OnBuildBuilding(const vamra::UpgradeBuildingResponse& answer) {
        if (const Building* building = Game::State().BuildingsManager().GetBuildingByID(answer.id()))
            OnStart(building->GetNextLevelUpgrade());
    }
    void OnBuildComplex(const vamra::ComplexUpgradeResponse& answer) {
        if (const auto* part = Game::State().BuildingsManager().GetComplexPartByID(answer.building_id(), answer.id()))
            OnStart(part->GetNextLevelUpgrade());
    }
    void OnStart(const tables::UpgradeParams* step) {
        if (_isInSight && step && step->ConstructionTime > 0) PlaySound(_constructionStartSound, &GetObject());
    }
    void OnComplete() {
        if (_isInSight) PlaySound(_constructionCompleteSound, &GetObject());
    }

    ResourceNames _constructionStartSound = ResourceNames::ConstructionStartSound;
    ResourceNames _constructionCompleteSound = ResourceNames::ConstructionCompleteSound;
    bool _isInSight = true;
};
const Registered<MainSceneSoundManager> registeredMainSceneSoundManager("MainSceneSoundManager");

}  // namespace
}  // namespace client
