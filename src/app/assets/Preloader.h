#pragma once

#include "platform/scene/Object.h"

namespace platform {
class CanvasGroup;
}

namespace client {

class TovikUIText;

// Covers the screen and takes all clicks while the game waits. Every change of scene ends it.
// A wait without a text is seen only once it lasts, so a quick answer makes no flicker.
//
//   if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "searching_opponent");
class Preloader : public Component {
public:
    enum class PreloaderType { Blur, Logo };  // Waiting for the server; changing the scene.

    void Describe(Description& d) override;
    void Awake() override;
    void Update() override;

    // While it is shown only the text changes.
    void Show(PreloaderType type = PreloaderType::Blur, const std::string& alias = {});
    void Hide();
    bool IsShowed() const { return _overlay->IsActive(); }

private:
    Weak<Object> _overlay, _spinnerBlur, _logo;
    Weak<CanvasGroup> _veil;
    Weak<RectTransform> _spinner;
    Weak<TovikUIText> _infoText;
    float _signedRotationSpeed = -9.5f;  // Degrees in a sixtieth of a second.
    float _angle = 0, _waited = 0;
};

}  // namespace client
