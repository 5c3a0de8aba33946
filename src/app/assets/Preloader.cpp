#include "app/assets/Preloader.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

const Registered<Preloader> registeredPreloader("Preloader");

void Preloader::Describe(Description& d) {
    d("_overlay", _overlay)("_spinnerBlur", _spinnerBlur)("_spinner", _spinner)("_logo", _logo);
    d("_veil", _veil)("_infoText", _infoText)("_signedRotationSpeed", _signedRotationSpeed);
}

void Preloader::Awake() {
    Game::Preloader = this;
    Game::WindowsManager().LoadingOverlay = _overlay;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &Preloader::Hide);
}

void Preloader::Update() {
    constexpr float UNNOTICED_SECONDS = .15f, FADE_SECONDS = .15f;
    FollowRequests();
    if (!_spinnerBlur->IsActive()) return;
    _waited += GetWorld().clock.RealDelta();
    SetVeil(_infoText->GetObject().IsActive() ? 1 : std::clamp((_waited - UNNOTICED_SECONDS) / FADE_SECONDS, 0.f, 1.f));
    _angle = std::fmod(_angle + _signedRotationSpeed * 60 * GetWorld().clock.RealDelta(), 360.f);
    _spinner->SetLocalEulerAngles({0, 0, _angle});
}

void Preloader::FollowRequests() {
    const ServerEventSystem& server = Game::ServerEventSystem();
    _holdsPress = _holdsPress && server.IsTooEarly();
    const bool waits = !IsInterrupted() && (_holdsPress || server.IsClubChanging());
    if (waits && !IsShowed()) {
        Show();
        _cameByItself = true;
    } else if (!waits && _cameByItself) {
        Hide();
    }
}

// By a question that lies over all: no answer may come any more.
bool Preloader::IsInterrupted() { return static_cast<bool>(Game::WindowsManager().GetPersistentPopup()); }

bool Preloader::IsSeen() const { return IsShowed() && (_logo->IsActive() || _veil->BlocksHits()); }

// Unseen, it leaves the highlight to what lies below.
void Preloader::SetVeil(float alpha) {
    _veil->SetAlpha(alpha);
    _veil->SetBlocksHits(alpha > 0);
}

bool Preloader::HoldsPress(const Object* hit) {
    if (IsSeen() || IsInterrupted()) return false;  // It takes the press itself.
    const auto* button = hit ? GetInParents<QueuingButton>(*hit) : nullptr;
    const bool isTooEarly = Game::ServerEventSystem().IsTooEarly(button ? button->QueuedCommand() : std::nullopt);
    _holdsPress = _holdsPress || isTooEarly;
    return isTooEarly || (IsShowed() && !_cameByItself);
}

void Preloader::Show(PreloaderType type, const std::string& alias) {
    _infoText->GetObject().SetActive(!alias.empty());
    if (!alias.empty()) _infoText->SetAlias(alias);
    _cameByItself = false;
    if (IsShowed()) return;
    _logo->SetActive(type == PreloaderType::Logo);
    _spinnerBlur->SetActive(type == PreloaderType::Blur);
    _overlay->SetActive(true);
    _waited = 0;
    SetVeil(alias.empty() ? 0 : 1);
}

void Preloader::Hide() {
    _cameByItself = false;
    for (const auto& part : {_logo, _spinnerBlur, _overlay}) part->SetActive(false);
}

}  // namespace client
