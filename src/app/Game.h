#pragma once

#include "base/Weak.h"

#include <memory>
#include <string>

namespace platform {
class Preferences;
class World;
}  // namespace platform
namespace tables {
struct Parameters;
}
namespace vamra {
class ClubInfo;
class DetailedProfile;
class LoginNotifications;
class Profile;
}  // namespace vamra

namespace client {

class AssetsManager;
class BundlesManager;
class CheatPanel;
class FeedNotificationManager;
class GameState;
class GlobalTimer;
class GObjectPoolManager;
class HintsController;
struct InternalSettings;
class IWindows;
class LocalNotificationController;
class Match;
class NetworkChecker;
class Preloader;
class QualityManager;
class ReinitHandler;
class ReplayController;
class Routiner;
class SceneLoader;
class ServerEventSystem;
class Settings;
class SFSVamraConnection;
class SoundManager;
class TapEffectSpawner;
class TooltipsController;
class TutorialController;
class UIBuildingPanelsHolder;
class WindowsManager;
class WindowsQueue;

// The way from everywhere to what lives as long as the program. The program makes one in the world that it runs, and a
// test one in a world of its own. This header only names types: include the header of what you call. The source, which
// makes them all, lies above them in `startup`.
//
// Managers are always there:                      Game::Timer().UnixTimeMs()
// Components are there while their scene is:      if (Game::Preloader) Game::Preloader->Show();
class Game {
public:
    Game(platform::World& world, platform::Preferences& preferences);
    ~Game();

    static platform::World& World();  // For clock and tasks.
    static platform::Preferences& Preferences();
    static client::Settings& Settings();
    static client::GlobalTimer& Timer();  // The server's time.
    static client::Routiner& Routiner();  // Ticks once a second.
    static client::ServerEventSystem& ServerEventSystem();
    static client::AssetsManager& AssetsManager();
    static const client::InternalSettings& InternalSettings();
    static client::SceneLoader& SceneLoader();
    static client::WindowsManager& WindowsManager();
    static IWindows& Windows();  // The same, for those below it.
    static client::WindowsQueue& WindowsQueue();
    static client::QualityManager& QualityManager();

    // Each of these puts itself into its place when it wakes.
    static inline Weak<client::BundlesManager> BundlesManager;
    static inline Weak<client::CheatPanel> CheatPanel;
    static inline Weak<GObjectPoolManager> GOPool;
    static inline Weak<client::HintsController> HintsController;
    static inline Weak<LocalNotificationController> LocalNotifications;
    static inline Weak<client::NetworkChecker> NetworkChecker;
    static inline Weak<client::Preloader> Preloader;
    static inline Weak<ReinitHandler> Reinit;
    static inline Weak<client::SFSVamraConnection> SFSVamraConnection;
    static inline Weak<client::SoundManager> SoundManager;
    static inline Weak<client::TapEffectSpawner> TapEffectSpawner;
    static inline Weak<client::TooltipsController> TooltipsController;
    static inline Weak<TutorialController> TutorController;
    static inline Weak<UIBuildingPanelsHolder> BuildingPanelsHolder;

    // The game's balance, read anew with every login: don't keep it. Throws before it is read for the first time.
    static const tables::Parameters& Parameters();
    static void SetParameters(std::unique_ptr<const tables::Parameters> parameters);
    static const std::string& ABGroup();  // Whose parameters: the group saved at the last login.

    // What the server told about the player. Managers change it in place and hold parts of it by protocol::Part.
    static const std::shared_ptr<vamra::Profile>& Profile();  // Nothing before the login.
    static vamra::DetailedProfile* DetailedProfile();         // The same.
    static vamra::LoginNotifications& LoginNotifications();   // Throw before the login.
    static vamra::ClubInfo& ClubInfo();

    // Empty before the login; another one after each re-initialisation.
    static GameState& State();

    // Made anew by each login; they throw before the first.
    static client::Match& Match();
    static client::ReplayController& ReplayController();

    // After the login. False when the player belongs to another group than the parameters were read for: the group is
    // saved, and the game must start anew.
    [[nodiscard]] static bool InitializeProfile(std::shared_ptr<vamra::Profile> profile);
    static bool Inited();  // Between that and the next re-initialisation.

    // Forgets player, listeners and all that managers remember of them, so that the start can run again.
    static void OnReinit();

private:
    struct Managers;
    static Managers& All();

    std::unique_ptr<Managers> _managers;
};

}  // namespace client
