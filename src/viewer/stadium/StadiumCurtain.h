#pragma once

#include "platform/scene/Object.h"

namespace platform {
class Camera;
class CanvasGroup;
}  // namespace platform

namespace client {

// Hides the stadium while it is put up, a part in each frame, and while the driver gets to know its shaders. All at
// once would stop the picture; so the teams' panel slides in before the curtain, and then that fades.
class StadiumCurtain : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override;

    bool IsOpen() const { return _isOpen; }

private:
    Task Open();

    std::vector<Weak<Object>> _parts;  // Inactive at first.
    Weak<Camera> _camera;
    Weak<CanvasGroup> _cloth;
    float _fadeSeconds = .4f;
    bool _isOpen = false;
};

}  // namespace client
