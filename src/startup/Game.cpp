#include "app/Game.h"

#include "app/EventManager.h"
#include "app/GlobalTimer.h"
#include "app/InternalSettings.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/BundlesManager.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/assets/SceneLoader.h"
#include "app/connection/NetworkChecker.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Log.h"
#include "match/Match.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/QualityManager.h"
#include "model/Settings.h"
#include "model/TutorialController.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/notifications/LocalNotificationController.h"
#include "platform/scene/Layers.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Desktop.h"
#include "protocol/Records.h"
#include "tables/Parameters.h"
#include "ui/widgets/CustomInput.h"
#include "ui/windows/FeedNotificationManager.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

#include <stdexcept>

namespace client {

struct Game::Managers {
    Managers(platform::World& world, platform::Preferences& preferences)
        : world(world), preferences(preferences), settings(preferences), timer(world.clock),
          object(world.Root().AddChild("Game")), routiner(object.Add<client::Routiner>()),
          abGroup(settings.SavedABGroup()) {
        PutTogether();
    }
    ~Managers() { object.Destroy(); }
    void PutTogether();

    platform::World& world;
    platform::Preferences& preferences;
    client::AssetsManager assetsManager;
    std::optional<client::InternalSettings> internalSettings;
    client::SceneLoader sceneLoader;
    client::Settings settings;
    GlobalTimer timer;
    client::WindowsManager windowsManager{world};
    client::WindowsQueue windowsQueue;
    client::ServerEventSystem serverEventSystem;
    client::QualityManager qualityManager;
    Object& object;
    client::Routiner& routiner;

    std::string abGroup;
    std::unique_ptr<const tables::Parameters> parameters;
    std::shared_ptr<vamra::Profile> profile;
    std::unique_ptr<GameState> state;
    std::unique_ptr<client::Match> match;
    std::unique_ptr<client::ReplayController> replays;
    std::unique_ptr<FeedNotificationManager> feed;
    bool inited = false;
};

namespace {
Game* current = nullptr;

template <class T>
T& Must(T* part, const char* name) {
    if (!part) throw std::runtime_error(std::string("there is no ") + name + " yet");
    return *part;
}
}  // namespace

// What the lower of them tell the higher.
void Game::Managers::PutTogether() {
    serverEventSystem.OnAnswer.Do(&windowsManager, [](const protocol::Record& a) { State().OnServerOkResponse(a); });
    sceneLoader.OnClose.Add(&windowsManager, &client::WindowsManager::OnSceneClose);
    sceneLoader.OnLoad.Do(&windowsManager, [](const std::string& scene) {
        const bool awaitsOpponents = Inited() && State().PvPTournamentManager().IsInTheRunning();
        if (scene == "Viewer 3D" || !awaitsOpponents) LetScreenSleep(scene != "Viewer 3D");
    });
}

Game::Game(platform::World& world, platform::Preferences& preferences) {
    if (current) throw std::logic_error("there is a game already");
    NameLayers(
        {"UI", "PopupWindow", "TutorialRaycastUI", "Ignore Raycast", "ScreenOverlayObject", "Buildings", "WorldUI"});
    _managers = std::make_unique<Managers>(world, preferences);
    current = this;
}

Game::~Game() {
    OnReinit();
    _managers.reset();
    current = nullptr;
}

Game::Managers& Game::All() { return *Must(current, "game")._managers; }

platform::World& Game::World() { return All().world; }
platform::Preferences& Game::Preferences() { return All().preferences; }
client::Settings& Game::Settings() { return All().settings; }
GlobalTimer& Game::Timer() { return All().timer; }
client::WindowsManager& Game::WindowsManager() { return All().windowsManager; }
IWindows& Game::Windows() { return All().windowsManager; }
client::WindowsQueue& Game::WindowsQueue() { return All().windowsQueue; }
client::Routiner& Game::Routiner() { return All().routiner; }
client::ServerEventSystem& Game::ServerEventSystem() { return All().serverEventSystem; }
client::AssetsManager& Game::AssetsManager() { return All().assetsManager; }
client::SceneLoader& Game::SceneLoader() { return All().sceneLoader; }
client::QualityManager& Game::QualityManager() { return All().qualityManager; }

const client::InternalSettings& Game::InternalSettings() {
    auto& settings = All().internalSettings;
    if (!settings) settings = client::InternalSettings::CreateFromJson();
    return *settings;
}

const tables::Parameters& Game::Parameters() { return Must(All().parameters.get(), "parameters"); }
void Game::SetParameters(std::unique_ptr<const tables::Parameters> parameters) {
    All().parameters = std::move(parameters);
}
const std::string& Game::ABGroup() { return All().abGroup; }

const std::shared_ptr<vamra::Profile>& Game::Profile() { return All().profile; }
vamra::DetailedProfile* Game::DetailedProfile() { return Profile() ? Profile()->mutable_detailed_profile() : nullptr; }
vamra::LoginNotifications& Game::LoginNotifications() {
    return *Must(Profile().get(), "profile").mutable_login_notifications();
}
vamra::ClubInfo& Game::ClubInfo() { return *Must(DetailedProfile(), "profile").mutable_club_info(); }

GameState& Game::State() {
    auto& state = All().state;
    if (!state) state = std::make_unique<GameState>();
    return *state;
}

Match& Game::Match() { return Must(All().match.get(), "match"); }
ReplayController& Game::ReplayController() { return Must(All().replays.get(), "list of replays"); }

bool Game::InitializeProfile(std::shared_ptr<vamra::Profile> profile) {
    Managers& all = All();
    const std::string& group = profile->detailed_profile().ab_group();
    const std::string saved = all.settings.SavedABGroup();
    all.abGroup = group;
    if (group != saved) {
        Log(LogLevel::Warning, "Old AB: " + saved + " New: " + group);
        all.settings.SetSavedABGroup(group);
        return false;
    }
    Log(LogLevel::Info, "Current AB: " + group);
    all.profile = std::move(profile);
    State().InitFromProfile(all.profile);
    all.match = std::make_unique<client::Match>();
    all.replays = std::make_unique<client::ReplayController>(all.preferences.Folder());
    all.feed = std::make_unique<FeedNotificationManager>(
        protocol::Parts(all.profile, all.profile->mutable_login_notifications()->mutable_feed()));
    all.inited = true;
    return true;
}
bool Game::Inited() { return All().inited; }

void Game::OnReinit() {
    Log(LogLevel::Info, "Game.OnReinit()");
    Managers& all = All();
    if (TutorController) TutorController->Reinit();
    if (NetworkChecker) NetworkChecker->StopCheck();
    if (GOPool) GOPool->ClearAll();
    if (BundlesManager) BundlesManager->ClearAll();
    if (LocalNotifications) LocalNotifications->ClearAll();
    all.routiner.ClearAll();
    all.windowsQueue.Clear();
    all.serverEventSystem.ClearAll();
    EventManager::ClearAll();
    all.windowsManager.ClearAll();
    CustomInputSystem::EnableAll();
    all.qualityManager.Clear();
    all.feed.reset();
    all.match.reset();
    all.replays.reset();
    all.state.reset();
    all.profile.reset();
    all.inited = false;
}

}  // namespace client
