#include "app/assets/Preloader.h"

#include "app/Game.h"
#include "platform/scene/Scenes.h"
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
    if (!_spinnerBlur->IsActive()) return;
    _waited += GetWorld().clock.RealDelta();
    _veil->SetAlpha(
        _infoText->GetObject().IsActive() ? 1 : std::clamp((_waited - UNNOTICED_SECONDS) / FADE_SECONDS, 0.f, 1.f));
    _angle = std::fmod(_angle + _signedRotationSpeed * 60 * GetWorld().clock.RealDelta(), 360.f);
    _spinner->SetLocalEulerAngles({0, 0, _angle});
}

void Preloader::Show(PreloaderType type, const std::string& alias) {
    _infoText->GetObject().SetActive(!alias.empty());
    if (!alias.empty()) _infoText->SetAlias(alias);
    if (IsShowed()) return;
    _logo->SetActive(type == PreloaderType::Logo);
    _spinnerBlur->SetActive(type == PreloaderType::Blur);
    _overlay->SetActive(true);
    _waited = 0;
    _veil->SetAlpha(alias.empty() ? 0 : 1);
}

void Preloader::Hide() {
    for (const auto& part : {_logo, _spinnerBlur, _overlay}) part->SetActive(false);
}

}  // namespace client
