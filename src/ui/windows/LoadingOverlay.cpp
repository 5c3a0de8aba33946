#include "app/assets/Preloader.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/TutorialController.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/Search.h"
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
    bool IsSeen() const override;
    bool HoldsPress(const Object* hit) override;

private:
    void FollowRequests();
    static bool IsInterrupted();
    void SetVeil(float alpha);
    void TakeOverFromPopup();

    Weak<Object> _overlay, _spinnerBlur, _logo;
    Weak<CanvasGroup> _veil;
    Weak<RectTransform> _spinner;
    Weak<TovikUIText> _infoText;
    float _signedRotationSpeed = -9.5f;  // Degrees in a sixtieth of a second.
    float _angle = 0, _waited = 0, _takenOver = 0;
    bool _cameByItself = false, _holdsPress = false;
};
const Registered<LoadingOverlay> registeredLoadingOverlay("Preloader");

void LoadingOverlay::Describe(Description& d) {
    d.FIELDS(_overlay, _spinnerBlur, _spinner, _logo, _veil, _infoText, _signedRotationSpeed);
}

void LoadingOverlay::Awake() {
    Game::Preloader = this;
    Game::WindowsManager().LoadingOverlay = _overlay;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &LoadingOverlay::Hide);
}

void LoadingOverlay::Update() {
    constexpr float UNNOTICED_SECONDS = .15f, FADE_SECONDS = .15f;
    FollowRequests();
    if (!_spinnerBlur->IsActive()) return;
    _waited += GetWorld().clock.RealDelta();
    SetVeil(std::clamp((_waited - UNNOTICED_SECONDS) / FADE_SECONDS, 0.f, 1.f));
    TakeOverFromPopup();
    _angle = std::fmod(_angle + _signedRotationSpeed * 60 * GetWorld().clock.RealDelta(), 360.f);
    _spinner->SetLocalEulerAngles({0, 0, _angle});
}

void LoadingOverlay::FollowRequests() {
    const ServerEventSystem& server = Game::ServerEventSystem();
    _holdsPress = _holdsPress && server.IsTooEarly();
    const bool waits = !IsInterrupted() && (_holdsPress || server.IsClubChanging() || Tutor().AwaitsAnswer());
    if (waits && !IsShowed()) {
        Show(PreloaderType::Blur, {});
        _cameByItself = true;
    } else if (!waits && _cameByItself) {
        Hide();
    }
}

// By a question that lies over all: no answer may come any more.
bool LoadingOverlay::IsInterrupted() { return static_cast<bool>(Game::WindowsManager().GetPersistentPopup()); }

bool LoadingOverlay::IsSeen() const { return IsShowed() && (_logo->IsActive() || _veil->BlocksHits()); }

// Unseen, it leaves the highlight to what lies below.
void LoadingOverlay::SetVeil(float alpha) {
    _veil->SetAlpha(alpha);
    _veil->SetBlocksHits(alpha > 0);
    _spinner->SetLocalScale(vec3(alpha > 0));
    _infoText->Transform().SetLocalScale(vec3(alpha > 0 || _logo->IsActive()));
}

// A popup that has asked fades out with a veil of its own. Between the two the screen must not light up.
void LoadingOverlay::TakeOverFromPopup() {
    const auto popup = Game::WindowsManager().GetCurrentPopup();
    const auto* group = popup && !popup->IsActive() ? popup->Get<CanvasGroup>() : nullptr;
    _takenOver = group ? 1 - group->Alpha() : _takenOver > 0 ? 1 : 0;
    _veil->SetAlpha(std::max(_veil->Alpha(), _takenOver));
}

bool LoadingOverlay::HoldsPress(const Object* hit) {
    if (IsSeen() || IsInterrupted()) return false;  // It takes the press itself.
    const auto* button = hit ? GetInParents<QueuingButton>(*hit) : nullptr;
    const bool isTooEarly = Game::ServerEventSystem().IsTooEarly(button ? button->QueuedCommand() : std::nullopt);
    _holdsPress = _holdsPress || isTooEarly;
    return isTooEarly || (IsShowed() && !_cameByItself);
}

void LoadingOverlay::Show(PreloaderType type, const std::string& alias) {
    _infoText->GetObject().SetActive(!alias.empty());
    if (!alias.empty()) _infoText->SetAlias(alias);
    _cameByItself = false;
    if (IsShowed()) return;
    _logo->SetActive(type == PreloaderType::Logo);
    _spinnerBlur->SetActive(type == PreloaderType::Blur);
    _overlay->SetActive(true);
    _waited = _takenOver = 0;
    SetVeil(0);
}

void LoadingOverlay::Hide() {
    _cameByItself = false;
    for (const auto& part : {_logo, _spinnerBlur, _overlay}) part->SetActive(false);
}

}  // namespace
}  // namespace client
