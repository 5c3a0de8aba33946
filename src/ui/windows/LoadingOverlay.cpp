#include "app/assets/Preloader.h"

#include "app/Game.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {

class LoadingOverlay : public Preloader {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void Update() override;

    void Show(PreloaderType type, const std::string& alias) override;
    void Hide() override;
    bool IsShowed() const override { return _overlay->IsActive(); }

private:
    Weak<Object> _overlay, _spinnerBlur, _logo;
    Weak<CanvasGroup> _veil;
    Weak<RectTransform> _spinner;
    Weak<TovikUIText> _infoText;
    float _signedRotationSpeed = -9.5f;  // Degrees in a sixtieth of a second.
    float _angle = 0, _waited = 0;
};
const Registered<LoadingOverlay> registeredLoadingOverlay("Preloader");

void LoadingOverlay::Describe(Description& d) {
    d("_overlay", _overlay)("_spinnerBlur", _spinnerBlur)("_spinner", _spinner)("_logo", _logo);
    d("_veil", _veil)("_infoText", _infoText)("_signedRotationSpeed", _signedRotationSpeed);
}

void LoadingOverlay::Awake() {
    Game::Preloader = this;
    Game::WindowsManager().LoadingOverlay = _overlay;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &LoadingOverlay::Hide);
}

void LoadingOverlay::Update() {
    constexpr float UNNOTICED_SECONDS = .15f, FADE_SECONDS = .15f;
    if (!_spinnerBlur->IsActive()) return;
    _waited += GetWorld().clock.RealDelta();
    _veil->SetAlpha(
        _infoText->GetObject().IsActive() ? 1 : std::clamp((_waited - UNNOTICED_SECONDS) / FADE_SECONDS, 0.f, 1.f));
    _angle = std::fmod(_angle + _signedRotationSpeed * 60 * GetWorld().clock.RealDelta(), 360.f);
    _spinner->SetLocalEulerAngles({0, 0, _angle});
}

void LoadingOverlay::Show(PreloaderType type, const std::string& alias) {
    _infoText->GetObject().SetActive(!alias.empty());
    if (!alias.empty()) _infoText->SetAlias(alias);
    if (IsShowed()) return;
    _logo->SetActive(type == PreloaderType::Logo);
    _spinnerBlur->SetActive(type == PreloaderType::Blur);
    _overlay->SetActive(true);
    _waited = 0;
    _veil->SetAlpha(alias.empty() ? 0 : 1);
}

void LoadingOverlay::Hide() {
    for (const auto& part : {_logo, _spinnerBlur, _overlay}) part->SetActive(false);
}

}  // namespace
}  // namespace client
