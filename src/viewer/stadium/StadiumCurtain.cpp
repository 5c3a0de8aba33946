#include "viewer/stadium/StadiumCurtain.h"

#include "platform/space/Space.h"
#include "platform/ui/CanvasGroup.h"

namespace client {

static const Registered<StadiumCurtain> registeredStadiumCurtain("StadiumCurtain");

void StadiumCurtain::Describe(Description& d) { d.FIELDS(_parts, _camera, _cloth, _fadeSeconds); }

void StadiumCurtain::OnEnable() { StartTask(Open()); }

Task StadiumCurtain::Open() {
    if (!_isOpen) {
        _camera->SetEnabled(false);
        for (const Weak<Object>& part : _parts) {
            co_await NextFrame();
            part->SetActive(true);
        }
        const View ofEverything = View::LookingAt({0, 0, 0}, {0, 10, -120}, {.fieldOfView = 70}, {24, 18});
        Space& space = GetWorld().Shared<Space>();
        do co_await NextFrame();
        while (!space.Rehearse(space.Collect(*_camera, ofEverything)));
        co_await NextFrame();
        _camera->SetEnabled(true);
        _isOpen = true;
    }
    while (_cloth->Alpha() > 0) {
        _cloth->SetAlpha(std::max(_cloth->Alpha() - GetWorld().clock.RealDelta() / _fadeSeconds, 0.f));
        co_await NextFrame();
    }
    _cloth->GetObject().SetActive(false);
}

}  // namespace client
