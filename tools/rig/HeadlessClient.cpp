/*
 * Runs the whole client program in real time and lets the caller wait for a condition, a scene or
 * a failure popup. The constructor takes over the log, sets the scene source and starts the
 * program; from then on the client moves only while one of the RunUntil methods feeds it frames.
 */
#include "rig/HeadlessClient.h"

#include "match/MatchSurroundings.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Scenes.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

#include <chrono>
#include <thread>

namespace client {

namespace {
PopupInfoWindow* FailurePopup() {
    const auto popup = Game::WindowsManager().GetPersistentPopup();
    return popup && popup->IsActive() ? popup.Get() : nullptr;
}

// Scenes are handed out by reference, so the empty one is static and outlives the call.
const Object& SceneOrEmpty(const std::string& name) {
    static const Object empty("empty", nullptr);
    return name == surroundings::VIEWER_SCENE ? empty : ContentTemplates().Get(name);
}
}  // namespace

// The log sink is changed before the program is built, so that `log` also gets what construction
// says. Members die in reverse order, so the former sink returns only after the program is gone.
HeadlessClient::HeadlessClient(const std::filesystem::path& folder)
    : _formerLog{SetLogSink([this](LogLevel level, std::string_view text) {
          log.push_back("[" + std::string(Name(level)) + "] " + std::string(text));
          if (level >= LogLevel::Error) problems.push_back(log.back());
      })},
      _program(folder) {
    _program.world.Shared<Scenes>().SetSource(SceneOrEmpty);
    _program.AcceptTermsWhenAsked();
    _program.Start();
}

bool HeadlessClient::RunUntil(const std::function<bool()>& done, double seconds, double pace) {
    using Time = std::chrono::steady_clock;
    // The limit is in real seconds whatever the pace: 20 seconds at a pace of 100 are about 2000
    // for the client.
    const auto end = Time::now() + std::chrono::duration<double>(seconds);
    for (auto last = Time::now(); !done();) {
        if (last > end) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        const auto now = Time::now();
        // A frame lasts as long as really passed since the last one, times the pace: 2 ms at 100
        // become 0.2 s.
        _program.world.Frame(std::chrono::duration<double>(now - std::exchange(last, now)).count() * pace);
    }
    return true;
}

bool HeadlessClient::RunUntilScene(const std::string& name, double seconds) {
    _program.world.Frame(0);  // A change that was just asked for.
    return RunUntil([&] { return Scene() == name || FailurePopup(); }, seconds) && !FailurePopup();
}

std::string HeadlessClient::RunUntilPopup(double pace) {
    return RunUntil(FailurePopup, 20, pace) ? FailurePopup()->UiText().Alias() : std::string();
}

void HeadlessClient::ConfirmPopup() { Weak(FailurePopup())->RightButton().Press(); }

std::string HeadlessClient::Scene() { return _program.world.Shared<Scenes>().ActiveName(); }

}  // namespace client
