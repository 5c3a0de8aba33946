#include "startup/Program.h"

#include "app/InternalSettings.h"
#include "app/assets/BundlesManager.h"
#include "app/text/Localization.h"
#include "base/KeptFiles.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Scenes.h"
#include "ui/windows/WindowsManager.h"

#include <malloc.h>

namespace client {

namespace {
// Memory that is new to a process costs far more than what is then done with it, and frames and windows free and take
// megabytes. So what is freed stays at hand until GiveMemoryBack.
void KeepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 8 << 20);
    mallopt(M_TRIM_THRESHOLD, 48 << 20);
}

Task AcceptTerms() {
    const auto terms = [] {
        return Game::WindowsManager().GetActiveWindow<PopupInfoWindow>(PrefabNames::TermOfUse).Get();
    };
    for (;;) {
        co_await NextFrame();
        if (PopupInfoWindow* popup = terms(); popup && popup->IsActive()) popup->RightButtonClick();
    }
}
}  // namespace

Program::Program(const std::filesystem::path& folder) : _preferences(folder / "preferences.json") {
    KeepFreedMemory();
    RemoveUnfinishedFiles(folder, std::chrono::minutes(1));
    Localization::Init(Game::InternalSettings().Paths.LocalizationConfig);
    _root = &ContentTemplates().Make("GameRoot", world.Root());
    ContentTemplates().Make("Preloader", Game::WindowsManager().PersistentCanvas());
    ContentTemplates().Make("CheatPanel", Game::WindowsManager().PersistentCanvas());
    ContentTemplates().Make("TutorialOverlay", *_root);
    Game::BundlesManager->SetCacheFolder(folder / "bundles");
}

// Objects go first: at their end they may still ask the game.
Program::~Program() {
    for (Object* object : {world.Shared<Scenes>().Active(), &Game::WindowsManager().PersistentCanvas(), _root.Get()})
        if (object) object->Destroy();
    world.DestroyPending();
    // If the folder was deleted meanwhile, and the club was then saved anew, it needs its key.
    std::error_code ignored;
    const std::filesystem::path folder = _preferences.Folder();
    if (exists(folder / "server", ignored) && !exists(folder / "preferences.json", ignored)) _preferences.Save();
}

void Program::AcceptTermsWhenAsked() { world.tasks.Start(_root.Get(), AcceptTerms()); }

void Program::Start() { world.Shared<Scenes>().Load("Login"); }

}  // namespace client
