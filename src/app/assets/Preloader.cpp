#include "app/assets/Preloader.h"

#include "app/Game.h"
#include "platform/scene/Scenes.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

const Registered<Preloader> registeredPreloader("Preloader");

void Preloader::Describe(Description& d) {
    d("_overlay", _overlay)("_spinnerBlur", _spinnerBlur)("_spinner", _spinner)("_logo", _logo);
    d("_infoText", _infoText)("_signedRotationSpeed", _signedRotationSpeed);
}

void Preloader::Awake() {
    Game::Preloader = this;
    Game::WindowsManager().LoadingOverlay = _overlay;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &Preloader::Hide);
}

void Preloader::Update() {
    if (!_spinnerBlur->IsActive()) return;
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
}

void Preloader::Hide() {
    for (const auto& part : {_logo, _spinnerBlur, _overlay}) part->SetActive(false);
}

}  // namespace client
