/*
 * Passes the clipboard, addresses, message boxes and the screen saver on to SDL. Most of it
 * depends on HasDesktop, which is false before SDL's video has started and with drivers that show
 * nothing; then the calls fall back to a string, a log line or nothing at all.
 */
#include "platform/system/Desktop.h"

#include "base/Log.h"

#include <SDL.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <csignal>
#include <memory>

namespace platform {

namespace {
bool HasDesktop() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}
std::string ownClipboard;

// SDL shows the system's box in a child process and waits for that, whatever it is told. So the wish to end ends both.
bool showsBox = false;
// Runs in each forked child. The child has its own copy of showsBox as it was at the fork, so only
// one that is started while a box is up gets killed along with its parent.
void EndWithParent() {
    if (showsBox) prctl(PR_SET_PDEATHSIG, SIGKILL);
}
bool ShowBox(const SDL_MessageBoxData& box, int& pressed) {
    // Being static, this registers the handler once, at the first box; a registration cannot be
    // taken back.
    [[maybe_unused]] static const int known = pthread_atfork(nullptr, nullptr, EndWithParent);
    // While the box blocks nobody polls events, so a handler that merely notes the wish to quit
    // would have no effect. The default action ends the program at once.
    const auto onTerminate = std::signal(SIGTERM, SIG_DFL), onInterrupt = std::signal(SIGINT, SIG_DFL);
    showsBox = true;
    const bool isShown = SDL_ShowMessageBox(&box, &pressed) == 0;
    showsBox = false;
    std::signal(SIGTERM, onTerminate);
    std::signal(SIGINT, onInterrupt);
    return isShown;
}
}  // namespace

std::string ClipboardText() {
    if (!HasDesktop()) return ownClipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}
void SetClipboardText(const std::string& text) {
    ownClipboard = text;
    if (HasDesktop()) SDL_SetClipboardText(text.c_str());
}

bool OpenAddress(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://") && !address.starts_with("mailto:")) {
        Log(LogLevel::Warning, "not an address that may be opened: " + address);
        return false;
    }
    return HasDesktop() && SDL_OpenURL(address.c_str()) == 0;
}

std::optional<size_t> ShowModalBox(const std::string& title, const std::string& message,
                                   const std::vector<std::string>& buttons) {
    std::vector<SDL_MessageBoxButtonData> shown;
    for (const std::string& button : buttons) {
        // The first button answers the Return key, and each button's id is its index in `buttons`.
        const Uint32 flags = shown.empty() ? SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT : 0;
        shown.push_back({flags, static_cast<int>(shown.size()), button.c_str()});
    }
    const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                 SDL_GL_GetCurrentWindow(),
                                 title.c_str(),
                                 message.c_str(),
                                 static_cast<int>(shown.size()),
                                 shown.data(),
                                 nullptr};
    // Stays negative when no box is shown; SDL also reports -1 for a box that is closed without a
    // button.
    int pressed = -1;
    if (!HasDesktop())
        Log(LogLevel::Warning, title + ": " + message);
    else if (!ShowBox(box, pressed))
        Log(LogLevel::Warning, title + ": " + message + " (not shown: " + SDL_GetError() + ")");
    return pressed < 0 ? std::nullopt : std::optional(static_cast<size_t>(pressed));
}

void LetScreenSleep(bool may) {
    if (HasDesktop()) may ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

}  // namespace platform
