#pragma once

#include "app/connection/ServerCmd.h"
#include "platform/scene/Object.h"

#include <optional>

namespace platform {
class CanvasGroup;
}

namespace client {

class TovikUIText;

// A component whose presses do no more than send a command that queues: they need not wait for one another.
struct QueuingButton {
    virtual std::optional<ServerCmd> QueuedCommand() const = 0;
};

// Covers the screen and takes all clicks while the game waits. Every change of scene ends it.
// A wait without a text is seen only once it lasts. Until then a press waits too, so after a quick answer nothing has
// flickered and no press is lost.
//
//   if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "searching_opponent");
//
// It comes by itself while an answer is on its way that changes the club: nobody needs to show it for that.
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
    bool IsSeen() const;

    bool HoldsPress(const Object* hit);  // The input system tries it again in the next frame.

private:
    void FollowRequests();
    static bool IsInterrupted();
    void SetVeil(float alpha);

    Weak<Object> _overlay, _spinnerBlur, _logo;
    Weak<CanvasGroup> _veil;
    Weak<RectTransform> _spinner;
    Weak<TovikUIText> _infoText;
    float _signedRotationSpeed = -9.5f;  // Degrees in a sixtieth of a second.
    float _angle = 0, _waited = 0;
    bool _cameByItself = false, _holdsPress = false;
};

}  // namespace client
